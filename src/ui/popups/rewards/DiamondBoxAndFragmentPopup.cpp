/*
 * Shows the newest fragment going into the diamond and, once the diamond is complete, lets the
 * player open the box it gives. ShowGainDiamondFragmentPopup calls Populate before Show, because
 * OnEnable plays the states that Populate has chosen. Populate already exchanges the fragments for
 * the contents of the box, while the view reveals them and claims them on closing. The completion
 * callback waits until WillDestroy, where a tutorial may come first.
 */
#include "ui/popups/rewards/DiamondBoxAndFragmentPopup.h"

#include "context/ApplicationContext.h"
#include "context/KQAnalyticsOptions.h"
#include "engine/core/Engine.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "guidance/tutorials/TutorialConceptOptions.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "meta/player/DiamondFragmentInventoryModule.h"
#include "meta/player/PlayerManager.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/popups/RewardPopups.h"
#include "ui/drawer/DrawerView.h"

void DiamondBoxAndFragmentPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("DelayBeforePuzzleAnimation", DelayBeforePuzzleAnimation);
  fields("PuzzlePiecesAnimator", PuzzlePiecesAnimator, FieldRule::Required);
  fields("Box", Box, FieldRule::Required);
  fields("NextButtonText", NextButtonText, FieldRule::Required);
  fields("Description", Description, FieldRule::Required);
}

std::string DiamondBoxAndFragmentPopup::GetAnimationForFragmentNumber(int fragmentNumber, bool isTutorial,
                                                                      bool isStatic) {
  using Module = DiamondFragmentInventoryModule;
  const int pieces =
      isTutorial ? Module::Tutorial_DiamondBoxRequiredAmount : Module::Normal_DiamondBoxRequiredAmount;
  // OnEnable takes an empty name to mean that there is nothing to play.
  if (fragmentNumber < 0 || fragmentNumber > pieces) return "";
  if (fragmentNumber == 0) return isTutorial ? "Empty2" : "Empty6";
  // The complete diamond has no static state, because the box follows.
  const bool rests = isStatic && fragmentNumber < pieces;
  const std::string number = std::to_string(fragmentNumber);
  // With two fragments only the first can rest, so there is a single static name. Fragment 1 gives
  // ANIM_Puzzle_Tutorial_1-2static at rest and ANIM_Puzzle_Tutorial_1of2 in motion.
  if (isTutorial) return "ANIM_Puzzle_Tutorial_" + (rests ? "1-2static" : number + "of2");
  // While more than 3 fragments are required, fragment 3 gives ANIM_Puzzle_3static at rest and
  // ANIM_Puzzle_3-6 in motion.
  return "ANIM_Puzzle_" + number + (rests ? "static" : "-6");
}

void DiamondBoxAndFragmentPopup::Populate(bool isWorkingTowardsFirstDiamondBox, Action onCompletion) {
  const auto& fragments = Services::Need<PlayerManager>().DiamondFragmentsModule;
  const int required = fragments.DiamondBoxRequiredFragments();
  // Fragments beyond one diamond aren't shown. With 7 fragments and 6 required, held is 6: the
  // popup starts with 5 in place and adds the sixth.
  const int held = std::min(fragments.GetFragments(), required);
  // Starts one fragment back, so that the animation can add the newest one. Without max, a count
  // of 0 would ask for fragment -1 and get an empty name instead of the empty diamond.
  _startingState =
      GetAnimationForFragmentNumber(std::max(0, held - 1), isWorkingTowardsFirstDiamondBox, true);
  _puzzleAnimationToPlay = GetAnimationForFragmentNumber(held, isWorkingTowardsFirstDiamondBox, false);
  // Has to follow the reading of held, because it deducts the fragments of a complete diamond.
  const MysteryBoxView::Box box = TakeDiamondBox();
  _willShowDiamondBox = box != nullptr;
  // Kept apart from _willShowDiamondBox, because a diamond can be complete without giving a box,
  // namely when the box turns out to be empty.
  _isPuzzleComplete = held == required;
  Box->Populate(box);
  // Box->Populate returns early if there is no box and leaves this button as it was, so it is
  // hidden here for both cases. The back key is blocked along with it, since AllowsBackKey checks
  // whether the button is active.
  Box->CloseBtn->Object().SetActive(false);
  _onCompletion = std::move(onCompletion);

  LocalizationManager& texts = *LocalizationManager::Instance;
  NextButtonText->Text = texts.Localize(box ? "MISSIONS_REWARD_CLAIM" : "OKAY_BUTTON");
  Description->Text = box ? texts.Localize("DIAMOND_COMPLETE_MESSAGE")
                          : texts.Localize("DIAMOND_SHARD_MESSAGE", {required - held});
}

