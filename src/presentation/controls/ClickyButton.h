#pragma once

#include <string>

#include "engine/widgets/Button.h"

/// A button with a click sound.
class ClickyButton : public Button {
 public:
  static constexpr const char* ClassName = "ClickyButton";
  bool IsOptionalButtonStateUp = false;
  /// Audio ids that replace the standard sound. If both are set, they alternate.
  std::string OptionalAudioTrigger, OptionalSecondaryAudioTrigger;

  std::string GetAudioId() const;
  void HandleClick() override;
  void HandleSubmit() override;
  void Describe(Fields& fields) override;

 private:
  void PlayClick();
};

/// A toggle with a sound. Blocks the UI briefly after each tap, so that double taps are ignored.
class ClickyToggle : public Toggle {
 public:
  static constexpr const char* ClassName = "ClickyToggle";
  /// Audio ids that replace the standard sounds for on and off. Without the second id, the first one is used
  /// for both.
  std::string OptionalAudioTrigger, OptionalSecondaryAudioTrigger;

  std::string GetAudioId() const;
  void HandleClick() override;
  void HandleSubmit() override;
  void Describe(Fields& fields) override;

 private:
  void AfterFlip(bool wasOn);
};
