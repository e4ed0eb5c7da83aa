/*
 * Checks how packages travel from the updater through a view controller to the views, and when the
 * next one may start. Test views log what they show with the frame number, so the order and the
 * waiting can be read from one list. A package is finished when its watcher has all its marks,
 * whether from a view, an extension, a failed handler or a dropped animation. The last tests
 * attach a recording session to the game's own controller and check which sequences it ends and
 * when the result opens.
 */
#include <gmock/gmock.h>

#include "engine/EngineFixture.h"
#include "level/engine/session/LevelSession.h"
#include "level/engine/session/LevelViewUpdateResponder.h"
#include "level/match3/lifecycle/GameOverSummaryMechanic.h"
#include "level/view/playback/KQViewController.h"

using testing::ElementsAre;

namespace {

class TestPackage : public UpdatePackage {
 public:
  KIND(TestPackage, UpdatePackage)
  explicit TestPackage(std::string name) : Name(std::move(name)) {}
  std::string Name;
};

class TestController : public LevelViewController {
 public:
  void AttemptToEndInputBlocking(ILevelSessionAccessor&) override {}
  bool AttemptToCloseSession(ILevelSessionAccessor&) override { return true; }
  bool CloseDisplay(ILevelSessionAccessor&) override { return true; }
};

/// Accepts the packages that have a duration and completes each after that time. A negative duration causes a
/// failure.
class TestView : public ModuleView {
 public:
  std::map<std::string, float> Times;
  std::vector<std::string>* Shown = nullptr;

  static std::string NameOf(const BaseUpdatePackage& package) {
    // The cast is unchecked, so only a `TestPackage` may be queued where a `TestView` or a greedy
    // extension listens.
    return static_cast<const TestPackage&>(package).Name;
  }
  bool DoesViewRespondToPackage(const BaseUpdatePackage& package) const override {
    return Times.contains(NameOf(package));
  }
  bool DoUpdateOnView(const WatcherPtr& watcher) override {
    const std::string name = NameOf(*watcher->Package);
    // Thrown before the log entry is written, so a broken view never appears in `Shown`.
    if (Times[name] < 0) throw std::runtime_error("a broken view");
    // An entry reads "view package frame", such as "V C1 6".
    Shown->push_back(fmt::format("{} {} {}", Object().Name, name, GetEngine().Time().FrameNumber));
    if (Times[name] > 0) {
      // The lambda keeps its own copy of the pointer, as the call has long returned when the delay
      // ends.
      Delay([watcher] { watcher->MarkCompleted(); }, Times[name]);
    } else {
      watcher->MarkCompleted();
    }
    return true;
  }
};

/// Throws an exception in its handler. The handler's mark was created by `MakeMark`, so it is given
/// nevertheless.
class FailingView : public ModuleView {
 public:
  FailingView() {
    Packages.On<TestPackage>([](const TestPackage&) { throw std::runtime_error("a broken handler"); });
  }
};

/// Accepts the package "C1" before its view can.
class GreedyExtension : public ModuleViewExtension {
 public:
  int Taken = 0;
  bool IsAppropriateUpdaterForPackage(const BaseUpdatePackage& package) const override {
    return TestView::NameOf(package) == "C1";
  }
  void DoUpdate(const WatcherPtr& watcher) override {
    ++Taken;
    watcher->MarkCompleted();
  }
};
// A type of its own, because a view refuses a second extension of the same type.
class SecondGreedyExtension : public GreedyExtension {};

/// Session that only reports the given active sequences and records exit commands.
class TestSession : public LevelSession {
 public:
  struct Messages : ILevelSessionCallbacks {
    // `Active` is set by the test to pose as the running sequences. `Exits` takes both kinds of
    // exit command, without checking whether the sequence is active.
    std::vector<std::string> Active, Exits;
    bool HasPing() override { return false; }
    void Ping(std::shared_ptr<::Ping>) override {}
    void ExitSequenceOnlyIfActiveNow(const std::string& sequence) override { Exits.push_back(sequence); }
    void ExitSequence(const std::string& sequence) override { Exits.push_back(sequence); }
    std::vector<std::string> GetAllActiveSequenceIDs() override { return Active; }
    std::string GetAllActiveSequenceIdsAsAString() override { return ""; }
  };
  std::shared_ptr<Messages> Told = std::make_shared<Messages>();
  // The session and the test share one object, so what the controller sends to the callback can be
  // read through `Told`.
  TestSession() { Callback = Told; }
  void ForcePlayerInputEnded() override {}
  void ForceGameTurnSequenceEnd() override {}
  void ForcePostGameCleanupEnded() override {}

