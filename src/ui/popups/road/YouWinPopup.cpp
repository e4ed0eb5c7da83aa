#include "ui/popups/road/YouWinPopup.h"

#include "context/ApplicationContext.h"
#include "context/KQAnalyticsOptions.h"
#include "context/KQConstants.h"
#include "engine/core/Engine.h"
#include "engine/resources/ObjectLink.h"
#include "framework/values/NormalNumberFormatter.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/LevelProgressProfile.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "presentation/audio/AudioManager.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "ui/popups/road/StarsAchievedPopupComponentView.h"
#include "ui/popups/social/SocialWheelPopupComponentView.h"

namespace {

std::string Display(int number) {
  return SpaceNumberFormatter::DisplayInt(number, "n0");
}

void GoBackToMap() {
  BaseSceneTransitionController::TransitionToScene(KQConstants::MapSceneName, false);
}

}  // namespace

void YouWinPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("ScoreSpinUpDuration", ScoreSpinUpDuration);
  fields("ScoreSpinUpDelay", ScoreSpinUpDelay);
  fields("HighScoreStampDelay", HighScoreStampDelay);
  fields("NextBtn", NextBtn, FieldRule::Required);
  fields("LevelNumberLbl", LevelNumberLbl, FieldRule::Required);
  fields("YourScore", YourScore, FieldRule::Required);
  fields("HighScore", HighScore, FieldRule::Required);
  fields("HighScoreStamp", HighScoreStamp, FieldRule::Required);
  fields("PreviousScore", PreviousScore, FieldRule::Required);
  fields("StarsAchieved", StarsAchieved, FieldRule::Required);
  fields("ScoreRecord", ScoreRecord);
  fields("Story", Story);
  fields("SocialWheel", SocialWheel);
}

void YouWinPopup::OnStart() {
  OnAnswer(NextBtn, [this] { Back(); });
}

void YouWinPopup::Populate(int previousScore, int score, int stars, std::string tutorialIdea) {
  _tutorialIdea = std::move(tutorialIdea);
  const auto selection =
      UniverseAccessor::GetInstance()->GetManager().GetSelector().GetActiveLevelSelection();
  _willPopulate = true;
  _stars = stars;
  _nodeProfile = selection ? selection->Node : nullptr;
  LevelNumberLbl->Text = KQUniverseManager::GetLevelDescriptionForSelection(selection.get());
  // Gates and shops give no stars.
  StarsAchieved->Object().SetActive(!dynamic_cast<LevelGroupNodeProfile*>(_nodeProfile.get()));
  if (Story) Story->SetStateActive(dynamic_cast<GateNodeProfile*>(_nodeProfile.get()) ? "Boss" : "Level");
  if (selection) LoadScores(selection->UniqueIdentifier, previousScore, score);
}

void YouWinPopup::LoadScores(const std::string& levelId, int previousScore, int score) {
  const auto progress =
      ApplicationContext::Instance()->PlayerManager->UniverseProgressModule.GetActiveSagaMapProgressProfile();
  const auto record =
      progress && _nodeProfile ? progress->GetLevelProgress(_nodeProfile.get(), levelId, true) : nullptr;
  if (!record) return;
  _score = score;
  _prevHighScore = previousScore;
  _highScore = record->Score;
  YourScore->Text = "0";
  HighScore->Text = Display(_highScore);
  PreviousScore->Text = Display(_prevHighScore);
  if (SocialWheel) ShowFriends(levelId);
}

void YouWinPopup::ShowFriends(const std::string& levelId) {
  SocialWheel->PopulateLeaderboardWithPlayerScore(LevelLocation(_nodeProfile.get(), levelId),
                                                  static_cast<float>(_highScore),
                                                  FacebookConnectEntryPointOptions::YouWinPopupConnect);
  // The map shall show the way of the player who is there then.
  _connections = SocialWheel->Connected.Listen([node = _nodeProfile] {
    const auto progress = ApplicationContext::Instance()
                              ->PlayerManager->UniverseProgressModule.GetActiveSagaMapProgressProfile();
    ClientSessionData::PrepareAnimationsForLevelCompletionAfterChangingAccounts(progress.get(), node.get());
  });
}

void YouWinPopup::OnEnable() {
  if (!_willPopulate) return;
  const auto delayer = [this](Action action, float seconds) { Delay(std::move(action), seconds); };
  const bool hasStars = dynamic_cast<LevelNodeProfile*>(_nodeProfile.get()) != nullptr;
  const float starsDuration = StarsAchieved->PopulateWithStarsAchieved(hasStars, _stars, delayer);
  if (!std::exchange(_hasPlayedFirstShowingAudio, true)) StartMusic(hasStars ? starsDuration : 0);
  StartRoutine(CountUp());

  const bool isNewBest = _prevHighScore < _highScore;
  HighScoreStamp->SetActive(isNewBest);
  if (ScoreRecord) ScoreRecord->SetActive(isNewBest || _prevHighScore > 0);
  PreviousScore->Object().SetActive(_prevHighScore > 0);
  if (isNewBest) Delay([this] { PreviousScore->Object().SetActive(false); }, HighScoreStampDelay);
}

void YouWinPopup::StartMusic(float starsDuration) {
  // Once the popup has gone, the next scene has music of its own.
  AudioManager::StartYouWinPopupMusic(
      GetWorldThemeName(), KQConstants::MapMusicDelayTime + starsDuration,
      [this](Action action, float seconds) { Delay(std::move(action), seconds); });
}

std::string YouWinPopup::GetWorldThemeName() const {
  const auto universe = UniverseAccessor::GetInstance()->GetManager().GetUniverse();
  const auto world = std::dynamic_pointer_cast<KQWorldProfile>(
      universe && _nodeProfile ? universe->GetWorldByNumber(_nodeProfile->AssociatedWorldId) : nullptr);
  return world ? "mus_saga_loop_" + world->ThemeName : "";
}

Routine YouWinPopup::CountUp() {
  co_await Seconds(ScoreSpinUpDelay);
  const FrameTime& time = GetEngine().Time();
  const double start = time.Now;
  for (int shown = 0; shown < _score;) {
    co_await NextFrame();
    const double share = (time.Now - start) / ScoreSpinUpDuration;
    shown = share < 1 ? static_cast<int>(_score * share) : _score;
    YourScore->Text = Display(shown);
  }
}

void YouWinPopup::Back() {
  Close();
  const auto boxes = ApplicationContext::Instance()->RewardablesManager->GetModule<MysteryBoxModule>();
  const MysteryBoxRewardResultPtr box = boxes ? boxes->GetCompletionReward() : nullptr;
  if (!box) return GoBackToMap();
  boxes->RemoveCompletionReward();
  Popup* popup = KQPopupAccessor::GetMysteryBoxOpenPopup(box, GoBackToMap);
  const bool isExplained = !_tutorialIdea.empty() && TutorialViewManager::AttemptToTriggerTutorial(
                                                         {"exit_level", _tutorialIdea, popup, nullptr});
  if (!isExplained) KQPopupAccessor::Show(popup);
}

void YouWinPopup::Clean() {
  Popup::Clean();
  _stars = _score = _prevHighScore = _highScore = 0;
  _willPopulate = _hasPlayedFirstShowingAudio = false;
  if (SocialWheel) SocialWheel->Clean();
}

Popup* KQPopupAccessor::OpenWonPopup(int previousScore, int score, int stars,
                                     const std::string& tutorialIdea) {
  return Open<YouWinPopup>("YouWinPopup", &YouWinPopup::Populate, previousScore, score, stars, tutorialIdea);
}
