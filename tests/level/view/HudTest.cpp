#include <gmock/gmock.h>

#include "engine/StandardParts.h"
#include "engine/core/ComponentClasses.h"
#include "engine/core/Engine.h"
#include "engine/core/Scenes.h"
#include "engine/platform/Input.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/resources/Resources.h"
#include "engine/ui/UiImage.h"
#include "level/view/LevelViewComponents.h"
#include "level/view/hud/GeneralHudOverlayExtensionView.h"
#include "presentation/PresentationComponents.h"

namespace {

/// The shipped HUD, in frames of a sixtieth of a second.
class HudTest : public testing::Test {
 protected:
  HudTest() : Game(Options()) {
    AddStandardParts(Game);
    AddPresentationComponents(Game.GetClasses());
    AddLevelViewComponents(Game.GetClasses());
    EngineObject& made = Game.GetResources().Load<ObjectTemplate>("level/hud")->Instantiate();
    Hud = made.GetComponent<GeneralHudOverlayExtensionView>();
    Game.Run(2);
  }
  static EngineOptions Options() {
    EngineOptions options;
    options.DataFolder = GAME_SOURCE_FOLDER "/data";
    options.PersistentFolder = testing::TempDir();
    options.FixedFrameTime = 1 / 60.0f;
    options.IsHeadless = true;
    return options;
  }
  std::string Score() {
    std::string text;
    for (const auto& digit : Hud->ScoreHud->DigitObjects()) text = digit->Lbl->Text + text;
    return text;
  }
  /// The texts that a label shows while frames run.
  std::vector<std::string> Watch(const Label& label, int frames) {
    std::vector<std::string> shown{label.Text};
    while (frames-- > 0) {
      Game.Run(1);
      if (label.Text != shown.back()) shown.push_back(label.Text);
    }
    return shown;
  }

  Engine Game;
  GeneralHudOverlayExtensionView* Hud = nullptr;
};

}  // namespace

TEST_F(HudTest, MovesFlipToEachCountInTurn) {
  const Label& label = *Hud->MovesHud->Label;
  const Color normal = label.Style.Color;
  Hud->RespondToMovesUpdate(8);
  for (int moves : {7, 6, 5}) Hud->RespondToMovesUpdate(moves);
  EXPECT_THAT(Watch(label, 30), testing::ElementsAre("8", "7", "6"));
  EXPECT_EQ(label.Style.Color, normal);
  EXPECT_THAT(Watch(label, 30), testing::ElementsAre("6", "5"));
  EXPECT_EQ(label.Style.Color, Hud->MovesHud->LowMovesColor);

  Hud->MovesHud->ShowPlusBooster(10);
  Hud->RespondToMovesUpdate(11);
  EXPECT_THAT(Watch(label, 120), testing::ElementsAre("5", "6", "7", "8", "9", "10", "11"));
}

TEST_F(HudTest, TheLatestScoreShowsOnceTheDigitsRest) {
  Hud->DisplayTotalScore(0);
  Game.Run(20);
  EXPECT_EQ(Score(), "0");
  Hud->DisplayTotalScore(999);
  Hud->DisplayTotalScore(1000);
  Game.Run(8);
  EXPECT_EQ(Score(), "999");
  Game.Run(30);
  EXPECT_EQ(Score(), "1000");
  Hud->DisplayTotalScore(1050);
  int flipping = 0;
  for (const auto& digit : Hud->ScoreHud->DigitObjects()) flipping += digit->IsPlaying;
  EXPECT_EQ(flipping, 1) << "only what changes flips";
}

TEST_F(HudTest, TheStarMeterNeverFalls) {
  const auto meter = [&] {
    return Hud->StarsHud->Object().Find("Fill")->GetComponent<UiImage>()->FillAmount;
  };
  Hud->AnimateStars(1, 0.5f);
  Game.Run(10);
  EXPECT_LT(meter(), 0.2f) << "it rises smoothly";
  Game.Run(60);
  EXPECT_NEAR(meter(), 0.455f, 0.001f);
  Hud->AnimateStars(0, 0.5f);
  Game.Run(60);
  EXPECT_NEAR(meter(), 0.455f, 0.001f);
  Hud->AnimateStars(3, 0);
  Game.Run(90);
  EXPECT_NEAR(meter(), 1, 0.001f);
}
