#pragma once

#include <functional>
#include <string>

#include "engine/animation/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Component.h"
#include "meta/catalogue/NodeLocation.h"

class FacebookProfileImage;
class BezierMap;
class ITruckPath;

/// The player's truck on the map. Its world's view makes it, places it and lets it drive.
class TruckView : public Component {
 public:
  using Action = std::function<void()>;
  static constexpr const char* ClassName = "TruckView";

  /// What is moved along the road.
  Handle<RectTransform> Placement;
  /// The player's own.
  Handle<FacebookProfileImage> Picture;
  Handle<Transform> Exhaust;
  Handle<AudioSource> Audio;
  /// Plays the turn on the way.
  Handle<Animator> TruckMovementAnimator;
  NodeLocation LastLocation;
  /// Of the world; chooses the engine's sound.
  std::string OptionalTheme;

  void Describe(Fields& fields) override;

  void PlaceOnMap(ITruckPath& path, int node);
  /// Standing still it looks at its node; about to drive, to where it will go.
  void FaceNodeForLevel(ITruckPath& path, int currentNodeNumber, const RectTransform* currentNodeRect,
                        bool willAnimateTruck);
  /// To the next node, whose rectangle is missing when it lies in the next world.
  void DoMoveTruck(Handle<BezierMap> path, int currentNodeNumber, const RectTransform* nextNodeRect,
                   Action onCompletion);
  static bool ShouldFlipTruckToFaceLeft(Vec2 startingNode, Vec2 truckPosition, Vec2 truckFinalDestination,
                                        bool willAnimateTruck);
  /// It would arrive with its back to the node.
  static bool TruckNeedsHalfwayFlipAnimation(Vec2 truckStartingPosition, Vec2 truckFinalDestination,
                                             Vec2 nextNodePosition);
  bool StartMusic();

 protected:
  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  Routine MoveTruckAnimation(Handle<BezierMap> path, int node, float duration, Action onCompletion);

  float _truckMoveDuration = 1.5f;
  bool _didDisableAudio = true;
  bool _didStartAudio = false;
  std::string _audioSourceType;
};
