#pragma once

#include "engine/animation/Animator.h"
#include "engine/widgets/UiImage.h"
#include "level/engine/profiles/ElementSet.h"

class ElementPresetIconContent;

/// A kind of piece that damages the boss.
class BossWeaknessItem : public Component {
 public:
  static constexpr const char* ClassName = "BossWeaknessItem";
  void Describe(Fields& fields) override;
  void PlayEnterAnimation() { Animate->Play(EnterAnimationName); }
  /// Plays only if the piece is of this kind.
  void PlayHitAnimation(const ElementOption& piece);

  Handle<UiImage> ItemImage;
  Handle<Animator> Animate;
  std::string EnterAnimationName = "ANIM_BossGoal_0_Enter";
  std::string HitAnimationName = "ANIM_BossGoal_2_Hit";
  ElementSet WeaknessElementSet;
};

/// Layout for a certain number of weaknesses.
class BossWeaknessItemLayoutView : public Component {
 public:
  static constexpr const char* ClassName = "BossWeaknessItemLayoutView";
  void Describe(Fields& fields) override { fields("ExistingContent", ExistingContent); }
  /// Returns the items that have a picture.
  std::vector<Handle<BossWeaknessItem>> Populate(ElementPresetIconContent& icons,
                                                 const std::vector<ElementSet>& sets);

  std::vector<Handle<BossWeaknessItem>> ExistingContent;
};

/// Shows the kinds of pieces that damage the boss.
class BossWeaknessView : public Component {
 public:
  static constexpr const char* ClassName = "BossWeaknessView";
  void Describe(Fields& fields) override;
  void InitializeWithItems(ElementPresetIconContent* icons, const std::vector<ElementSet>& sets);
  void PlayWeaknessEnterAnimation();
  void PlayWeaknessHitAnimation(const CellElement& piece);

  float DelayBeforeEntryAnimations = 1.75f;
  /// Layouts for one weakness, two weaknesses and so on.
  std::vector<Handle<BossWeaknessItemLayoutView>> Layouts;
  std::vector<Handle<BossWeaknessItem>> ActiveWeaknessItems;
};
