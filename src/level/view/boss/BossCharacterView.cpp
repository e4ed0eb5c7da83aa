/*
 * Adapts the stage character to a boss whose skeleton is split into separately rendered parts.
 * Loading the skeleton finds these parts and binds the gun's bone follower; the entrance then
 * moves the parts to their layers and shows the arms if the attack uses them. Attack effects ask
 * this view for the muzzle position while they run. A rig without separate parts still works, but
 * its layers and arms are left alone.
 */
#include "level/view/boss/BossCharacterView.h"

#include "engine/resources/ObjectLink.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "framework/core/Log.h"

namespace {

const Logger logger("BossCharacterView");

struct PartLayer {
  const char* Layer;
  int Order;
};
/// Layers of the boss's parts, from back to front. The last two parts are in front of the board.
constexpr PartLayer PartLayers[] = {{"Level_Stage_Characters", 2},
                                    {"Level_Stage_Characters", 3},
                                    {"Level_Stage_Overlay", 1},
                                    {"Level_HUD", 1},
                                    {"Level_HUD", 1}};
// Indexes into PartLayers and the renderers of the separator, so they depend on the order of the
// rig's parts.
constexpr size_t ArmParts[] = {0, 2, 4};

// Falls back to the component's own position if the follower is missing.
Vec3 PositionOf(const Handle<BoneFollower>& follower, const Component& otherwise) {
  return (follower ? follower->GetTransform() : otherwise.GetTransform()).Position();
}

}  // namespace

void BossCharacterView::Describe(Fields& fields) {
  KQCustomerView::Describe(fields);
  fields("GunExitBoneFollower", GunExitBoneFollower);
}

void BossCharacterView::RefreshPlacementIdle() {
  if (SpineAdapter->IsInitialized) AddPersistantAnimation(Animation::Idle, false);
}

void BossCharacterView::LoadSkeleton(const CustomerPresetsProfile& presets, const std::string& name) {
  // Must come first, because the code below uses the adapter's renderer and player for the loaded
  // skeleton.
  KQCustomerView::LoadSkeleton(presets, name);
  if (SpineAdapter->Renderer) _separator = SpineAdapter->Renderer->GetComponent<SkeletonParts>();
  if (!GunExitBoneFollower) return;
  GunExitBoneFollower->Skeleton = SpineAdapter->Player();
  // A bone that is set in the view's data takes precedence over this default.
  if (GunExitBoneFollower->Bone.empty()) GunExitBoneFollower->Bone = "MUZZLE";
}

bool BossCharacterView::BlocksInterrupts(Animation animation) const {
  return animation == Animation::BossActivate || KQCustomerView::BlocksInterrupts(animation);
}

void BossCharacterView::BeginEntranceAnimations(bool usesArms) {
  // The arms stay hidden while the boss rises, and are shown only after the parts have their new
  // layers.
  SetActiveBossArmsView(false);
  QueueAnimation(Animation::UpAndSit, [self = Handle(this), usesArms] {
    if (!self) return;
    self->ChangeSpineLayers();
    self->SetActiveBossArmsView(usesArms);
    if (usesArms) self->QueueAnimation(Animation::BossBringArmsOut);
  });
}

void BossCharacterView::ChangeSpineLayers() {
  if (!_separator) return;
  logger.Debug("the boss's parts change their layers");
  const auto& parts = _separator->Renderers();
  // Rigs may have fewer or more parts than the table: missing ones are skipped, and extra ones
  // keep their layers.
  for (size_t i = 0; i < std::min(parts.size(), std::size(PartLayers)); ++i) {
    parts[i]->SetLayerName(PartLayers[i].Layer);
    parts[i]->SetLayerOrder(PartLayers[i].Order);
  }
}

void BossCharacterView::SetActiveBossArmsView(bool isActive) {
  if (!_separator) return;
  logger.Debug("Boss Arms Would Turn {0}", isActive ? "ON" : "OFF");
  const auto& parts = _separator->Renderers();
  for (const size_t part : ArmParts) {
    if (part < parts.size()) parts[part]->Object().SetActive(isActive);
  }
}

Vec3 BossCharacterView::GetPositionEndOfBossGun() const {
  return PositionOf(GunExitBoneFollower, *this);
}

Vec3 BossCharacterView::GetPositionFaceHitBoss() const {
  return PositionOf(DeliveryTargetBoneFollower, *this);
}
