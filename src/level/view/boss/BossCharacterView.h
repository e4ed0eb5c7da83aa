#pragma once

#include "level/view/stage/KQCustomerView.h"

class SkeletonParts;

/// The boss on the stage. Its parts are on several layers, because some of them reach over the board. Its
/// arms are hidden unless its attack uses them.
class BossCharacterView : public KQCustomerView {
 public:
  static constexpr const char* ClassName = "BossCharacterView";

  void Describe(Fields& fields) override;
  void RefreshPlacementIdle() override;
  void LoadSkeleton(const CustomerPresetsProfile& presets, const std::string& name) override;
  bool BlocksInterrupts(Animation animation) const override;

  void BeginEntranceAnimations(bool usesArms);
  void SetActiveBossArmsView(bool isActive);
  void ChangeSpineLayers();
  Vec3 GetPositionEndOfBossGun() const;
  Vec3 GetPositionFaceHitBoss() const;

  /// Follows the muzzle of the gun.
  Handle<BoneFollower> GunExitBoneFollower;

 private:
  Handle<SkeletonParts> _separator;
};
