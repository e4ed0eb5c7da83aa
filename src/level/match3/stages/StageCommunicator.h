#pragma once

#include <memory>

#include "level/engine/session/LevelCommunicator.h"
#include "level/engine/session/LevelModule.h"
#include "level/engine/session/UpdatePackage.h"

/// A goal outside the board: customers with orders, or a boss.
class StageModule : public LevelModule {
 public:
  virtual std::shared_ptr<UpdatePackage> MakeStageCreationPackage() const = 0;
  virtual bool HasGoal() const = 0;
  virtual bool IsGoalComplete() const = 0;
  /// From 0 to 1.
  virtual float GetGoalProgress() const = 0;
  virtual void Clean() {}
};

/// Holds the session's stage. Empty in levels without one.
class StageCommunicator : public LevelCommunicator {
 public:
  KIND(StageCommunicator, LevelCommunicator)
  void AddModule(std::shared_ptr<StageModule> module) { _module = std::move(module); }
  std::shared_ptr<StageModule> GetModule() const { return _module; }
  /// Returns the module if it is a T, or null.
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
