/*
 * Adds a common `Clean` to the distributor, which lets the communicators discard temporary state
 * in order of registration.
 */
#pragma once

#include "level/engine/session/LevelCommunicator.h"
#include "level/engine/session/LevelComponentDistributor.h"

/// The communicators of one session.
class LevelCommunicationAccessor : public LevelComponentDistributor<LevelCommunicator> {
 public:
  void Clean() {
    for (const auto& communicator : GetAllCommunicators()) communicator->Clean();
  }
};