 protected:
  void SetupResponders() override {}
  void SetupInputReceivers() override {}
  void SetupCommunicators() override {}
  void SetupHelpers() override {}
  void SetupSequences() override {}
  void LoadCommunicators() override {}
  void LoadCommunicatorsWithLevelProfile(const LevelProfile&, const RequiredLevelDataProfile&) override {}
};

}  // namespace

class Playback : public EngineTest {
 protected:
  Playback() : Controller(Game->Create("controller").AddComponent<TestController>()) {
    Controller.SetUpdater(Updater);
    // Packages are held until the official start, so the fixture lifts that wait for the tests
    // that are not about it.
    Controller.SetIsWaitingForOfficialStart(false);
  }
  TestView& AddView(const char* name, std::map<std::string, float> times) {
    auto& view = Game->Create(name).AddComponent<TestView>();
    view.Times = std::move(times);
    // All views write to the same list, which makes their order comparable.
    view.Shown = &Shown;
    Controller.AddView(view);
    return view;
  }
  void Send(const char* name, std::vector<const char*> children = {}) {
    auto package = std::make_shared<TestPackage>(name);
    for (const char* child : children) package->AddToGroup(std::make_shared<TestPackage>(child));
    Updater->Append(package);
  }

  std::shared_ptr<LevelViewUpdateResponder> Updater = std::make_shared<LevelViewUpdateResponder>();
  TestController& Controller;
  std::vector<std::string> Shown;
};

TEST_F(Playback, ChildrenWaitForAllViewsOfTheirParentAndTheNextPackageForAllChildren) {
  AddView("V", {{"P", 0}, {"C1", 1}, {"Q", 0}});
  AddView("W", {{"P", 0.5f}});
  Send("P", {"C1", "C2"});
  Send("Q");
  Game->Run(18);
  // A frame lasts a tenth of a second. W holds P for 0.5 seconds, so C1 starts in frame 6. C1
  // lasts one second, until frame 16, and Q follows in frame 17. Nobody takes C2, so it holds
  // nothing up.
  EXPECT_THAT(Shown, ElementsAre("V P 1", "W P 1", "V C1 6", "V Q 17"));
}

TEST_F(Playback, AFailingViewBlocksNoOthers) {
  AddView("V", {{"P", -1}, {"Q", 0}});
  AddView("W", {{"P", 0}});
  Send("P");
  Send("Q");
  Game->Run(3);
  // V's failure leaves P to W alone, and V is still asked for Q in the next frame.
  EXPECT_THAT(Shown, ElementsAre("W P 1", "V Q 2"));
}

TEST_F(Playback, AFailingHandlerGivesOneMark) {
  Controller.AddView(Game->Create("F").AddComponent<FailingView>());
  AddView("V", {{"P", 0.5f}, {"Q", 0}});
  Send("P");
  Send("Q");
  Game->Run(8);
  // V finishes P in frame 6, so Q comes in frame 7. If the failure gave two marks, the extra one
  // would stand in for V's and Q would come too early.
  EXPECT_THAT(Shown, ElementsAre("V P 1", "V Q 7"));
}

TEST_F(Playback, PackagesWaitForTheStartAndUnhandledOnesTakeOneFrame) {
  AddView("V", {{"C1", 0}, {"Q", 0}});
  Controller.SetIsWaitingForOfficialStart(true);
  Send("P", {"C1"});
  Send("R");
  Send("Q");
  Game->Run(3);
  EXPECT_THAT(Shown, ElementsAre());
  Controller.SetIsWaitingForOfficialStart(false);
  Game->Run(3);
  // P has no taker, so its child starts in the same frame, 4. R has neither taker nor child and
  // uses up frame 5, which leaves Q for frame 6.
  EXPECT_THAT(Shown, ElementsAre("V C1 4", "V Q 6"));
}

