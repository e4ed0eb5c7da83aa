/*
 * Lets a test describe a whole session with functions. Make creates the session and runs the setup
 * function through SetupSequences. The other setup steps are empty, so the function adds
 * communicators and input receivers as well as sequences. MakeSequence wraps each action in a
 * TestMechanic, whose result tells the sequence whether something happened.
 */
#pragma once

#include <functional>

#include "level/engine/session/LevelSession.h"

/// Session whose components are created by a function of the test.
class TestSession : public LevelSession {
 public:
  static std::shared_ptr<TestSession> Make(std::function<void(TestSession&)> setup, int32_t seed = 1) {
    auto session = std::make_shared<TestSession>();
    // Must be set before Create, since SetupSequences calls it and an empty std::function throws.
    session->_setup = std::move(setup);
    session->Create(nullptr, nullptr, seed);
    return session;
  }
  void ForcePlayerInputEnded() override {}
  void ForceGameTurnSequenceEnd() override {}
  // Only counted, so that a test can check whether the cleanup was requested.
  void ForcePostGameCleanupEnded() override { ++PostGameCleanupsEnded; }

  int PostGameCleanupsEnded = 0;

 protected:
  void SetupResponders() override {}
  void SetupInputReceivers() override {}
  void SetupCommunicators() override {}
  void SetupHelpers() override {}
  void SetupSequences() override { _setup(*this); }
  void LoadCommunicators() override {}
  void LoadCommunicatorsWithLevelProfile(const LevelProfile&, const RequiredLevelDataProfile&) override {}

 private:
  std::function<void(TestSession&)> _setup;
};

/// Mechanic that runs a function of the test.
class TestMechanic : public LevelMechanic {
 public:
  KIND(TestMechanic, LevelMechanic)
  using Action = std::function<bool(TestMechanic&)>;
  explicit TestMechanic(Action action) : _action(std::move(action)) {}
  bool Act() override { return _action(*this); }

 private:
  Action _action;
};

// The actions become mechanics in the given order, which is also the order in which an iteration
// runs them.
inline std::shared_ptr<LevelMechanicSequence> MakeSequence(
    const std::string& id, SequenceExitCondition exit, std::vector<TestMechanic::Action> actions,
    SequencePackageExportMode mode = SequencePackageExportMode::Immediate) {
  auto sequence = std::make_shared<LevelMechanicSequence>();
  sequence->SetId(id);
  sequence->ExitCondition = exit;
  sequence->PackageExportMode = mode;
  for (auto& action : actions) sequence->AddMechanic(std::make_shared<TestMechanic>(std::move(action)));
  return sequence;
}
