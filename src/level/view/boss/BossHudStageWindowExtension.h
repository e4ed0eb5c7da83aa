#pragma once

#include "level/view/boss/BossHealthView.h"
#include "level/view/boss/BossWeaknessView.h"

class Boss;

/// The boss's part of the HUD, which also knows where the boss stands.
class BossHudStageWindowExtension : public Component {
 public:
  static constexpr const char* ClassName = "BossHudStageWindowExtension";
  void Describe(Fields& fields) override;
  void InitializeWithBoss(const Boss& boss);
  void ReactToBossGettingHit(const CellElement& piece);
  Vec3 GetCustomerPosition() const { return CharacterPlacement->Position(); }

  Handle<Transform> CharacterPlacement;
  /// What stays bright when the boss sweeps the board.
  Handle<RectTransform> Spotlight;
  Handle<BossHealthView> HealthView;
  Handle<BossWeaknessView> WeaknessView;
};
