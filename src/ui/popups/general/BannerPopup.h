#pragma once

#include "engine/widgets/Label.h"
#include "presentation/popups/Popup.h"

/// A message that disappears automatically.
class BannerPopup : public Popup {
 public:
  static constexpr const char* ClassName = "BannerPopup";
  Handle<Label> OptionalStylizedText;
  float TimeToPersistAfterOpenAndBeforeClose = 1.2f;

  void Describe(Fields& fields) override;
  /// Without a key, the text of the template is shown.
  void Populate(const std::string& optionalBannerTextKey, Action onCloseCompletion);
  void DidOpen() override;
};
