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

/// Where and by whom a booster is used.
struct MidGameBoosterActivationInformation {
  /// The target of a booster used on the board.
  Cell* Input = nullptr;
  std::string ParentPackageId;
  LevelSequence* Sequence = nullptr;
};

/// An aid that the player brings along or uses during the play.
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
  /// False when the booster doesn't act at that time. Overrides ask the base first.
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

/// The registered boosters, by class id.
class BoosterFactory : public ComponentFactory<Booster> {
 public:
  std::string GetComponentId(const Booster& booster) const override { return booster.ClassId; }
  std::shared_ptr<Booster> CreateCopiedComponent(const Booster& booster) const override {
    return booster.Copy();
  }
  std::vector<std::string> GetAllEligibleIds() const { return EligibleComponents.Keys(); }
  std::vector<std::shared_ptr<Booster>> MakeBoostersForTime(Booster::Time type) const;
};

/// Where the session's mechanics find boosters, and whether one was used this turn.
class BoosterCommunicator : public LevelCommunicator {
 public:
  KIND(BoosterCommunicator, LevelCommunicator)
  bool UsedMidGameBoosterThisTurn = false;
  std::shared_ptr<BoosterFactory> Factory;
};
