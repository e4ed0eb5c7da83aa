/*
 * Checks that a transition covers the screen and blocks touches from the request for a scene until
 * that scene reports that it has loaded. Each scene file contains the same controller, and the
 * fixture keeps a handle to the first one to see that it survives the changes. SlowView holds back
 * the end of its closing animation, so a test can begin another transition in between. The
 * remaining tests cover timed blocks and a scene that doesn't exist.
 */
#include "engine/EngineFixture.h"
#include "engine/core/ComponentClasses.h"
#include "engine/core/Scenes.h"
#include "presentation/PresentationComponents.h"
#include "presentation/scenes/BaseSceneTransitionController.h"

using Transitions = BaseSceneTransitionController;

namespace {

/// Ends its closing animation when the test requests it.
class SlowView : public BaseTransitionView {
 public:
  static constexpr const char* ClassName = "SlowView";
  // Static, so that the test can finish the animation without access to the view that the
  // controller created.
  static inline Action Leave;
  void Exit(Action onDoneExiting) override { Leave = std::move(onDoneExiting); }
};

class SceneTransitionTest : public EngineTest {
 protected:
  SceneTransitionTest() {
    AddPresentationComponents(Game->GetClasses());
    Game->GetClasses().Add<SlowView>();
    Write("templates/slow.json", R"({"Name": "Slow", "Components": {"SlowView": {}}})");
    // The view under "Map" is used when leaving the map: going there shows the default view, and
    // going on to Level shows the slow one.
    const std::string controller = R"({"Children": [{"Name": "Transitions",
      "Components": {"SceneTransitionController": {
        "Prefabs": {"Map": "slow"}, "DefaultTransition": "Transitions/Default", "UiBlocker": "Transitions/Blocker"}},
      "Children": [{"Name": "Default", "Active": false, "Components": {"TransitionView": {}}},
                   {"Name": "Blocker", "Active": false}]}]})";
    // Every scene contains a transition controller; only the first is kept.
    for (const char* name : {"Splash", "Map", "Level"}) {
      Write(std::string("scenes/") + name + ".json", controller);
    }
    Game->GetScenes().Load("Splash");
    Game->RunFrame();
    Controller = Transitions::Instance();
  }
  std::string Scene() { return Game->GetScenes().Active().Name; }
  EngineObject* View(const char* name) { return Controller->Object().Find(name); }

  Handle<Transitions> Controller;
};

}  // namespace

TEST_F(SceneTransitionTest, CoversTheChangeUntilTheNextSceneIsReady) {
  Transitions::TransitionToScene("Map", false);
  EXPECT_EQ(Scene(), "Map");
  Game->RunFrame();
  ASSERT_TRUE(Controller);
  EXPECT_EQ(Transitions::Instance(), Controller.Get());
  EXPECT_TRUE(View("Default")->IsActive());
  // A request to unblock has no effect while a transition is running.
  Transitions::UnBlockUi();
  EXPECT_TRUE(Transitions::IsUiBlocked());

  int reports = 0;
  // A report from a scene other than the awaited one still runs its callback, but doesn't end the
  // transition.
  Transitions::SceneHasLoaded("Level", [&] { ++reports; });
  EXPECT_EQ(reports, 1);
  EXPECT_TRUE(Transitions::IsTransitioning());
  Transitions::SceneHasLoaded("Map", [&] { ++reports; });
  EXPECT_EQ(reports, 2);
  EXPECT_FALSE(Transitions::IsTransitioning() || Transitions::IsUiBlocked() || View("Default")->IsActive());

  // The map has its own transition view. The next transition begins before that view has closed.
  Transitions::TransitionToScene("Level", false);
  EXPECT_TRUE(View("Slow"));
  Transitions::SceneHasLoaded("Level");
  // Level has loaded, but touches stay blocked until the slow view has finished closing.
  EXPECT_TRUE(Transitions::IsUiBlocked());
  Transitions::ShowDefaultTransition(false);
  // The old view finishes only after the default one was shown. It may remove itself, but must not
  // hide the new view or lift its block.
  SlowView::Leave();
  Game->RunFrame();
  EXPECT_FALSE(View("Slow"));
  EXPECT_TRUE(View("Default")->IsActive() && Transitions::IsUiBlocked());

  Transitions::TransitionToSceneWithExistingTransitionView("Splash", false);
  EXPECT_EQ(Scene(), "Splash");
  // Hiding the view doesn't end the transition. Only the report of the awaited scene does.
  Transitions::HideDefaultTransition();
  EXPECT_TRUE(Transitions::IsTransitioning());
  Transitions::SceneHasLoaded("Splash");
  EXPECT_FALSE(Transitions::IsTransitioning());
}

TEST_F(SceneTransitionTest, BlocksTouchesForAWhile) {
  Transitions::BlockUi(0.5f);
  // After three frames 0.3 s of the 0.5 s have passed. Four more make 0.7 s, and the block is
  // over.
  for (int i = 0; i < 3; ++i) Game->RunFrame();
  EXPECT_TRUE(Transitions::IsUiBlocked());
  for (int i = 0; i < 4; ++i) Game->RunFrame();
  EXPECT_FALSE(Transitions::IsUiBlocked());

  // Limited blocks don't end an unlimited one, whichever begins first.
  for (const float duration : {0.2f, 0.0f, 0.2f}) Transitions::BlockUi(duration);
  // Seven frames outlast both blocks of 0.2 s. The one with duration 0 has no limit and remains
  // until UnBlockUi().
  for (int i = 0; i < 7; ++i) Game->RunFrame();
  EXPECT_TRUE(Transitions::IsUiBlocked());
  Transitions::UnBlockUi();
  EXPECT_FALSE(Transitions::IsUiBlocked());
}

TEST_F(SceneTransitionTest, AMissingSceneUncoversTheScreen) {
  // No file exists for this scene, so no report will ever come. The controller has to end the
  // transition itself and stay in Splash.
  Transitions::TransitionToScene("Nowhere", false);
  EXPECT_EQ(Scene(), "Splash");
  EXPECT_FALSE(Transitions::IsTransitioning());
}
