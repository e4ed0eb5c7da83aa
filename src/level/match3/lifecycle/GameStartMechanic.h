#pragma once

#include <memory>
#include <vector>

#include "level/engine/session/LevelMechanic.h"
#include "level/match3/boosters/Booster.h"

/// The game starts. Contains the updates that chosen boosters create, such as extra moves.
class GameStartUpdatePackage : public UpdatePackage {
 public:
  KIND(GameStartUpdatePackage, UpdatePackage)
  void Describe(Fields& fields) override;

  std::vector<std::shared_ptr<UpdatePackage>> PreBoosterUpdates;
};

class GameHideLoadingUpdatePackage : public UpdatePackage {
 public:
  KIND(GameHideLoadingUpdatePackage, UpdatePackage)
};

/// Starts the entrance animation of the pieces.
class BoardAnimateUpdatePackage : public UpdatePackage {
 public:
  KIND(BoardAnimateUpdatePackage, UpdatePackage)
};

class GameStartMechanic : public LevelMechanic {
 public:
  KIND(GameStartMechanic, LevelMechanic)
  GameStartMechanic() { AddRequiredCommunicator<BoosterCommunicator>(); }
  bool Act() override;
  virtual std::vector<std::shared_ptr<UpdatePackage>> SetupBoosters();

  /// Set by the session while it loads.
  std::vector<std::shared_ptr<Booster>> PreBoosters;
};

/// Announces that the level is loaded and built.
class GameEndLoadMechanic : public LevelMechanic {
 public:
  KIND(GameEndLoadMechanic, LevelMechanic)
  bool Act() override {
    SendPackage(std::make_shared<GameHideLoadingUpdatePackage>());
    return true;
  }
};
