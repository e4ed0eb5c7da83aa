/*
 * Draws the level and gate nodes of the truck's road and opens their entry popups. Loading takes
 * the look from NodeSettings by the subclass's key, and the state pass picks an animator state
 * from the player's progress and lets the subclass draw its stars or locks. Results that are still
 * to be animated are drawn as not yet reached, and AnimateAchievedStars reveals them afterwards.
 * The pending animations come from ClientSessionData, which has to keep them until the nodes are
 * drawn.
 */
#include "ui/map/MainPathNodeButton.h"

#include "context/DeviceInfo.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "guidance/tutorials/TutorialConceptOptions.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "level/engine/profiles/SessionSetup.h"
#include "level/rules/modes/BossModeSessionProfile.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/catalogue/WorldProfile.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/GateProgressProfile.h"
#include "meta/progress/LevelProgressProfile.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "presentation/audio/AudioConstants.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/MapPopups.h"
#include "presentation/scenes/BaseSceneTransitionController.h"

namespace {

void ShowImage(const Handle<UiImage>& image, const std::shared_ptr<Sprite>& sprite) {
  if (image && sprite) image->Sprite = sprite;
}

/// Shows the popup, or leaves it to a tutorial. Does nothing while a popup is active, or the UI is blocked.
void OpenEntryPopup(const std::string& tutorial, const std::function<Popup*()>& make) {
  PopupController* layer = KQPopupAccessor::Instance();
  // Prevents a second tap during the opening from entering the level twice.
  if (!layer || layer->IsActive() || BaseSceneTransitionController::IsUiBlocked() ||
      BaseSceneTransitionController::IsTransitioning()) {
    return;
  }
  Popup* popup = make();
  if (!popup) return;
  // The tutorial receives the popup as well; if it starts, showing the popup is its task and the
  // call below is skipped.
  if (!TutorialViewManager::AttemptToTriggerTutorial({TutorialTriggerPoints::TapNode, tutorial, popup})) {
    layer->ShowPopup(popup, false);
  }
}

}  // namespace

void LevelNodeSettings::Describe(Fields& fields) {
  fields("UnlockedImage", UnlockedImage);
  fields("LockedImage", LockedImage);
  fields("Overlay", Overlay);
  fields("Glow", Glow);
}

void MainPathNodeButton::Describe(Fields& fields) {
  BaseNodeButton::Describe(fields);
  fields("DelayBetweenStarsActivate", DelayBetweenStarsActivate);
  fields("DelayAfterStarsBeforeTruckMove", DelayAfterStarsBeforeTruckMove);
  fields("Stars", Stars);
  fields("UnlockedState", UnlockedState);
  fields("LockedState", LockedState);
  fields("Overlay", Overlay);
  fields("Glow", Glow);
  fields("FriendsContainer", FriendsContainer);
  fields("FrontFriendImage", FrontFriendImage);
  fields("SecondFriendFrame", SecondFriendFrame);
  fields("ThirdFriendFrame", ThirdFriendFrame);
  fields("NodeSettings", NodeSettings);
}

void MainPathNodeButton::LoadWithProfiles(std::shared_ptr<::MiniLevelProfile> level,
                                          std::shared_ptr<KQWorldProfile> world,
                                          std::shared_ptr<::NodeProfile> node,
                                          UniverseProgressModule& progress) {
  // The base class has to take the profiles first: LevelNodeButton::GetSettingsKey reads them from
  // the members, and the parameters are empty after the moves.
  BaseNodeButton::LoadWithProfiles(std::move(level), std::move(world), std::move(node), progress);
  if (FriendsContainer) FriendsContainer->SetActive(false);
  const auto found = NodeSettings.Get(GetSettingsKey());
  // A key without an entry gives the default look: both tints become fully transparent, and the
  // two images keep the sprites they have.
  const LevelNodeSettings look = found ? *found : LevelNodeSettings();
  if (Glow) Glow->Color = look.Glow;
  if (Overlay) Overlay->Color = look.Overlay;
  ShowImage(LockedState, look.LockedImage);
  ShowImage(UnlockedState, look.UnlockedImage);
}

// Missing progress counts as locked, which also keeps NodeIsInteractable false.
bool MainPathNodeButton::NodeIsLocked() {
  const auto progress = Progress();
  return !progress || !progress->IsLinearNodeUnlocked(Index);
}

bool MainPathNodeButton::LevelIsCurrent() const {
  const auto progress = Progress();
  return progress && progress->HighestNodeUnlocked == Index;
}

