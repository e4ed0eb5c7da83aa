#pragma once

#include <memory>
#include <string>

#include "framework/profiles/ExtendableProfile.h"
#include "level/view/vfx/VFXInput.h"

class BaseProfileConverter;
class VFXView;

/// Something that an effect does to the whole board besides. Listed in the effect's template.
class VFXViewExtension : public ExtendableProfile {
 public:
  void Describe(Fields& fields) override;
  virtual void Play(VFXView& view, const VFXInputPtr& input) = 0;

  float DelayBeforeStart = 0;
  /// From the effect's set-up until it has played; the effect stays alive as long.
  bool IsRunning = false;
};

/// The board bounces, and its pieces hop.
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

/// Pieces hop in waves along or around the ripples that the request tells.
class VFXBoardRippleHopExtension : public VFXViewExtension {
 public:
  enum class RippleType { Line, Area, Board, AffectedAreaOnly };
  static constexpr const char* CLASS_ID = "VFXBoardRippleHopExtension";
  VFXBoardRippleHopExtension() { ClassId = CLASS_ID; }
  void Describe(Fields& fields) override;
  void Play(VFXView& view, const VFXInputPtr& input) override;

  /// The name of a `RippleType`; nothing hops for any other text.
  std::string Type = "Board";
  float DelayBetweenSteps = 0.06f;
  /// One of `ElementAnimationOptions`.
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
  /// Knows the extensions by their class ids.
  static const std::shared_ptr<const BaseProfileConverter>& Converter();
};
