/*
 * Shows the result of a won level and decides where the player goes next. Populate must run first:
 * it reads the active level selection, stores the node, stars and scores, and sets the flag
 * without which OnEnable does nothing. OnEnable then plays the stars, starts the music and counts
 * the score up from the stored values. Back and the share flow both leave through LeaveLevel,
 * which leads to a mystery box or to the map. Clean resets the numbers and flags for the next
 * showing.
 */
#include "ui/popups/road/YouWinPopup.h"

#include "context/DeviceInfo.h"
#include "context/KQAnalyticsOptions.h"
#include "context/KQConstants.h"
#include "engine/core/Engine.h"
#include "engine/core/Scenes.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "framework/values/NormalNumberFormatter.h"
#include "guidance/tutorials/TutorialConceptOptions.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/LevelProgressProfile.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "meta/social/SocialService.h"
#include "presentation/audio/AudioManager.h"
#include "presentation/popups/LevelEndPopups.h"
#include "presentation/popups/PopupOpenings.h"
#include "presentation/popups/ProblemPopups.h"
#include "presentation/popups/RewardPopups.h"
#include "presentation/popups/SocialPopups.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "presentation/views/ThemePicture.h"
#include "ui/popups/road/StarsAchievedPopupComponentView.h"
#include "ui/popups/social/SocialWheelPopupComponentView.h"

namespace {

const Logger logger("YouWinPopup");

std::string Display(int number) {
  return SpaceNumberFormatter::DisplayInt(number, "n0");
}

// Needs nothing from the popup, so it can also be handed to the mystery box popup as a callback.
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
  fields("ShareBtn", ShareBtn, FieldRule::Required);
  fields("LevelNumberLbl", LevelNumberLbl, FieldRule::Required);
  fields("YourScore", YourScore, FieldRule::Required);
  fields("HighScore", HighScore, FieldRule::Required);
  fields("HighScoreStamp", HighScoreStamp, FieldRule::Required);
  fields("PreviousScore", PreviousScore, FieldRule::Required);
  fields("PreviousRecord", PreviousRecord, FieldRule::Required);
  fields("StarsAchieved", StarsAchieved, FieldRule::Required);
  // Story and SocialWheel aren't marked as required, so the code tests them before use.
  fields("Story", Story);
  fields("SocialWheel", SocialWheel);
}

void YouWinPopup::OnStart() {
  OnAnswer(NextBtn, [this] {
    logger.Info("Next Button Selected by User");
    Back();
  });
  OnTap(ShareBtn, [this] { AttemptToShareToFacebook(); });
}

void YouWinPopup::Populate(int previousScore, int score, int stars, std::string tutorialIdea) {
  _tutorialIdea = std::move(tutorialIdea);
  const auto selection =
      Services::Need<UniverseAccessor>().GetManager().GetSelector().GetActiveLevelSelection();
  // Opens the guard in OnEnable. It stays set until Clean, so enabling the popup again replays the
  // stars and the count.
  _willPopulate = true;
  _stars = stars;
  _nodeProfile = selection ? selection->Node : nullptr;
  LevelNumberLbl->Text = KQUniverseManager::GetLevelDescriptionForSelection(selection.get());
  // Stars won in gates and shops don't count, so they aren't shown.
  StarsAchieved->Object().SetActive(!dynamic_cast<LevelGroupNodeProfile*>(_nodeProfile.get()));
  ThemePicture::ShowAll(Object(),
                        Services::Need<UniverseAccessor>().GetManager().GetThemeOf(_nodeProfile.get()));
  // GetLevelMode reads _nodeProfile, which must be set by now. A gate with the basic setup has an
  // empty mode, so it hides the share button but still shows the "Boss" picture.
  _levelMode = selection ? GetLevelMode(selection->UniqueIdentifier) : "";
  const bool hadBoss = _levelMode == "boss" || dynamic_cast<GateNodeProfile*>(_nodeProfile.get());
  if (Story) Story->SetStateActive(hadBoss ? "Boss" : "Level");
  ShareBtn->Object().SetActive(!_levelMode.empty());
  if (selection) _levelDisplayNumber = _nodeProfile->GetDisplayStringForUniqueId(selection->UniqueIdentifier);
  if (selection) LoadScores(selection->UniqueIdentifier, previousScore, score);
}

