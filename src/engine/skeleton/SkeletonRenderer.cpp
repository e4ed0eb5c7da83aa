/*
 * Draws a skeleton in the world, either whole or split into parts, and lets other objects ride on
 * its bones. While a running SkeletonParts sits on the same object, the skeleton renderer draws
 * nothing itself; child objects each draw one part through its DrawPieces instead. Both ways use
 * the same skeleton-to-world matrix, so the parts line up with the whole.
 */
#include "engine/skeleton/SkeletonRenderer.h"

#include <numbers>

#include "engine/core/Engine.h"
#include "engine/graphics/Sprite.h"
#include "engine/resources/ObjectLink.h"

void SkeletonRenderer::Describe(Fields& fields) {
  Renderer::Describe(fields);
  DescribePlayer(fields);
}

Affine SkeletonRenderer::SkeletonToWorld() const {
  constexpr float unit = 1 / Sprite::PixelsPerUnit;
  // The factor scales skeleton coordinates from pixels to world units before the object's own
  // transform applies.
  return GetTransform().ToWorld() * Affine{unit, 0, 0, unit, 0, 0};
}

void SkeletonRenderer::OnAnimate() {
  Advance(GetEngine().Time().Delta);
}

void SkeletonRenderer::Draw(DrawList& list) {
  const auto* parts = GetComponent<SkeletonParts>();
  // Drawing here as well would show each part twice. The index -1 asks for the whole rig, where a
  // part renderer passes its own number.
  if (!parts || !parts->IsRunning()) DrawPieces(list, Place(), SkeletonToWorld(), {}, -1);
}

void SkeletonPartRenderer::Draw(DrawList& list) {
  if (Skeleton && Skeleton->IsRunning()) {
    Skeleton->DrawPieces(list, Place(), Skeleton->SkeletonToWorld(), {}, Part);
  }
}

const std::vector<Handle<SkeletonPartRenderer>>& SkeletonParts::Renderers() {
  auto* skeleton = GetComponent<SkeletonRenderer>();
  const size_t count = skeleton && skeleton->Rig ? skeleton->Rig->PartCount() : 0;
  // Removes from the back, so that the index of an entry still equals its Part. Without a skeleton
  // or rig the count is 0 and all part objects go.
  while (_renderers.size() > count) {
    if (_renderers.back()) _renderers.back()->Object().Destroy();
    _renderers.pop_back();
  }
  while (_renderers.size() < count) {
    const int part = static_cast<int>(_renderers.size());
    EngineObject& object = GetEngine().Create("Part " + std::to_string(part), &Object());
    auto& renderer = object.AddComponent<SkeletonPartRenderer>();
    renderer.Skeleton = skeleton;
    renderer.Part = part;
    renderer.SetLayerName(skeleton->LayerName());
    // A skeleton at order 10 with three parts gives them 10, 11 and 12. Layer name and order are
    // read only when a part is created.
    renderer.SetLayerOrder(skeleton->LayerOrder() + part);
    _renderers.emplace_back(&renderer);
  }
  return _renderers;
}

void BoneFollower::Describe(Fields& fields) {
  fields("Skeleton", Skeleton);
  fields("Bone", Bone);
  fields("FollowsRotation", FollowsRotation);
  fields("FollowsScale", FollowsScale);
}

void BoneFollower::Follow() {
  const ::Skeleton* skeleton = Skeleton ? Skeleton->GetSkeleton() : nullptr;
  const int bone = skeleton ? skeleton->Data().FindBone(Bone) : -1;
  if (bone < 0) return;
  const Affine place = Skeleton->BoneToWorld(bone);
  Transform& own = GetTransform();
  // Keeps the object's own Z, because a bone has only a position in the plane.
  own.SetPosition({place.X, place.Y, own.Position().Z});
  // The angle of the bone's transformed X axis: A = 0 and B = 1 give 90 degrees.
  if (FollowsRotation) own.SetRotation(std::atan2(place.B, place.A) * 180 / std::numbers::pi_v<float>);
  if (FollowsScale) {
    const BonePose& pose = skeleton->Pose().Bones[bone];
    own.SetLocalScale({pose.ScaleX, pose.ScaleY, 1});
  }
}
