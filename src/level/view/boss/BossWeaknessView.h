#pragma once

#include "engine/animation/Animator.h"
#include "engine/widgets/UiImage.h"
#include "level/engine/profiles/ElementSet.h"

class ElementPresetIconContent;

/// One kind of piece that hurts the boss.
class BossWeaknessItem : public Component {
 public:
  static constexpr const char* ClassName = "BossWeaknessItem";
  void Describe(Fields& fields) override;
  void PlayEnterAnimation() { Animate->Play(EnterAnimationName); }
  /// When it is such a piece.
  void PlayHitAnimation(const ElementOption& piece);

  Handle<UiImage> ItemImage;
  Handle<Animator> Animate;
  std::string EnterAnimationName = "ANIM_BossGoal_0_Enter";
  std::string HitAnimationName = "ANIM_BossGoal_2_Hit";
  ElementSet WeaknessElementSet;
};

/// The places for a number of them.
class BossWeaknessItemLayoutView : public Component {
 public:
  static constexpr const char* ClassName = "BossWeaknessItemLayoutView";
  void Describe(Fields& fields) override { fields("ExistingContent", ExistingContent); }
  /// Answers those that got a picture.
  std::vector<Handle<BossWeaknessItem>> Populate(ElementPresetIconContent& icons,
                                                 const std::vector<ElementSet>& sets);

  std::vector<Handle<BossWeaknessItem>> ExistingContent;
};

/// Shows which pieces hurt the boss.
class BossWeaknessView : public Component {
 public:
  static constexpr const char* ClassName = "BossWeaknessView";
  void Describe(Fields& fields) override;
  void InitializeWithItems(ElementPresetIconContent* icons, const std::vector<ElementSet>& sets);
  void PlayWeaknessEnterAnimation();
  void PlayWeaknessHitAnimation(const CellElement& piece);

  float DelayBeforeEntryAnimations = 1.75f;
  /// For one weakness, for two and so on.
  std::vector<Handle<BossWeaknessItemLayoutView>> Layouts;
  std::vector<Handle<BossWeaknessItem>> ActiveWeaknessItems;
};
