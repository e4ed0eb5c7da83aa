#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/skeleton/Skeleton.h"
#include "framework/core/Signal.h"

/// One playing of an animation on a track. Notices carry it, so that a listener can tell whose they are.
struct TrackEntry {
  int Track = 0;
  const SkeletonAnimation* Animation = nullptr;  // null: the setup pose
  bool IsLooping = false;
  float Time = 0;  // since the start; goes on over the end of a loop
  float TimeScale = 1;
  bool IsComplete = false;
  bool HasMoved = false;

  /// The place in the animation that is shown.
  float AnimationTime() const;
};
using TrackEntryPtr = std::shared_ptr<TrackEntry>;

/// What plays on a skeleton: one entry a track, later tracks laid over earlier ones. An entry that has
/// finished keeps its last pose until it is replaced. Owned by the component that draws the skeleton.
///
/// Notices go out when the call that caused them has done its work; those caused inside a listener follow
/// after it, in order. A listener may set the next animation or destroy the skeleton.
class AnimationState {
 public:
  explicit AnimationState(Skeleton& skeleton);
  ~AnimationState() { *_isAlive = false; }
  AnimationState(const AnimationState&) = delete;
  AnimationState& operator=(const AnimationState&) = delete;

  /// Starts at once, from the time that the replaced one ran over its end. Null when the rig lacks the
  /// animation.
  TrackEntryPtr SetAnimation(int track, std::string_view name, bool isLooping);
  TrackEntryPtr SetAnimation(int track, const SkeletonAnimation* animation, bool isLooping);
  /// Every track goes back to the setup pose within the time.
  void SetEmptyAnimations(float mix);
  /// Stops the tracks. The skeleton stays as it is.
  void ClearTracks();
  /// What is on the track, or null.
  TrackEntryPtr Current(int track) const;

  /// Moves on and poses the skeleton.
  void Update(float seconds);

  float TimeScale = 1;
  /// The time a change of animation takes.
  float Mix = 0;

  Signal<const TrackEntryPtr&> Start, Complete, End;
  Signal<const TrackEntryPtr&, const SkeletonAnimation::Event&> Event;

 private:
  enum class Kind { Start, Complete, End, Event };
  struct Notice {
    Kind What;
    TrackEntryPtr Entry;
    const SkeletonAnimation::Event* Event = nullptr;
    float FrameRest = 0;  // the part of the frame that was left when the entry finished
  };
  TrackEntryPtr Replace(int track, TrackEntryPtr entry);
  void BeginMix(float seconds);
  void Advance(const TrackEntryPtr& entry, float seconds);
  void Apply();
  void Notify();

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
