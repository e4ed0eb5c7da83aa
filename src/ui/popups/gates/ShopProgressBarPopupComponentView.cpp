/*
 * Chooses the animation and sounds of a shop's progress bar from the number of defeated levels and
 * the occasion, before a level or after a win. The sounds are timed by delays and not by the
 * animator, so ProgressBarAnimationDuration has to match the animations.
 */
#include "ui/popups/gates/ShopProgressBarPopupComponentView.h"

#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "level/view/content/ContentAccessor.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/views/RewardablesContent.h"

void ShopProgressBarPopupComponentView::Describe(Fields& fields) {
  fields("Animate", Animate, FieldRule::Required);
  fields("DisplayedMysteryBox", DisplayedMysteryBox, FieldRule::Required);
  // From here on the fields are not required; the header gives their defaults.
  fields("ProgressBarAnimationDuration", ProgressBarAnimationDuration);
  fields("AnimateUnlockingFirstLevelName", AnimateUnlockingFirstLevelName);
  fields("AnimateOneLevelDefeatedName", AnimateOneLevelDefeatedName);
  fields("AnimateUnlockingSecondLevelName", AnimateUnlockingSecondLevelName);
  fields("AnimateSecondLevelDefeatedName", AnimateSecondLevelDefeatedName);
  fields("AnimateFromOneToNoLevelsDefeatedName", AnimateFromOneToNoLevelsDefeatedName);
  fields("AnimateFromTwoToNoLevelsDefeatedName", AnimateFromTwoToNoLevelsDefeatedName);
}

const std::string& ShopProgressBarPopupComponentView::GetAdvancementAnimationState(
    int numberOfDefeatedLevels, bool isEnterShopPopup) const {
  // Before a level, 0 defeated shows the first level unlocking and 1 the second. After a win the
  // count includes the level just won, so 1 shows the first level's win and 2 the second's.
  if (isEnterShopPopup) {
    return numberOfDefeatedLevels < 1 ? AnimateUnlockingFirstLevelName : AnimateUnlockingSecondLevelName;
  }
  return numberOfDefeatedLevels < 2 ? AnimateOneLevelDefeatedName : AnimateSecondLevelDefeatedName;
}

void ShopProgressBarPopupComponentView::PlayProgressBarAdvancement(int numberOfDefeatedLevels,
                                                                   bool isEnterShopPopup) {
  Animate->Play(GetAdvancementAnimationState(numberOfDefeatedLevels, isEnterShopPopup));
  PlayNodeAudio(numberOfDefeatedLevels, isEnterShopPopup);
}

void ShopProgressBarPopupComponentView::PlayProgressBarLosing(bool isFromFirstLevel) {
  Animate->Play(isFromFirstLevel ? AnimateFromOneToNoLevelsDefeatedName
                                 : AnimateFromTwoToNoLevelsDefeatedName);
  BaseAudioManager::PlayAudio("sfx_progressbar_down");
}

void ShopProgressBarPopupComponentView::SetMysteryBoxImage(const ShopNodeProfile& shop) {
  const auto boxes = Services::Need<KQRewardablesManager>().GetModule<MysteryBoxModule>();
  const ContentAccessor* accessor = ContentAccessor::Instance();
  // Without loaded content the image stays as it is.
  if (const auto* content = accessor ? accessor->GetContent<RewardablesContent>() : nullptr) {
    DisplayedMysteryBox->Sprite = content->GetIconForRewardable(boxes->GetMysteryBoxTypeForShop(shop));
  }
}

void ShopProgressBarPopupComponentView::PlayNodeAudio(int numberOfDefeatedLevels, bool isEnterShopPopup) {
  // With nothing defeated the bar has not advanced, so there is no sound.
  if (numberOfDefeatedLevels < 1) return;
  if (isEnterShopPopup) {
    BaseAudioManager::PlayAudio("sfx_progressbar_up", "", numberOfDefeatedLevels);
    // Before the second level, the count is 1: the bar's sound starts at once, and node 1 opens
    // after the duration, 0.7 seconds by default.
    return PlayNodeOpen(numberOfDefeatedLevels == 1 ? 1 : 0, ProgressBarAnimationDuration);
  }
  // After the first win node 0 opens at once. After the second, node 1 opens at once and the
  // reward, tier 2, follows when the bar arrives.
  PlayNodeOpen(numberOfDefeatedLevels == 2 ? 1 : 0, 0);
  if (numberOfDefeatedLevels == 2) PlayNodeOpen(2, ProgressBarAnimationDuration);
}

void ShopProgressBarPopupComponentView::PlayNodeOpen(int tier, float delay) {
  Delay([tier] { BaseAudioManager::PlayAudio("sfx_icecreamshop_node_open", "", tier); }, delay);
}