TEST_F(Playback, TheFirstAcceptingExtensionTakesThePackage) {
  TestView& view = AddView("V", {{"C1", 0}, {"Q", 0}});
  auto* first = view.AddExtension<GreedyExtension>();
  auto* second = view.AddExtension<SecondGreedyExtension>();
  EXPECT_ANY_THROW(view.AddExtension<GreedyExtension>());
  Send("C1");
  Send("Q");
  Game->Run(3);
  EXPECT_EQ(first->Taken, 1);
  EXPECT_EQ(second->Taken, 0);
  // V could show C1 itself, but an extension is asked first, so only Q reaches the view.
  EXPECT_THAT(Shown, ElementsAre("V Q 2"));
}

TEST_F(Playback, AMarkIsGivenOnceAlsoWhenItsAnimationIsDropped) {
  const auto watcher = BaseUpdatePackageWatcher::Wrap(std::make_shared<BaseUpdatePackage>(), {});
  // The watcher needs two different marks before it completes here. The first is called twice and
  // then destroyed, which together count once.
  watcher->RequireMarks(1);
  {
    const auto mark = watcher->MakeMark();
    mark();
    mark();
    EXPECT_FALSE(watcher->IsMarkedForCompletion);
  }
  EXPECT_FALSE(watcher->IsMarkedForCompletion);
  // The returned mark is dropped at the end of this statement without being called, and its
  // destruction gives it.
  watcher->MakeMark();
  EXPECT_TRUE(watcher->IsMarkedForCompletion);
}

TEST_F(Playback, MovementsOfNoLengthArriveAtOnce) {
  TestView& view = AddView("V", {});
  Transform& item = Game->Create("item").GetTransform();
  bool hasArrived = false;
  // Even with nothing to animate, the item must be put at its target and the callback must run.
  view.RunCoroutine(view.MoveItemAnimation(
      &item, {3, 4}, 0, [&] { hasArrived = true; }, 0));
  Game->Run(2);
  EXPECT_TRUE(hasArrived);
  EXPECT_TRUE(item.Position().IsNear({3, 4}));
}

TEST_F(Playback, TheSessionGoesOnOncePerBlockAndEndsOnceItHasBegun) {
  TestSession session;
  auto& told = *session.Told;
  auto& controller = Game->Create("game").AddComponent<KQViewController>();
  Updater->AttachSession(session);
  controller.SetUpdater(Updater);
  controller.DidCompleteModuleSetupWithReadyAction(nullptr);
  // `Controller` is the fixture's and `controller` the one under test. Both read from the same
  // updater, so the fixture's is put back to waiting to keep it from taking the packages.
  Controller.SetIsWaitingForOfficialStart(true);
  controller.SetIsWaitingForOfficialStart(false);
  Game->Run(3);
  EXPECT_THAT(told.Exits, ElementsAre()) << "before its first cycle a session runs nothing either";
  told.Active = {"GAME", "BLOCK_INPUT"};
  Game->Run(3);
  // The sequence stays active for three frames but is ended only once.
  EXPECT_THAT(told.Exits, ElementsAre("BLOCK_INPUT"));
  // The next turn reaches BLOCK_INPUT again before a frame has passed.
  Send("P");
  Game->Run(3);
  // The active sequences never changed, so the package is the only sign that a new turn has passed
  // and that the block must be ended again.
  EXPECT_THAT(told.Exits, ElementsAre("BLOCK_INPUT", "BLOCK_INPUT"));
  told.Active = {"COMPLETE"};
  Game->Run(3);
  EXPECT_THAT(told.Exits, ElementsAre("BLOCK_INPUT", "BLOCK_INPUT", "COMPLETE"));
}

TEST_F(Playback, TheResultOpensOnceItIsInThePlayersProgress) {
  TestSession session;
  auto& controller = Game->Create("game").AddComponent<KQViewController>();
  Updater->AttachSession(session);
  controller.SetUpdater(Updater);
  controller.DidCompleteModuleSetupWithReadyAction(nullptr);
  Controller.SetIsWaitingForOfficialStart(true);
  controller.SetIsWaitingForOfficialStart(false);
  int opened = 0;
  // Counts the openings in place of a real result window.
  controller.DisplayResult = [&](const GameSummaryUpdate&, ILevelSessionAccessor&) { ++opened; };
  Updater->Append(std::make_shared<GameSummaryUpdate>());
  Game->Run(5);
  EXPECT_EQ(opened, 0);
  controller.HaveResultsBeenRecorded = true;
  Game->Run(5);
  // The summary waited through five frames, then opened once and not again in each later frame.
  EXPECT_EQ(opened, 1);
}
