#pragma once

#include "engine/utilities/SerializedDictionary.h"
#include "engine/widgets/UiImage.h"
#include "presentation/popups/Popup.h"
#include "presentation/views/LocalizedRichUiText.h"

/// Says what went wrong, with one button that leads on.
class ProblemOkPopup : public Popup {
 public:
  using OkAction = std::function<void(ProblemOkPopup&)>;
  static constexpr const char* ClassName = "ProblemOkPopup";
  Handle<Button> OkayButton;
  Handle<LocalizedRichUiText> TitleText, MessageText, OkayButtonText;
  /// Optional: where a problem has a picture of its own, by the key of its title.
  Handle<UiImage> Picture;
  SerializedSpriteDictionary Pictures;

  void Describe(Fields& fields) override;
  /// The texts are keys of the tables. The action has to close the popup; without one the button does.
  void Initialize(const std::string& titleKey, const std::string& messageKey,
                  const std::string& buttonTextKey, OkAction okAction);
};
