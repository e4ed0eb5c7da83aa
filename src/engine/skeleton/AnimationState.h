#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/skeleton/Skeleton.h"
#include "framework/core/Signal.h"

/// An animation being played on a track. Passed to listeners, so that they can identify the animation.
struct TrackEntry {
  int Track = 0;
  const SkeletonAnimation* Animation = nullptr;  // null: the setup pose
  bool IsLooping = false;
  float Time = 0;  // since the start; not reset by loops
  float TimeScale = 1;
  bool IsComplete = false;
  bool HasMoved = false;

  /// Current position within the animation.
  float AnimationTime() const;
};
using TrackEntryPtr = std::shared_ptr<TrackEntry>;

/// The animations being played on a skeleton: one entry per track, with later tracks on top of earlier ones.
/// A completed entry keeps its last pose until it is replaced. Owned by its `SkeletonPlayer`.
/// Notifications are sent at the end of the call that causes them, after the pose was updated. If a listener
/// causes more notifications, they follow in order. Listeners may set the next animation or destroy the
/// skeleton.
class AnimationState {
 public:
  explicit AnimationState(Skeleton& skeleton);
  ~AnimationState() { *_isAlive = false; }
  AnimationState(const AnimationState&) = delete;
  AnimationState& operator=(const AnimationState&) = delete;

  /// Starts the animation immediately. If a `Complete` listener calls this at the end of a non-looping
  /// animation, the new one uses the rest of the frame. Returns null if the rig lacks the animation.
  TrackEntryPtr SetAnimation(int track, std::string_view name, bool isLooping);
  TrackEntryPtr SetAnimation(int track, const SkeletonAnimation* animation, bool isLooping);
  /// Blends all tracks to the setup pose within this time.
  void SetEmptyAnimations(float mix);
  /// Stops all tracks. The skeleton keeps its pose.
  void ClearTracks();
  /// Returns the entry of the track, or null.
  TrackEntryPtr Current(int track) const;

  /// Advances all tracks and poses the skeleton.
  void Update(float seconds);

  float TimeScale = 1;
  /// Duration of the blend between two animations.
  float Mix = 0;

  Signal<const TrackEntryPtr&> Start, Complete, End;
  Signal<const TrackEntryPtr&, const SkeletonAnimation::Event&> Event;

 private:
  enum class Kind { Start, Complete, End, Event };
  struct Notice {
    Kind What;
    TrackEntryPtr Entry;
    const SkeletonAnimation::Event* Event = nullptr;
    float FrameRest = 0;  // remaining fraction of the frame when the entry completed
  };
  TrackEntryPtr Replace(int track, TrackEntryPtr entry);
  void BeginMix(float seconds);
  void Advance(const TrackEntryPtr& entry, float seconds);
  void Apply();
  void Notify();
  void Send(Notice notice);

  Skeleton& _skeleton;
  std::shared_ptr<const SkeletonData> _data;
  std::vector<TrackEntryPtr> _tracks;
  std::vector<Notice> _notices;
  SkeletonPose _mixFrom, _pose;
  float _mixTime = 0, _mixLength = 0;
  float _frameTime = 0, _frameRest = 0;
  bool _isNotifying = false;
  std::shared_ptr<bool> _isAlive = std::make_shared<bool>(true);
};
