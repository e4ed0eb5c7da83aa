#include <gmock/gmock.h>

#include "DeveloperGame.h"
#include "LogLines.h"
#include "app/level/LevelSceneController.h"
#include "context/ApplicationContext.h"
#include "context/KQConstants.h"
#include "debug/LazyAiPlayer.h"
#include "engine/core/Scenes.h"
#include "engine/graphics/Graphics.h"
#include "framework/core/Services.h"
#include "guidance/tutorials/TutorialManagerService.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "level/engine/session/ILevelSessionAccessor.h"
#include "level/rules/session/KQSessionProfile.h"
#include "level/view/tutorials/TutorialLevelHudView.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "presentation/scenes/BaseSceneTransitionController.h"

namespace {

/// The automated player travels the whole map from a new save. In each level it plays only until all
/// tutorials have been shown. With PICTURES set to a folder, it saves a screenshot of each tutorial step
/// there.
class AllTutorials : public testing::Test, protected DeveloperGame {
 protected:
  AllTutorials() {
    KnowsTutorials = false;
    LogControl::AddTarget(Log);
    LazyAiPlayer::Generate(*Game);
  }
  ~AllTutorials() override { LogControl::RemoveTarget(Log); }

  static PlayerManager& Player() { return Services::Need<PlayerManager>(); }
  static std::shared_ptr<SagaMapProgressProfile> Progress() {
    return Player().UniverseProgressModule.GetActiveSagaMapProgressProfile();
  }
  static std::shared_ptr<LevelSelection> Selected() {
    return Services::Need<UniverseAccessor>().GetManager().GetSelector().GetActiveLevelSelection();
  }

  void Step() {
    Game->RunFrame();
    LookAtTutorial();
  }
  /// With PICTURES set, slows the automated player down and saves a screenshot of each tutorial step.
  void LookAtTutorial() {
    const auto* tutorials = TutorialViewManager::Instance();
    const auto step = tutorials ? tutorials->GetActiveStep() : nullptr;
    if (step != _step) {
      _step = step;
      _framesOfStep = 0;
    }
    if (!_pictures) return;
    // The automated player is enabled for a single frame at a time, so that it doesn't complete the next step
    // immediately.
    if (LazyAiPlayer* player = LazyAiPlayer::Instance()) player->SetEnabled(++_framesOfStep % 75 == 0);
    if (!step || _framesOfStep != 70) return;
    Game->GetService<Graphics>()->SaveScreenshot(
        fmt::format("{}/{:03}-{}.png", _pictures, ++_pictureNumber, tutorials->GetActiveConcept()));
  }
  /// Tutorials of the current level that the player has not seen yet; "the level" while no level is open.
  std::vector<std::string> GetMissing() const {
    const auto* view = Game->FindComponent<TutorialLevelHudView>();
    const auto* session = view ? view->GetLevelSessionAccessor() : nullptr;
    const auto level =
        session ? std::dynamic_pointer_cast<const KQSessionProfile>(session->GetLevelProfile()) : nullptr;
    if (!level) return {"the level"};
    std::vector<std::string> missing;
    for (const std::string& idea :
         {level->TutorialProfile->AtLevelBeginTutorialID, level->TutorialProfile->InLevelTutorialConcept}) {
      if (!idea.empty() && !TutorialViewManager::HasSeenLimitedToOneTimeTutorial(idea))
        missing.push_back(idea);
    }
    return missing;
  }
  void WinAndLeave() {
    const auto selection = Selected();
    const auto result =
        Progress()->RecordProgress(selection->Node.get(), selection->UniqueIdentifier, 3, 1000);
    Services::Need<ClientSessionData>().LastPlayedNodeLocationDuringThisSession = selection->Index;
    Services::Need<ClientSessionData>().PrepareAnimationsForLevelCompletion(result, Progress().get(),
                                                                            selection->Node.get());
    Player().PlayerData().UnclaimedBoxes.clear();
    const Handle<LevelSceneController> level = Scene();
    BaseSceneTransitionController::TransitionToScene(KQConstants::MapSceneName, false);
    while (level) Step();
  }

  std::shared_ptr<LogLines> Log = std::make_shared<LogLines>();

 private:
  const char* _pictures = std::getenv("PICTURES");
  std::shared_ptr<TutorialStep> _step;
  int _framesOfStep = 0, _pictureNumber = 0;
};

}  // namespace

TEST_F(AllTutorials, AreOverOnceThePlayerHasDoneWhatTheyShow) {
  Game->GetScenes().Load(KQConstants::SplashSceneName);
  while (!ApplicationContext::IsGameReady()) Step();
  ChooseLanguage();
  const auto isDone = [] { return Progress()->HasPlayedAllAvailableNodes(); };
  constexpr int maxFramesOfALevel = 30 * 120;
  while (!isDone()) {
    int frames = 0;
    while (!GetMissing().empty() || TutorialViewManager::IsActive()) {
      Step();
      ASSERT_LT(++frames, maxFramesOfALevel)
          << Progress()->HighestNodeUnlocked->Export() << ": " << testing::PrintToString(GetMissing());
    }
    ASSERT_TRUE(Log->Lines.empty()) << Log->Lines.front();
    WinAndLeave();
  }
  std::vector<std::string> notMet;
  for (const std::string& idea : Services::Need<TutorialManagerService>().GetAllSelectedSequences().Keys()) {
    if (!TutorialViewManager::HasSeenLimitedToOneTimeTutorial(idea)) notMet.push_back(idea);
  }
  // These tutorials may remain unseen, because their occasions don't always arise in this test.
  EXPECT_THAT(notMet,
              testing::IsSubsetOf({"generic-mid-game-booster-reminder", "mystery-box",
                                   "shop-enter-second-level", "unlimited-booster-intro", "inventory"}));
}
