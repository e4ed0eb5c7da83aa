#pragma once

#include <initializer_list>
#include <memory>
#include <string>
#include <vector>

#include "framework/core/Json.h"
#include "level/engine/profiles/LevelProfile.h"
#include "level/engine/profiles/RequiredLevelDataProfile.h"
#include "level/engine/session/CellPositionInputEvent.h"
#include "level/engine/session/LevelSession.h"
#include "level/engine/session/LevelSessionRoutine.h"
#include "level/engine/session/Ping.h"

/// Plays a session without a display or a thread of its own: the test decides when it runs. Collects the
/// packages.
///
///     PlayLevel play(session);            // created, with its responders
///     play.Load(nullptr, profile, data);  // only for a session that needs a level
///     play.Start();
///     play.Swap({0, 0}, {0, 1});
///     EXPECT_EQ(play.TakeJson(), other.TakeJson());
class PlayLevel {
 public:
  explicit PlayLevel(std::shared_ptr<LevelSession> session) : Session(std::move(session)) {
    Routine->Attach(*Session);
    _collector = Session->AddResponder<Collector>();
  }

  void Load(std::shared_ptr<const NodeProfile> node, std::shared_ptr<const LevelProfile> profile,
            std::shared_ptr<const RequiredLevelDataProfile> data) {
    const LevelSessionRandomManager::Scope random(Session->GetRandom());
    Session->LoadSessionInformation();
    Session->PopulateWithLevelProfile(std::move(node), profile, data);
    Session->BuildSession(*profile, *data);
  }

  /// Starts the session and runs it until it waits.
  void Start() {
    {
      const LevelSessionRandomManager::Scope random(Session->GetRandom());
      Session->PrepareForStart();
      Session->Start();
    }
    Settle();
  }

  /// Runs one cycle, as the session's thread does.
  LevelSessionRoutine::Response Step() {
    const LevelSessionRandomManager::Scope random(Session->GetRandom());
    const auto response = Routine->RunSessionCycle(*Session, _hasActed);
    if (response == LevelSessionRoutine::Response::Continue) _hasActed = true;
    return response;
  }

  /// Runs until the session waits for input or has ended. Throws if this takes more than the given number of
  /// cycles.
  void Settle(int maxCycles = 100000) {
    for (int i = 0; i < maxCycles; ++i) {
      if (Step() != LevelSessionRoutine::Response::Continue) return;
    }
    throw std::runtime_error("the session does not come to rest");
  }

  void Ping(std::shared_ptr<::Ping> ping = nullptr) {
    Routine->Ping(std::move(ping));
    Settle();
  }
  void Input(std::shared_ptr<InputEvent> input) { Ping(std::make_shared<InputPing>(std::move(input))); }
  void Touch(std::optional<CellPosition> cell, TouchState state, Point point = {}) {
    Input(CellPositionInputEvent::Make(cell, state, point));
  }
  /// Drags from one cell to another.
  void Swap(CellPosition from, CellPosition to) {
    Touch(from, TouchState::Began);
    Touch(to, TouchState::Mid);
    Touch(to, TouchState::End);
  }
  void ExitSequence(const std::string& id) {
    Routine->ExitSequence(id);
    Settle();
  }

  /// Runs the session as if the view finished immediately. Returns the id of the sequence that then waits;
  /// empty if the session has ended.
  std::string Show(int mostPauses = 1000) {
    while (mostPauses-- > 0) {
      const std::vector<std::string> active = Routine->GetAllActiveSequenceIDs();
      if (active.empty()) return "";
      const std::string& waiting = active.back();
      if (waiting != "GAME_DELAY" && waiting != "BLOCK_INPUT") return waiting;
      ExitSequence(waiting);
    }
    throw std::runtime_error("the session never waits for the player");
  }

  /// Returns the package trees that were sent since they were last taken.
  std::vector<std::shared_ptr<BaseUpdatePackage>> TakePackages() {
    return std::exchange(_collector->Packages, {});
  }
  /// Takes the package trees as text, one per line, for a byte-by-byte comparison.
  std::string TakeJson() {
    std::string text;
    for (const auto& package : TakePackages()) text += WriteJson(*package) + "\n";
    return text;
  }
  /// Takes all package trees, and returns the packages of this class in them.
  template <class T>
  std::vector<std::shared_ptr<T>> Take() {
    std::vector<std::shared_ptr<T>> found;
    for (const auto& tree : TakePackages()) {
      for (const auto& package : SessionResponder::GetAllIndividualPackages(tree)) {
        if (package->GetKind().Is(T::ClassKind)) found.push_back(std::static_pointer_cast<T>(package));
      }
    }
    return found;
  }

  std::shared_ptr<LevelSession> Session;
  std::shared_ptr<LevelSessionRoutine> Routine = std::make_shared<LevelSessionRoutine>();

 private:
  class Collector : public SessionResponder {
   public:
    KIND(Collector, SessionResponder)
    void RespondToPackageContainer(const std::shared_ptr<BaseUpdatePackage>& container) override {
      Packages.push_back(container);
    }
    std::vector<std::shared_ptr<BaseUpdatePackage>> Packages;
  };

  std::shared_ptr<Collector> _collector;
  bool _hasActed = false;
};
