#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

/// Suppress the effects or the sound of a requested animation. Read by the views of board elements when it
/// starts.
struct SpineAnimationOverrides {
  std::function<bool()> WillIgnoreVFX;
  std::function<bool()> WillIgnoreAudio;
};

/// A request to play an animation. Shared by bundles and their copies: some rules compare requests by
/// identity, others by value.
struct SpineAnimationId {
  /// Name in the rig.
  std::string SpineId;
  /// Name in the game with the states that change the animation, such as "Idle_Big,Wet". Equal to SpineId
  /// without a translator. Empty for requests that only give a SpineId.
  std::string EnumId;
  std::vector<int> States;
  SpineAnimationOverrides Overrides;

  bool IsEqual(const SpineAnimationId* other) const;
};
using SpineAnimationIdPtr = std::shared_ptr<const SpineAnimationId>;

/// An animation to be played between two others.
struct SpineTransition {
  struct Rules {
    std::string AnimationName;
    /// All of these states must be active.
    std::vector<int> States;
  };
  Rules Intro, Outro;
  SpineAnimationIdPtr TransitionAnimation;
};
