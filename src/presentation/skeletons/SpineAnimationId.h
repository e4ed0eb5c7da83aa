#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

/// What one request changes about how its animation is shown. Read by the views that are told of its start.
struct SpineAnimationOverrides {
  std::function<bool()> WillIgnoreVFX;
  std::function<bool()> WillIgnoreAudio;
};

/// One request to play an animation. Bundles and their copies share it: some rules ask for the very same
/// request, others for an equal one.
struct SpineAnimationId {
  /// As the rig calls it.
  std::string SpineId;
  /// As the game calls it, with the states that it shows; empty for a rig's own name.
  std::string EnumId;
  std::vector<int> States;
  SpineAnimationOverrides Overrides;

  bool IsEqual(const SpineAnimationId* other) const;
};
using SpineAnimationIdPtr = std::shared_ptr<const SpineAnimationId>;

/// An animation that belongs between two others.
struct SpineTransition {
  struct Rules {
    std::string AnimationName;
    /// All of them must be active.
    std::vector<int> States;
  };
  Rules Intro, Outro;
  SpineAnimationIdPtr TransitionAnimation;
};
