#pragma once

#include <string>

#include "engine/widgets/Button.h"

/// A button that is heard.
class ClickyButton : public Button {
 public:
  static constexpr const char* ClassName = "ClickyButton";
  bool IsOptionalButtonStateUp = false;
  /// In place of the usual click. With both, the clicks take turns, beginning with the first.
  std::string OptionalAudioTrigger, OptionalSecondaryAudioTrigger;

  std::string GetAudioId() const;
  void HandleClick() override;
  void HandleSubmit() override;
  void Describe(Fields& fields) override;

 private:
  void PlayClick();
};

/// A toggle that is heard, and that can't be flipped twice at once.
class ClickyToggle : public Toggle {
 public:
  static constexpr const char* ClassName = "ClickyToggle";
  /// In place of the usual sounds, when it goes on and when it goes off.
  std::string OptionalAudioTrigger, OptionalSecondaryAudioTrigger;

  std::string GetAudioId() const;
  void HandleClick() override;
  void HandleSubmit() override;
  void Describe(Fields& fields) override;

 private:
  void AfterFlip(bool wasOn);
};
