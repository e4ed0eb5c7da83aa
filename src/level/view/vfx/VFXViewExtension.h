#pragma once

#include <memory>
#include <string>

#include "framework/profiles/ExtendableProfile.h"
#include "level/view/vfx/VFXInput.h"

class BaseProfileConverter;
class VFXView;

/// An additional action of an effect, such as shaking the board. Listed in the effect's template.
class VFXViewExtension : public ExtendableProfile {
 public:
  void Describe(Fields& fields) override;
  virtual void Play(VFXView& view, const VFXInputPtr& input) = 0;

  float DelayBeforeStart = 0;
  /// The effect isn't destroyed while this is true: from the setup until `Play` has returned.
  bool IsRunning = false;
};

/// Lets the board bounce. If DoesAdditionalBoardRipple is set, its pieces hop, too.
class VFXBoardShakeExtension : public VFXViewExtension {
 public:
  static constexpr const char* CLASS_ID = "VFXBoardShakeExtension";
  VFXBoardShakeExtension() { ClassId = CLASS_ID; }
  void Describe(Fields& fields) override;
  void Play(VFXView& view, const VFXInputPtr& input) override;

  bool DoesAdditionalBoardRipple = true;
};

class VFXBoardFlashExtension : public VFXViewExtension {
 public:
  static constexpr const char* CLASS_ID = "VFXBoardFlashExtension";
  VFXBoardFlashExtension() { ClassId = CLASS_ID; }
  void Play(VFXView& view, const VFXInputPtr& input) override;
};

/// Lets pieces hop, as described by the input's ripples.
class VFXBoardRippleHopExtension : public VFXViewExtension {
 public:
  enum class RippleType { Line, Area, Board, AffectedAreaOnly };
  static constexpr const char* CLASS_ID = "VFXBoardRippleHopExtension";
  VFXBoardRippleHopExtension() { ClassId = CLASS_ID; }
  void Describe(Fields& fields) override;
  void Play(VFXView& view, const VFXInputPtr& input) override;

  /// Name of a `RippleType`. Other values disable the hops.
  std::string Type = "Board";
  float DelayBetweenSteps = 0.06f;
  /// Name of an `ElementAnimationOptions` value.
  std::string OptionalOverrideAnimation;
};

class VFXDestroyExtension : public VFXViewExtension {
 public:
  static constexpr const char* CLASS_ID = "VFXDestroyExtension";
  VFXDestroyExtension() { ClassId = CLASS_ID; }
  void Describe(Fields& fields) override;
  void Play(VFXView& view, const VFXInputPtr& input) override;

  float DelayBeforeDestroySelf = 0;
};

class KQVFXViewExtensionConfig {
 public:
  /// Creates extensions by their class ids.
  static const std::shared_ptr<const BaseProfileConverter>& Converter();
};
