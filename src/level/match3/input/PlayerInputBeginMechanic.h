/*
 * Pairs a mechanic with the update package it sends when the player's turn begins, which carries
 * the number of moves left.
 */
#pragma once

#include "level/engine/session/LevelMechanic.h"
#include "level/engine/session/UpdatePackage.h"

class PlayerInputBeginUpdate : public UpdatePackage {
 public:
  KIND(PlayerInputBeginUpdate, UpdatePackage)
  void Describe(Fields& fields) override;

  int NumberOfMovesLeft = 0;
};

/// Announces that it is the player's turn.
class PlayerInputBeginMechanic : public LevelMechanic {
 public:
  KIND(PlayerInputBeginMechanic, LevelMechanic)
  PlayerInputBeginMechanic();
  bool Act() override;
};
