#pragma once

#include "level/view/boss/BossHealthView.h"
#include "level/view/boss/BossWeaknessView.h"

class Boss;

/// The boss's part of the HUD. Also defines the boss's position.
class BossHudStageWindowExtension : public Component {
 public:
  static constexpr const char* ClassName = "BossHudStageWindowExtension";
  void Describe(Fields& fields) override;
  void InitializeWithBoss(const Boss& boss);
  void ReactToBossGettingHit(const CellElement& piece);
  Vec3 GetCustomerPosition() const { return CharacterPlacement->Position(); }

  Handle<Transform> CharacterPlacement;
  /// Area that isn't dimmed when the boss sweeps the board.
  Handle<RectTransform> Spotlight;
  Handle<BossHealthView> HealthView;
  Handle<BossWeaknessView> WeaknessView;
};
