/*
 * Builds a skeleton and its animation state from a rig, advances them and draws the pieces.
 * `Initialize` has to come first: until it has run with a rig, `Advance` and `DrawPieces` do
 * nothing and `BoneToWorld` gives just the skeleton's own place.
 */
#include "engine/skeleton/SkeletonPlayer.h"

#include "engine/core/Engine.h"
#include "engine/graphics/Sprite.h"
#include "engine/resources/Resources.h"
#include "framework/core/Log.h"

namespace {
const Logger logger("Skeleton");
}

void SkeletonPlayer::Initialize(bool overwrites) {
  // Compares pointers, so a rig that was parsed anew counts as changed even if its name is the
  // same.
  if (!Rig || (_skeleton && !overwrites && _skeleton->SharedData() == Rig)) return;
  struct Playback {
    explicit Playback(const std::shared_ptr<SkeletonData>& rig) : Body(rig) {}
    // `State` refers to `Body`, so `Body` must stay first: it is then created before `State` and
    // destroyed after it.
    Skeleton Body;
    AnimationState State{Body};
  };
  const auto playback = std::make_shared<Playback>(Rig);
  _skeleton = {playback, &playback->Body};
  _state = {playback, &playback->State};
  if (!_skeleton->SetSkin(InitialSkin)) logger.Warn("{0} has no skin \"{1}\"", Rig->Name, InitialSkin);
  if (StartingAnimation.empty()) return;
  if (!_state->SetAnimation(0, StartingAnimation, IsLooping)) {
    logger.Warn("{0} has no animation \"{1}\"", Rig->Name, StartingAnimation);
  }
}

Affine SkeletonPlayer::BoneToWorld(int bone) const {
  Affine place = SkeletonToWorld();
  if (!_skeleton) return place;
  if (_skeleton->IsMirrored) place = place * Affine{-1, 0, 0, 1, 0, 0};
  return bone < 0 ? place : place * _skeleton->Bone(bone);
}

void SkeletonPlayer::DescribePlayer(Fields& fields) {
  fields("Rig", Rig);
  fields("Skin", InitialSkin);
  fields("Animation", StartingAnimation);
  fields("IsLooping", IsLooping);
  fields("TimeScale", TimeScale);
}

void SkeletonPlayer::Advance(float seconds) {
  if (!IsValid || !_state) return;
  // Keeps the state alive: listeners may replace the rig or destroy the view.
  const std::shared_ptr<AnimationState> state = _state;
  state->TimeScale = TimeScale;
  state->Update(seconds);
}

void SkeletonPlayer::DrawPieces(DrawList& list, DrawPlace place, const Affine& space, Color tint,
                                int part) const {
  if (!IsValid || !_skeleton) return;
  const Affine outside = list.Space();
  const Affine toList = outside * space;
  _skeleton->Pieces(_pieces, part);
  for (const Skeleton::Piece& piece : _pieces) {
    const Drawing& drawing = *piece.Shown;
    // Stored in the rig's drawing, so skeletons of the same rig share the picture. After a failed
    // load, the next draw tries again.
    if (!drawing.Picture) drawing.Picture = Engine::Current().GetResources().Load<Sprite>(drawing.Sprite);
    if (!drawing.Picture) continue;
    const Sprite& sprite = *drawing.Picture;
    const Vec2 joint = drawing.Joint.value_or(Vec2{sprite.Width / 2, sprite.Height / 2});
    list.SetSpace(toList * piece.Place);
    // The joint is measured down from the top left corner, the rectangle up from its lower edge. A
    // sprite of 40 by 60 with its joint at 10, 20 starts at -10, -40 and so reaches 20 above the
    // joint.
    sprite.Draw(list, place, {-joint.X, joint.Y - sprite.Height, sprite.Width, sprite.Height},
                piece.Color * tint);
  }
  list.SetSpace(outside);
}
