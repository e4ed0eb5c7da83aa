/*
 * Plays animations on numbered tracks and applies their combined pose to the skeleton. `Update`
 * advances each entry, builds the pose from all tracks in order, blends it with the pose held at
 * the last change, and then sends the notices. Starts, ends, completions and events are queued in
 * `_notices` first, so listeners run only after the pose is set and may change tracks themselves.
 */
#include "engine/skeleton/AnimationState.h"

// With a length of 2 and a time of 5, a looping entry is at 1 and any other stays at the end, 2.
float TrackEntry::AnimationTime() const {
  const float length = Animation ? Animation->Length : 0;
  if (!IsLooping) return std::min(Time, length);
  return length > 0 ? std::fmod(Time, length) : 0;
}

AnimationState::AnimationState(Skeleton& skeleton)
    : Mix(skeleton.Data().Mix), _skeleton(skeleton), _data(skeleton.SharedData()) {}

TrackEntryPtr AnimationState::SetAnimation(int track, std::string_view name, bool isLooping) {
  const SkeletonAnimation* animation = _data->FindAnimation(name);
  return animation ? SetAnimation(track, animation, isLooping) : nullptr;
}

TrackEntryPtr AnimationState::SetAnimation(int track, const SkeletonAnimation* animation, bool isLooping) {
  auto entry = std::make_shared<TrackEntry>();
  entry->Track = track;
  entry->Animation = animation;
  entry->IsLooping = isLooping;
  // Must precede `Apply`, which overwrites the pose that the blend starts from.
  BeginMix(Mix);
  Replace(track, entry);
  Apply();
  Notify();
  return entry;
}

void AnimationState::SetEmptyAnimations(float mix) {
  BeginMix(mix);
  for (size_t track = 0; track < _tracks.size(); ++track) {
    auto entry = std::make_shared<TrackEntry>();
    entry->Track = static_cast<int>(track);
    // Without an animation the entry adds nothing to the pose, but it keeps `Apply` from returning
    // early, so the skeleton blends to the reset pose.
    entry->IsComplete = true;
    Replace(entry->Track, entry);
  }
  Apply();
  Notify();
}

void AnimationState::ClearTracks() {
  for (TrackEntryPtr& entry : _tracks) {
    if (entry) _notices.push_back({Kind::End, std::exchange(entry, nullptr)});
  }
  // No `Apply` here: with all tracks empty it would do nothing, and the skeleton keeps its last
  // pose.
  Notify();
}

TrackEntryPtr AnimationState::Current(int track) const {
  return track >= 0 && track < static_cast<int>(_tracks.size()) ? _tracks[track] : nullptr;
}

TrackEntryPtr AnimationState::Replace(int track, TrackEntryPtr entry) {
  if (track >= static_cast<int>(_tracks.size())) _tracks.resize(track + 1);
  if (TrackEntryPtr old = std::exchange(_tracks[track], entry))
    _notices.push_back({Kind::End, std::move(old)});
  if (track == 0) _skeleton.RestoreSlotTints();
  // An entry set while a completion is being sent starts with the rest of that frame. If a frame
  // of 0.1 passes the end by 0.06, the rest is 0.6 and the new entry starts at 0.06, with time
  // scales of 1.
  entry->Time = _frameRest * _frameTime * TimeScale;
  _notices.push_back({Kind::Start, entry});
  return entry;
}

void AnimationState::BeginMix(float seconds) {
  _mixLength = seconds;
  _mixTime = 0;
  // With 0 seconds the old `_mixFrom` may stay, since `Apply` then doesn't blend.
  if (seconds > 0) _mixFrom = _skeleton.Pose();
}

void AnimationState::Update(float seconds) {
  // Kept unscaled, because `Replace` applies `TimeScale` itself.
  _frameTime = seconds;
  seconds *= TimeScale;
  _mixTime += seconds;
  const std::vector<TrackEntryPtr> now = _tracks;
  for (const TrackEntryPtr& entry : now) {
    if (entry) Advance(entry, seconds * entry->TimeScale);
  }
  Apply();
  Notify();
}

