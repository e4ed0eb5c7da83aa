/*
 * Puts the truck on the road, turns it, drives it to the next node and plays its music. Positions
 * come from the path: lock points for standing, curve points for driving. FaceNodeForLevel sets
 * the direction at the start, while DoMoveTruck decides whether the truck must turn on the way and
 * starts the movement as a routine. The music is independent of this and is checked in OnFrame.
 */
#include "ui/map/TruckView.h"

#include "engine/core/Engine.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Log.h"
#include "meta/social/SocialService.h"
#include "presentation/audio/AudioConstants.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/views/FacebookProfileImage.h"
#include "ui/map/BezierMap.h"

namespace {
const Logger logger("TruckView");
constexpr const char* Flip = "MapMovement_Flip";

// Sets the scale outright instead of negating it, so repeated calls with the same direction change
// nothing. Any other scale on the transform is replaced.
void Mirror(Transform& transform, bool isMirrored) {
  transform.SetLocalScale({isMirrored ? -1.0f : 1.0f, 1, 1});
}
}  // namespace

void TruckView::Describe(Fields& fields) {
  fields("Placement", Placement, FieldRule::Required);
  fields("Picture", Picture);
  fields("Exhaust", Exhaust);
  fields("Audio", Audio);
  fields("TruckMovementAnimator", TruckMovementAnimator);
  fields("TruckMoveDuration", _truckMoveDuration);
  fields("IsSilent", _didDisableAudio);
}

void TruckView::OnFirstFrame() {
  if (Picture) Picture->Populate(SocialService::UserId(), "");
}

void TruckView::PlaceOnMap(ITruckPath& path, int node) {
  Placement->SetAnchoredPosition(path.GetLockPointForNode(node));
}

void TruckView::FaceNodeForLevel(ITruckPath& path, int currentNodeNumber,
                                 const RectTransform* currentNodeRect, bool willAnimateTruck) {
  if (!currentNodeRect) return;
  logger.Debug("Check For Flip... {0}", currentNodeNumber);
  const bool isLeft = ShouldFlipTruckToFaceLeft(
      currentNodeRect->AnchoredPosition(), path.GetLockPointForNode(currentNodeNumber),
      path.GetLockPointForNode(currentNodeNumber + 1), willAnimateTruck);
  logger.Debug("FACE {0}: {1}", isLeft ? "Left" : "Right", currentNodeNumber);
  // Mirroring the truck also mirrors its picture, so the picture is mirrored back.
  Mirror(GetTransform(), isLeft);
  if (!Picture) return;
  if (Picture->Target) Mirror(Picture->Target->GetTransform(), isLeft);
  if (Picture->DefaultImage) Mirror(Picture->DefaultImage->GetTransform(), isLeft);
}

// Before a drive the truck faces its destination: from X 100 to X 40 it faces left, and equal X
// also counts as left. When it stays, it faces the button of its node instead: left for a button
// at 60 with the truck at 100.
bool TruckView::ShouldFlipTruckToFaceLeft(Vec2 startingNode, Vec2 truckPosition, Vec2 truckFinalDestination,
                                          bool willAnimateTruck) {
  if (willAnimateTruck) {
    logger.Debug("Truck Final: {0}, Truck Start: {1}, Starting Node: {2}", truckFinalDestination.X,
                 truckPosition.X, startingNode.X);
    return truckPosition.X >= truckFinalDestination.X;
  }
  return startingNode.X < truckPosition.X;
}

// A flip is needed if the next node lies against the driving direction. Driving from 100 to 300
// with the node at 200, both values are true and the truck flips; with the node at 400 they differ
// and it keeps its direction.
bool TruckView::TruckNeedsHalfwayFlipAnimation(Vec2 truckStartingPosition, Vec2 truckFinalDestination,
                                               Vec2 nextNodePosition) {
  logger.Debug("Truck Final: {0}, Truck Start: {1}, Next Node: {2}", truckFinalDestination.X,
               truckStartingPosition.X, nextNodePosition.X);
  const bool isNodeToTheLeft = truckFinalDestination.X > nextNodePosition.X;
  const bool drivesRight = truckStartingPosition.X < truckFinalDestination.X;
  return isNodeToTheLeft == drivesRight;
}