bool MainPathNodeButton::LevelIsHighestCompleted() const {
  const auto progress = Progress();
  return progress && progress->IsNodeLastBeforeHighestUnlocked(*NodeProfile);
}

// Compares with the furthest node alone, so a locked node would also count as done. If nodes up to
// 12 are unlocked, 11 and 13 both return true, and 12 does so only after everything available was
// played.
bool MainPathNodeButton::IsDone() const {
  return !LevelIsCurrent() || Progress()->HasPlayedAllAvailableNodes();
}

void MainPathNodeButton::PrepareAndSetStateAlterations() {
  // The nodes where the truck departs and arrives are animated later.
  const bool isAnimatedLater =
      Services::Need<ClientSessionData>().MapAnimationData.ShouldAnimateTruckMoving &&
      (LevelIsCurrent() || LevelIsHighestCompleted());
  // "_Locked" is also the start for a node the truck has yet to reach. After a win on node 11 that
  // unlocks node 12, node 11 is done and plays "_Complete", while node 12 is unlocked but keeps
  // "_Locked" until the arrival is animated. With no ride pending it would play "_Current".
  const char* state = "_Locked";
  if (!NodeIsLocked()) {
    if (IsDone()) {
      state = "_Complete";
    } else if (!isAnimatedLater) {
      state = "_Current";
    }
  }
  Animate->Play(State(state));
  DisplayStars(isAnimatedLater);
}

// Accepts an empty slot, which the AnimateAchievedStars methods rely on, since they index Stars
// without a test.
void MainPathNodeButton::PlayStar(const Handle<Animator>& star, const std::string& state) {
  if (star) star->Play(state);
}

void MainPathNodeButton::Debug_TurnOnAllFriends() {
  if (!DeviceInfo::ShowDebug()) return;
  for (const auto& object : {FriendsContainer, SecondFriendFrame, ThirdFriendFrame}) {
    if (object) object->SetActive(true);
  }
}

void LevelNodeButton::Describe(Fields& fields) {
  MainPathNodeButton::Describe(fields);
  fields("HardModeSwitcher", HardModeSwitcher);
  fields("LockedStars", LockedStars);
  fields("LevelNumber", LevelNumber);
}

void LevelNodeButton::LoadSettings() {
  if (LevelNumber) LevelNumber->Text = std::to_string(NodeProfile->DisplayNumber);
}

std::string LevelNodeButton::GetSettingsKey() const {
  return MiniLevelProfile && MiniLevelProfile->Setup ? MiniLevelProfile->Setup->Id : "";
}

int LevelNodeButton::StarsEarned() {
  const auto progress = Progress();
  const auto level = progress ? progress->GetLevelProgress(NodeProfile.get(), "", false) : nullptr;
  return level ? level->NumberOfStars : 0;
}

void LevelNodeButton::PrepareAndSetStateAlterations() {
  MainPathNodeButton::PrepareAndSetStateAlterations();
  const auto* level = dynamic_cast<const KQMiniLevelProfile*>(MiniLevelProfile.get());
  if (HardModeSwitcher && Services::Need<UniverseAccessor>().ShouldShowHardLevelIndicator(level, false)) {
    HardModeSwitcher->SetStateActive("Hard");
  }
}

void LevelNodeButton::DisplayStars(bool willAnimateCompletionLater) {
  const auto& replayed =
      Services::Need<ClientSessionData>().MapAnimationData.ReplayedMainPathNodeWithNewAchievedStars;
  // A replay that earned more stars is held back in the same way as a ride of the truck, but for
  // the replayed node alone.
  const bool isAnimatedLater = willAnimateCompletionLater || (replayed && *replayed == Index);
  const int earned = StarsEarned();
  const bool isShown = ShowStars();
  // With three slots and two stars earned, slots 0 and 1 are on, and slot 2 is off with its
  // placeholder visible. If an animation is pending, all three are off and no placeholder is
  // shown, because AnimateAchievedStars brings in both kinds.
  for (int i = 0; i < std::ssize(Stars); ++i) {
    if (!Stars[i]) continue;
    Stars[i]->Object().SetActive(isShown);
    PlayStar(Stars[i], i < earned && !isAnimatedLater ? "ANIM_NodeStar_On" : "ANIM_NodeStar_Off");
  }
  for (int i = 0; i < std::ssize(LockedStars); ++i) {
    if (LockedStars[i]) LockedStars[i]->Object().SetActive(isShown && !isAnimatedLater && i >= earned);
  }
}