void AnimationState::Advance(const TrackEntryPtr& entry, float seconds) {
  if (!entry->Animation) return;
  const float before = entry->Time, length = entry->Animation->Length;
  const bool isFirst = !entry->HasMoved;
  entry->HasMoved = true;
  entry->Time += seconds;
  if (entry->IsComplete) return;

  // Sends the events between two positions. If the loop ends several times in this step, the complete
  // repetitions in between send no events.
  const auto tell = [&](float from, float to, bool isFromIncluded) {
    for (const auto& event : entry->Animation->Events) {
      if ((event.Time > from || (isFromIncluded && event.Time == from)) && event.Time <= to) {
        _notices.push_back({Kind::Event, entry, &event});
      }
    }
  };
  if (!entry->IsLooping) {
    // The first step counts from 0 even if `Replace` gave the entry a head start, so events in
    // that time, and one at exactly 0, are still sent.
    tell(isFirst ? 0 : before, entry->Time, isFirst);
    if (entry->Time >= length) {
      entry->IsComplete = true;
      // The following animation uses the rest of the frame, which keeps chains of animations in time.
      _notices.push_back(
          {Kind::Complete, entry, nullptr, seconds > 0 ? (entry->Time - length) / seconds : 0});
    }
    return;
  }
  if (length <= 0) return;
  const float from = isFirst ? 0 : std::fmod(before, length);
  // With a length of 2, a step from 1.5 to 2.5 sends the events after 1.5 up to 2, the completion,
  // then those from 0 to 0.5.
  if (std::floor(entry->Time / length) > std::floor(before / length)) {
    tell(from, length, isFirst);
    _notices.push_back({Kind::Complete, entry});
    tell(0, std::fmod(entry->Time, length), true);
  } else {
    tell(from, std::fmod(entry->Time, length), isFirst);
  }
}

void AnimationState::Apply() {
  if (std::none_of(_tracks.begin(), _tracks.end(),
                   [](const TrackEntryPtr& entry) { return entry != nullptr; }))
    return;
  _pose.Reset(*_data);
  for (const TrackEntryPtr& entry : _tracks) {
    if (entry && entry->Animation) _pose.Add(*_data, *entry->Animation, entry->AnimationTime());
  }
  // The factor falls from 1 to 0: after 0.05 of a 0.2 mix it is 0.75.
  if (_mixTime < _mixLength) _pose.BlendFrom(_mixFrom, 1 - _mixTime / _mixLength);
  _skeleton.SetPose(_pose);
}

void AnimationState::Notify() {
  // A listener that changes tracks gets here again. Its notices are sent by the outer loop, in
  // order.
  if (_isNotifying) return;
  _isNotifying = true;
  // This copy outlives the object if a listener destroys it, so the flag can be tested before any
  // member is touched.
  const std::shared_ptr<bool> isAlive = _isAlive;
  size_t sent = 0;
  const auto finish = [&] {
    if (!*isAlive) return;
    // `sent` is raised before each call, so a notice whose listener threw isn't sent twice.
    _notices.erase(_notices.begin(), _notices.begin() + static_cast<std::ptrdiff_t>(sent));
    _frameRest = 0;
    _isNotifying = false;
  };
  try {
    while (*isAlive && sent < _notices.size()) Send(_notices[sent++]);
  } catch (...) {
    // The remaining notices are sent with the next ones.
    finish();
    throw;
  }
  finish();
}

// Taken by value, since listeners may add to `_notices` and move its elements.
void AnimationState::Send(Notice notice) {
  _frameRest = notice.FrameRest;
  switch (notice.What) {
    case Kind::Start:
      return Start(notice.Entry);
    case Kind::Complete:
      return Complete(notice.Entry);
    case Kind::End:
      return End(notice.Entry);
    case Kind::Event:
      return Event(notice.Entry, *notice.Event);
  }
}