void TruckView::DoMoveTruck(Handle<BezierMap> path, int currentNodeNumber, const RectTransform* nextNodeRect,
                            Action onCompletion) {
  logger.Debug("Do Move Truck; Node Num: {0}", currentNodeNumber);
  const int next = currentNodeNumber + 1;
  if (!nextNodeRect) logger.Debug("Going to Portal next - no flip animation");
  // Without a next node there is nothing to face on arrival, so the truck only drives. The flip
  // plays alongside the movement routine.
  if (nextNodeRect && TruckMovementAnimator &&
      TruckNeedsHalfwayFlipAnimation(path->GetLockPointForNode(currentNodeNumber),
                                     path->GetLockPointForNode(next), nextNodeRect->AnchoredPosition())) {
    logger.Debug("Do truck moving with flip animation");
    TruckMovementAnimator->Play(Flip);
  }
  StartRoutine(MoveTruckAnimation(path, next, _truckMoveDuration, std::move(onCompletion)));
}

Routine TruckView::MoveTruckAnimation(Handle<BezierMap> path, int node, float duration, Action onCompletion) {
  const double start = GetEngine().Time().Now;
  float progress = 0;
  // The path is tested again after each frame because the map can disappear during the drive. The
  // loop then ends, and the callback still runs.
  while (progress < 1 && path) {
    const float part =
        duration > 0 ? Clamp01(static_cast<float>(GetEngine().Time().Now - start) / duration) : 1;
    // Eases in and out: a quarter of the time gives about 0.16 of the way, half gives 0.5. A
    // duration of 0 makes part 1, so the truck arrives in the first pass.
    progress = part * part * (3 - 2 * part);
    Placement->SetAnchoredPosition(path->GetCurvePointForProgressToNode(node, progress));
    co_await NextFrame();
  }
  // Ends exactly on the lock point, the same place PlaceOnMap gives a standing truck.
  if (path) PlaceOnMap(*path, node);
  if (onCompletion) onCompletion();
}

void TruckView::OnFrame() {
  if (_didDisableAudio) return;
  // The truck's music accompanies the map's music. It stops during the music of gates and shops, and restarts
  // with the map's.
  const bool isMapHeard =
      BaseAudioManager::IsMusicOfTheMoment(AudioConstants::MUS_MAP_LOOP_PER + OptionalTheme);
  // The exchange clears the flag while testing it, so Stop is called once per start and not in
  // every silent frame.
  if (!isMapHeard && std::exchange(_didStartAudio, false)) Audio->Stop();
  // If the start fails, the flag stays false and the next frame tries again.
  if (!_didStartAudio && isMapHeard) _didStartAudio = StartMusic();
  // Read each frame, so that a changed mute setting takes effect while the music is playing.
  if (_didStartAudio) Audio->IsMuted = BaseAudioManager::GetMuteSettingForType(_audioSourceType);
}

// Returns false if the audio source, theme, manager or piece is absent. OnFrame uses Audio only
// after a successful start, so this check covers it too.
bool TruckView::StartMusic() {
  BaseAudioManager* manager = BaseAudioManager::Instance();
  if (!Audio || OptionalTheme.empty() || !manager) return false;
  const std::string id = AudioConstants::MUS_TRUCK_ONE_PER + OptionalTheme;
  const AudioPiece* piece = manager->GetAudioPiece(id);
  if (!piece) return false;
  _audioSourceType = piece->SourceType;
  // Linked before playback begins, to the manager's player for the same source type as the truck's
  // piece.
  Audio->InStepWith = &manager->GetPlayer(_audioSourceType);
  return BaseAudioManager::PlayAudioOnOutsideSource(id, *Audio);
}
