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

/// The player's truck on the map. Created, positioned and moved by the world's view.
class TruckView : public Component {
 public:
  using Action = std::function<void()>;
  static constexpr const char* ClassName = "TruckView";

  /// The object that is moved along the road.
  Handle<RectTransform> Placement;
  /// The player's picture.
  Handle<FacebookProfileImage> Picture;
  Handle<Transform> Exhaust;
  Handle<AudioSource> Audio;
  /// Plays the turn during the drive.
  Handle<Animator> TruckMovementAnimator;
  NodeLocation LastLocation;
  /// Theme of the world, which selects the truck's music.
  std::string OptionalTheme;

  void Describe(Fields& fields) override;

  void PlaceOnMap(ITruckPath& path, int node);
  /// A waiting truck faces its node, a departing one its destination.
  void FaceNodeForLevel(ITruckPath& path, int currentNodeNumber, const RectTransform* currentNodeRect,
                        bool willAnimateTruck);
  /// Moves to the next node. nextNodeRect is null if the next node is in the next world.
  void DoMoveTruck(Handle<BezierMap> path, int currentNodeNumber, const RectTransform* nextNodeRect,
                   Action onCompletion);
  static bool ShouldFlipTruckToFaceLeft(Vec2 startingNode, Vec2 truckPosition, Vec2 truckFinalDestination,
                                        bool willAnimateTruck);
  /// Returns whether the truck would otherwise arrive facing away from the node.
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
