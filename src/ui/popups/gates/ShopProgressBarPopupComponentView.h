#pragma once

#include "engine/animation/Animator.h"
#include "engine/widgets/UiImage.h"

class ShopNodeProfile;

/// How far the player is in a shop: its two levels, and the box behind them.
class ShopProgressBarPopupComponentView : public Component {
 public:
  static constexpr const char* ClassName = "ShopProgressBarPopupComponentView";

  Handle<Animator> Animate;
  Handle<UiImage> DisplayedMysteryBox;
  /// Seconds from one place of the bar to the next.
  float ProgressBarAnimationDuration = 0.7f;
  std::string AnimateUnlockingFirstLevelName = "0_Level1Static", AnimateOneLevelDefeatedName = "1_Level1Win",
              AnimateUnlockingSecondLevelName = "2_Level2Open",
              AnimateSecondLevelDefeatedName = "4_Level2Win",
              AnimateFromOneToNoLevelsDefeatedName = "3A_LoseLevel1",
              AnimateFromTwoToNoLevelsDefeatedName = "3B_LoseLevel2";

  void Describe(Fields& fields) override;
  /// Before a level, or after it was won.
  void PlayProgressBarAdvancement(int numberOfDefeatedLevels, bool isEnterShopPopup);
  void PlayProgressBarLosing(bool isFromFirstLevel);
  void SetMysteryBoxImage(const ShopNodeProfile& shop);
  const std::string& GetAdvancementAnimationState(int numberOfDefeatedLevels, bool isEnterShopPopup) const;

 private:
  void PlayNodeAudio(int numberOfDefeatedLevels, bool isEnterShopPopup);
  /// The higher, the later in the shop.
  void PlayNodeOpen(int tier, float delay);
};
