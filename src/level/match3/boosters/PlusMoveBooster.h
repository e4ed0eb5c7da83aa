#pragma once

#include <memory>

#include "level/match3/boosters/Booster.h"

/// Moves were added.
class PlusBoosterUpdate : public UpdatePackage {
 public:
  KIND(PlusBoosterUpdate, UpdatePackage)
  void Describe(Fields& fields) override;

  /// Remaining moves.
  int Moves = 0;
};

/// Adds moves, either at the start or to continue.
class PlusMoveBooster : public Booster {
 public:
  KIND(PlusMoveBooster, Booster)
  PlusMoveBooster();
  std::shared_ptr<Booster> Make() const override { return std::make_shared<PlusMoveBooster>(); }
  std::shared_ptr<Booster> Copy() const override;
  /// Adds the moves of a booster that was chosen before the level. Called when the game starts.
  std::shared_ptr<UpdatePackage> CreateBoosterPreTimeUpdate(LevelCommunicationAccessor& comm,
                                                            LevelWorkerAccessor& work) override;
  bool Use(Time activationTime, const MidGameBoosterActivationInformation* input,
           LevelCommunicationAccessor& comm, LevelWorkerAccessor& work, LevelSequence* sequence,
           const std::string& referenceId) override;
  /// Returns the remaining moves.
  int AddAdditionalMoves(LevelCommunicationAccessor& comm, bool isPreLevel) const;
  std::shared_ptr<PlusBoosterUpdate> MakePackage(int moves) const;

  int AdditionalMoves = 5;
};
