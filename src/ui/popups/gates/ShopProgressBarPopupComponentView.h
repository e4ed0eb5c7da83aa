#pragma once

#include "engine/animation/Animator.h"
#include "engine/widgets/UiImage.h"

class ShopNodeProfile;

/// Progress in a shop: its two levels and the reward.
class ShopProgressBarPopupComponentView : public Component {
 public:
  static constexpr const char* ClassName = "ShopProgressBarPopupComponentView";

  Handle<Animator> Animate;
  Handle<UiImage> DisplayedMysteryBox;
  /// Seconds until the bar reaches the next level or the reward. Only delays the sound.
  float ProgressBarAnimationDuration = 0.7f;
  std::string AnimateUnlockingFirstLevelName = "0_Level1Static", AnimateOneLevelDefeatedName = "1_Level1Win",
              AnimateUnlockingSecondLevelName = "2_Level2Open",
              AnimateSecondLevelDefeatedName = "4_Level2Win",
              AnimateFromOneToNoLevelsDefeatedName = "3A_LoseLevel1",
              AnimateFromTwoToNoLevelsDefeatedName = "3B_LoseLevel2";

  void Describe(Fields& fields) override;
  /// Called before a level and after a win.
  void PlayProgressBarAdvancement(int numberOfDefeatedLevels, bool isEnterShopPopup);
  void PlayProgressBarLosing(bool isFromFirstLevel);
  void SetMysteryBoxImage(const ShopNodeProfile& shop);
  const std::string& GetAdvancementAnimationState(int numberOfDefeatedLevels, bool isEnterShopPopup) const;

 private:
  void PlayNodeAudio(int numberOfDefeatedLevels, bool isEnterShopPopup);
  /// tier: 0 and 1 for the levels, 2 for the reward.
  void PlayNodeOpen(int tier, float delay);
};