// Returns null if there are too few fragments or the box holds nothing. The fragments are deducted
// last, when it is certain that the player gets something for them.
MysteryBoxView::Box DiamondBoxAndFragmentPopup::TakeDiamondBox() {
  auto& fragments = Services::Need<PlayerManager>().DiamondFragmentsModule;
  if (fragments.GetFragments() < fragments.DiamondBoxRequiredFragments()) return nullptr;
  const auto boxes = Services::Need<KQRewardablesManager>().GetModule<MysteryBoxModule>();
  const MysteryBoxView::Box box = boxes->Open(boxes->GetDiamondMysteryBox(fragments.HasOpenedADiamondBox()),
                                              CollectionSourceOptions::DiamondFragments);
  // An empty box gives nothing, so the fragments are kept.
  if (!box || box->Rewards.empty()) return nullptr;
  fragments.DeductDiamondBoxAmount();
  return box;
}

void DiamondBoxAndFragmentPopup::OnStart() {
  OnTap(Box->TouchMysteryBoxBtn, [this] { OpenDiamondBox(); });
  OnAnswer(Box->CloseBtn, [this] { Close(); });
}

void DiamondBoxAndFragmentPopup::OnEnable() {
  if (_puzzleAnimationToPlay.empty()) return;
  const int whole = Animator::Hash(_puzzleAnimationToPlay);
  // The fragment went in before the popup was covered or hidden, so this jumps to the end of the
  // state instead of repeating the animation and its sounds.
  if (_isShardIn) return PuzzlePiecesAnimator->Play(whole, 0, 1);
  PuzzlePiecesAnimator->Play(_startingState);
  const auto putIn = [this, whole] {
    // Set after the delay and not before it. If the popup is covered while it waits, the delay is
    // cancelled, and the next OnEnable has to start over from _startingState.
    _isShardIn = true;
    PuzzlePiecesAnimator->Play(whole);
    BaseAudioManager::PlayAudio("sfx_diamondbox_puzzlepiece-snap");
    if (_isPuzzleComplete) BaseAudioManager::PlayAudio("sfx_diamondbox_key-burst");
    // Without a box there is nothing to tap, so the popup can be closed now. With a box, the view
    // shows the button some time after the box is opened.
    if (!_willShowDiamondBox) Box->CloseBtn->Object().SetActive(true);
  };
  Delay(putIn, DelayBeforePuzzleAnimation);
}

void DiamondBoxAndFragmentPopup::OpenDiamondBox() {
  Description->Object().SetActive(false);
  // A second tap gets false here, so the tutorial isn't scheduled twice.
  if (!Box->Open()) return;
  const auto explain = [this] {
    TutorialViewManager::AttemptToTriggerTutorial(
        {TutorialTriggerPoints::OpenPopup, TutorialConceptOptions::UnlimitedBoosterTutorial, nullptr, this});
  };
  // Waits as long as the view does with its close button, which GetButtonForTutorial hands to
  // tutorials.
  Delay(explain, Box->TimeUntilCloseButtonAppears);
}

void DiamondBoxAndFragmentPopup::Close() {
  Popup::Close();
  Box->Claim();
}

// Runs after closing, because the tap that closed the popup may belong to a running tutorial.
void DiamondBoxAndFragmentPopup::WillDestroy() {
  Popup::WillDestroy();
  // Taken out of the member, and captured by value below, because a tutorial can call goOn after
  // this popup is gone.
  const Action next = std::exchange(_onCompletion, nullptr);
  const Handle drawer = GetEngine().FindComponent<DrawerView>();
  const Action goOn = [drawer, next] {
    if (drawer) drawer->Close();
    SafeInvoke(next);
  };
  const bool isExplained =
      drawer && TutorialViewManager::AttemptToTriggerTutorial({TutorialTriggerPoints::OpenPopup,
                                                               TutorialConceptOptions::InventoryTutorial,
                                                               nullptr, drawer.Get(), goOn});
  // If the tutorial starts, it has received goOn and continues from there. Otherwise next runs
  // here, so the caller isn't left waiting.
  if (!isExplained) SafeInvoke(next);
}

Popup* RewardPopups::ShowGainDiamondFragmentPopup(bool isWorkingTowardsFirstDiamondBox, Action onCompletion) {
  auto* popup = Make<DiamondBoxAndFragmentPopup>("Meta2_Puzzle_Popup");
  if (!popup) {
    // The caller can go on without the popup. No fragments are deducted in this case, since that
    // happens in Populate.
    SafeInvoke(onCompletion);
    return nullptr;
  }
  popup->Populate(isWorkingTowardsFirstDiamondBox, std::move(onCompletion));
  return Show(popup);
}