void LevelNodeButton::AnimateAchievedStars(Action onCompletion) {
  // The count is captured once, so the whole sequence uses the result from the moment of the call.
  // LockedStars may be shorter than Stars, hence its own range test.
  const auto show = [this, earned = StarsEarned()](int i) {
    if (i < earned) {
      BaseAudioManager::PlayAudio(AudioConstants::SFX_MAP_NODE_STARS, "", i);
      PlayStar(Stars[i], "ANIM_NodeStar_Activate");
    } else if (i < std::ssize(LockedStars) && LockedStars[i]) {
      LockedStars[i]->Object().SetActive(true);
    }
  };
  StartRoutine(DoInTurn(static_cast<int>(Stars.size()), DelayBetweenStarsActivate, show,
                        DelayAfterStarsBeforeTruckMove, std::move(onCompletion)));
}

void LevelNodeButton::HaveEnoughtLivesAction() {
  const auto level = std::dynamic_pointer_cast<KQMiniLevelProfile>(MiniLevelProfile);
  if (!level) return;
  // The lambda may capture by reference because OpenEntryPopup calls it before returning.
  OpenEntryPopup(level->PreLevelTutorialID,
                 [&]() -> Popup* { return MapPopups::GetLevelEnterPopup(level, NodeProfile, WorldProfile); });
}

void LevelNodeButton::Debug_ForceHardMode() {
  if (DeviceInfo::ShowDebug() && HardModeSwitcher) HardModeSwitcher->SetStateActive("Hard");
}

void GateNodeButton::Describe(Fields& fields) {
  MainPathNodeButton::Describe(fields);
  fields("GateCompletedMedallionImage", GateCompletedMedallionImage);
  fields("GateCompletedImages", GateCompletedImages);
}

// One key for all gates, so they share a single look.
std::string GateNodeButton::GetSettingsKey() const {
  return BossModeSessionProfile::SessionId;
}

// Needs active progress, unlike LevelNodeButton::StarsEarned, which tests for it.
// NodeIsInteractable asks NodeIsLocked first and so stops before DidComplete when there is none.
GateProgressProfile& GateNodeButton::GateProgress() {
  return *Progress()->GetGateProgress(dynamic_cast<GateNodeProfile*>(NodeProfile.get()), true);
}

int GateNodeButton::ProgressDone() {
  return GateProgress().NumberOfDefeatedLevels;
}

bool GateNodeButton::DidComplete() {
  return GateProgress().DidComplete();
}

int GateNodeButton::StarsEarned() {
  return GateProgress().NumberOfWonLevels();
}

void GateNodeButton::DisplayStars(bool willAnimateCompletionLater) {
  if (DidComplete()) {
    // std::clamp needs an upper bound that isn't below the lower one, so an empty list is left
    // out. With three images, 0 or 1 wins give image 0, 2 wins image 1, and 3 or more image 2.
    const int last = static_cast<int>(GateCompletedImages.size()) - 1;
    if (last >= 0)
      ShowImage(GateCompletedMedallionImage, GateCompletedImages[std::clamp(StarsEarned() - 1, 0, last)]);
    return;
  }
  const int done = ProgressDone();
  for (int i = 0; i < std::ssize(Stars); ++i) {
    if (!Stars[i]) continue;
    Stars[i]->Object().SetActive(true);
    PlayStar(Stars[i], i < done && !willAnimateCompletionLater ? "ANIM_NodeLock_On" : "ANIM_NodeLock_Off");
  }
}

void GateNodeButton::AnimateAchievedStars(Action onCompletion) {
  const auto show = [this, done = ProgressDone()](int i) {
    if (i >= done) return;
    BaseAudioManager::PlayAudio(AudioConstants::SFX_MAP_NODE_STARS, "", i);
    PlayStar(Stars[i], "ANIM_NodeLock_Activate");
  };
  // A completed gate has no locks left to open, but the routine is started all the same, because
  // the caller waits for onCompletion.
  const int count = DidComplete() ? 0 : static_cast<int>(Stars.size());
  StartRoutine(DoInTurn(count, DelayBetweenStarsActivate, show, DelayAfterStarsBeforeTruckMove,
                        std::move(onCompletion)));
}

void GateNodeButton::HaveEnoughtLivesAction() {
  const auto gate = std::dynamic_pointer_cast<GateNodeProfile>(NodeProfile);
  if (!gate) return;
  OpenEntryPopup(gate->TutorialID,
                 [&]() -> Popup* { return MapPopups::GetGateEnterPopup(gate, WorldProfile, this); });
}
