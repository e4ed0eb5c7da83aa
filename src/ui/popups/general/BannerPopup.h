#pragma once

#include "engine/widgets/Label.h"
#include "presentation/popups/Popup.h"

/// Good news that comes, stays for a moment and goes by itself.
class BannerPopup : public Popup {
 public:
  static constexpr const char* ClassName = "BannerPopup";
  Handle<Label> OptionalStylizedText;
  float TimeToPersistAfterOpenAndBeforeClose = 1.2f;

  void Describe(Fields& fields) override;
  /// Without a key it says what its template says.
  void Populate(const std::string& optionalBannerTextKey, Action onCloseCompletion);
  void DidOpen() override;
};