void YouWinPopup::LoadScores(const std::string& levelId, int previousScore, int score) {
  const auto progress =
      Services::Need<PlayerManager>().UniverseProgressModule.GetActiveSagaMapProgressProfile();
  const auto record =
      progress && _nodeProfile ? progress->GetLevelProgress(_nodeProfile.get(), levelId, true) : nullptr;
  // Without a record the scores keep their earlier values, which are zero after Clean, so CountUp
  // has nothing to count.
  if (!record) return;
  _score = score;
  _prevHighScore = previousScore;
  // Taken from the record rather than from `score`. If the record still says 1200 after a win with
  // 900, the popup shows 1200 as the best and no stamp.
  _highScore = record->Score;
  YourScore->Text = "0";
  HighScore->Text = Display(_highScore);
  PreviousScore->Text = Display(_prevHighScore);
  if (SocialWheel) ShowFriends(levelId);
}

void YouWinPopup::ShowFriends(const std::string& levelId) {
  SocialWheel->PopulateLeaderboardWithPlayerScore(LevelLocation(_nodeProfile.get(), levelId), _highScore,
                                                  FacebookConnectEntryPointOptions::YouWinPopupConnect);
  // Connecting may load another player, whose position the map must show.
  _connections = SocialWheel->ConnectFlowEnded.Listen([node = _nodeProfile] {
    // Looked up when the event arrives, since the active profile may have changed by then. The
    // captured node is shared, so it stays alive without the popup.
    const auto progress =
        Services::Need<PlayerManager>().UniverseProgressModule.GetActiveSagaMapProgressProfile();
    Services::Need<ClientSessionData>().PrepareAnimationsForLevelCompletionAfterChangingAccounts(
        progress.get(), node.get());
  });
}

void YouWinPopup::OnEnable() {
  if (!_willPopulate) return;
  const auto delayer = [this](Action action, float seconds) { Delay(std::move(action), seconds); };
  // Other nodes take the static branch of PopulateWithStarsAchieved, which returns 0, so the music
  // doesn't wait for stars.
  const bool hasStars = dynamic_cast<LevelNodeProfile*>(_nodeProfile.get()) != nullptr;
  const float starsDuration = StarsAchieved->PopulateWithStarsAchieved(hasStars, _stars, delayer);
  // The exchange lets the music start on the first showing and skips it when the popup is enabled
  // again before Clean.
  if (!std::exchange(_hasPlayedFirstShowingAudio, true)) StartMusic(hasStars ? starsDuration : 0);
  StartRoutine(CountUp());

  // Equalling the old best doesn't count as a new one. A previous score of 0 means there is
  // nothing to compare with, so that part is hidden.
  const bool isNewBest = _prevHighScore < _highScore;
  HighScoreStamp->SetActive(isNewBest);
  PreviousRecord->SetActive(_prevHighScore > 0);
  if (isNewBest) Delay([this] { PreviousRecord->SetActive(false); }, HighScoreStampDelay);
}

void YouWinPopup::StartMusic(float starsDuration) {
  BaseAudioManager* audio = BaseAudioManager::Instance();
  if (!audio) return;
  // Uses the audio manager's delay, because the popup may be closed or covered by then. Actions are dropped
  // when the scene ends, since the next one has its own music.
  const auto delayer = [audio, scene = Handle(GetEngine().GetScenes().Active().Roots().front())](
                           Action action, float seconds) {
    // The handle to the scene's first root object tells whether that scene still exists when the
    // delay is over.
    const auto play = [scene, action = std::move(action)] {
      if (scene) action();
    };
    audio->Delay(play, seconds);
  };
  // The stars' duration is added to the map music's delay, so three animated stars with default
  // delays push it back by 3 seconds.
  AudioManager::StartYouWinPopupMusic(GetWorldThemeName(), KQConstants::MapMusicDelayTime + starsDuration,
                                      delayer);
}

std::string YouWinPopup::GetWorldThemeName() const {
  // An empty theme gives an empty name instead of a bare prefix.
  const std::string theme = Services::Need<UniverseAccessor>().GetManager().GetThemeOf(_nodeProfile.get());
  return theme.empty() ? "" : AudioConstants::MUS_MAP_LOOP_PER + theme;
}

// Counts by elapsed time, not by frames, so the duration doesn't depend on the frame rate. A score
// of 5000 with a duration of 1 second shows 1250 after a quarter of a second. A score of 0 skips
// the loop and leaves the "0" that LoadScores wrote.
Routine YouWinPopup::CountUp() {
  co_await Seconds(ScoreSpinUpDelay);
  const FrameTime& time = GetEngine().Time();
  const double start = time.Now;
  for (int shown = 0; shown < _score;) {
    co_await NextFrame();
    const double share = (time.Now - start) / ScoreSpinUpDuration;
    // From a share of 1 the exact score is used, which ends the loop without overshooting or
    // rounding down.
    shown = share < 1 ? static_cast<int>(_score * share) : _score;
    YourScore->Text = Display(shown);
  }
}

