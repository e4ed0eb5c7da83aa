#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/engine/board/Cell.h"
#include "level/engine/session/ComponentFactory.h"
#include "level/engine/session/LevelCommunicator.h"
#include "level/engine/session/RuleObject.h"
#include "level/engine/session/UpdatePackage.h"

class LevelCommunicationAccessor;
class LevelSequence;
class LevelWorkerAccessor;

/// Circumstances in which a booster is used.
struct MidGameBoosterActivationInformation {
  /// The target cell, for boosters that are used on the board.
  Cell* Input = nullptr;
  std::string ParentPackageId;
  LevelSequence* Sequence = nullptr;
};

/// An aid that the player chooses before the level or uses during the play.
class Booster : public RuleObject, public std::enable_shared_from_this<Booster> {
 public:
  KIND(Booster, RuleObject)
  enum class Time { None = 0, Pre = 1, Mid = 2, Post = 3 };

  virtual std::shared_ptr<Booster> Make() const = 0;
  virtual std::shared_ptr<Booster> Copy() const;
  virtual std::shared_ptr<UpdatePackage> CreateBoosterPreTimeUpdate(LevelCommunicationAccessor& comm,
                                                                    LevelWorkerAccessor& work) {
    return nullptr;
  }
  /// Returns false if the booster can't be used. Overrides must first call the base function, which checks
  /// the activation time.
  virtual bool Use(Time activationTime, const MidGameBoosterActivationInformation* input,
                   LevelCommunicationAccessor& comm, LevelWorkerAccessor& work, LevelSequence* sequence,
                   const std::string& referenceId) {
    return UsesTime(activationTime);
  }

  void AppendId(const std::string& id) { ClassId += "_" + id; }
  bool UsesTime(Time type) const;
  void AddActivationType(Time type);

  std::string ClassId = "booster";
  std::vector<Time> ActivationTypes;
};

/// Registered boosters by class id.
class BoosterFactory : public ComponentFactory<Booster> {
 public:
  std::string GetComponentId(const Booster& booster) const override { return booster.ClassId; }
  std::shared_ptr<Booster> CreateCopiedComponent(const Booster& booster) const override {
    return booster.Copy();
  }
  std::vector<std::string> GetAllEligibleIds() const { return EligibleComponents.Keys(); }
  std::vector<std::shared_ptr<Booster>> MakeBoostersForTime(Booster::Time type) const;
};

/// Provides boosters to the session's mechanics and records whether one was used on the board in this turn.
class BoosterCommunicator : public LevelCommunicator {
 public:
  KIND(BoosterCommunicator, LevelCommunicator)
  bool UsedMidGameBoosterThisTurn = false;
  std::shared_ptr<BoosterFactory> Factory;
};
