/*
 * Stands in for a level session and keeps the input pings sent to it, so that a test can read
 * their types in order and the latest event object. It runs no sequences: the active ones are a
 * list that the test may change.
 */
#pragma once

#include "level/engine/session/ILevelSessionAccessor.h"
#include "level/engine/session/Ping.h"

/// Level session that only records the input events it receives.
class SilentSession : public ILevelSessionCallbacks {
 public:
  /// Types of the events.
  std::vector<std::string> Inputs;
  std::shared_ptr<const InputEvent> LastInput;
  std::vector<std::string> Active{"PLAYER_INPUT"};
  bool HasPing() override { return false; }
  void Ping(std::shared_ptr<::Ping> ping) override {
    const auto* input = As<InputPing>(ping.get());
    // Other kinds of ping are dropped, so `Inputs` and `LastInput` change together.
    if (!input) return;
    Inputs.push_back(input->GetEventType());
    LastInput = input->InputObject;
  }
  void ExitSequenceOnlyIfActiveNow(const std::string&) override {}
  void ExitSequence(const std::string&) override {}
  std::vector<std::string> GetAllActiveSequenceIDs() override { return Active; }
  std::string GetAllActiveSequenceIdsAsAString() override { return ""; }
};