std::string YouWinPopup::GetLevelMode(const std::string& levelId) const {
  const auto level = _nodeProfile ? _nodeProfile->GetConnectedLevelByUniqueId(levelId) : nullptr;
  const std::string setup = level && level->Setup ? level->Setup->Id : "";
  if (setup.empty() || setup == "profile_level_basic") return "";
  // Tested before the gate, so a gate whose setup names a boss is shared as "boss".
  if (setup.find("boss") != std::string::npos) return "boss";
  if (dynamic_cast<GateNodeProfile*>(_nodeProfile.get())) return "gate";
  // Takes what follows the last underscore, so "profile_level_timed" would give "timed". Without
  // an underscore, npos + 1 wraps to 0 and the whole id is returned.
  return setup.substr(setup.rfind('_') + 1);
}

void YouWinPopup::AttemptToShareToFacebook() {
  if (!DeviceInfo::HasInternet()) {
    ProblemPopups::ShowNoInternetPopup();
    return;
  }
  if (!Services::Need<ISocialService>().IsLoggedIntoFacebookSdk()) {
    logger.Info("Cant Share, must log in first");
    // Logging in doesn't continue the share. The player comes back to this popup and has to tap
    // the button again.
    return SocialPopups::DoConnectToFacebookPopupFlow(
        FacebookConnectEntryPointOptions::YouWinPopupShare, [self = Handle(this)] {
          logger.Info("Logged in via share button.. back to You Win Popup");
          if (self && self->SocialWheel) {
            // Refreshes the wheel first, then raises the event by hand, which runs the listener
            // from ShowFriends.
            self->SocialWheel->RefreshAfterConnectToFacebook();
            self->SocialWheel->ConnectFlowEnded();
          }
        });
  }
  logger.Info("Do Share");
  // The first callback closes the popup only after a successful share, so a cancelled one leaves
  // it open. The second leaves the level and carries its own copy of the idea, because it may run
  // when the popup is gone.
  SocialPopups::DoFacebookShare(
      _levelDisplayNumber, _levelMode,
      [self = Handle(this)](bool isShared) {
        if (isShared && self) self->Close();
      },
      [idea = _tutorialIdea] { LeaveLevel(idea); });
}

void YouWinPopup::Back() {
  // Copied before Close, after which no member of the popup is used. LeaveLevel is static for the
  // same reason.
  const std::string idea = _tutorialIdea;
  Close();
  LeaveLevel(idea);
}

void YouWinPopup::LeaveLevel(const std::string& tutorialIdea) {
  const auto boxes = Services::Need<KQRewardablesManager>().GetModule<MysteryBoxModule>();
  const MysteryBoxRewardResultPtr box = boxes ? boxes->GetCompletionReward() : nullptr;
  if (!box) return GoBackToMap();
  // Removed before the box is opened, so leaving another level doesn't find the same reward again.
  // The local pointer keeps the box for the popup.
  boxes->RemoveCompletionReward();
  Popup* popup = RewardPopups::GetMysteryBoxOpenPopup(box, GoBackToMap);
  // An empty idea skips the tutorial. If one is triggered, it has received the popup in its
  // options, and showing it here as well would show it twice.
  const bool isExplained =
      !tutorialIdea.empty() &&
      TutorialViewManager::AttemptToTriggerTutorial({TutorialTriggerPoints::ExitLevel, tutorialIdea, popup});
  if (!isExplained) PopupOpenings::Show(popup);
}

void YouWinPopup::Clean() {
  Popup::Clean();
  _stars = _score = _prevHighScore = _highScore = 0;
  _willPopulate = _hasPlayedFirstShowingAudio = false;
  if (SocialWheel) SocialWheel->Clean();
}

// previousScore must be read before the win is recorded. Read afterwards, it would equal the
// record and OnEnable would never see a new best.
Popup* LevelEndPopups::OpenWonPopup(int previousScore, int score, int stars,
                                    const std::string& tutorialIdea) {
  return Open<YouWinPopup>("YouWinPopup", &YouWinPopup::Populate, previousScore, score, stars, tutorialIdea);
}
