#pragma once

#include <memory>

#include "level/engine/session/LevelCommunicator.h"
#include "level/engine/session/LevelModule.h"
#include "level/engine/session/UpdatePackage.h"

/// What happens beside the board and is a goal of the level: customers and their orders, or a boss.
class StageModule : public LevelModule {
 public:
  virtual std::shared_ptr<UpdatePackage> MakeStageCreationPackage() const = 0;
  virtual bool HasGoal() const = 0;
  virtual bool IsGoalComplete() const = 0;
  /// From 0 to 1.
  virtual float GetGoalProgress() const = 0;
  virtual void Clean() {}
};

/// The session's holder of its stage; levels without one have no such goal.
class StageCommunicator : public LevelCommunicator {
 public:
  KIND(StageCommunicator, LevelCommunicator)
  void AddModule(std::shared_ptr<StageModule> module) { _module = std::move(module); }
  std::shared_ptr<StageModule> GetModule() const { return _module; }
  /// The module when it is a T.
  template <class T>
  T* GetModuleAs() const {
    return dynamic_cast<T*>(_module.get());
  }
  std::shared_ptr<UpdatePackage> MakeStageCreationPackage() const {
    return _module->MakeStageCreationPackage();
  }
  bool HasGoal() const override { return _module && _module->HasGoal(); }
  bool IsGoalComplete() const override { return _module->IsGoalComplete(); }
  float GetGoalProgress() const override { return _module->GetGoalProgress(); }
  void Clean() override {
    if (_module) _module->Clean();
  }

 private:
  std::shared_ptr<StageModule> _module;
};
