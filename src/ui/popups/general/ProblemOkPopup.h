#pragma once

#include "engine/utilities/SerializedDictionary.h"
#include "engine/widgets/UiImage.h"
#include "presentation/popups/Popup.h"
#include "presentation/views/LocalizedRichUiText.h"

/// Explains a problem, with a single button.
class ProblemOkPopup : public Popup {
 public:
  using OkAction = std::function<void(ProblemOkPopup&)>;
  static constexpr const char* ClassName = "ProblemOkPopup";
  Handle<Button> OkayButton;
  Handle<LocalizedRichUiText> TitleText, MessageText, OkayButtonText;
  /// Optional. Picture for the problem, by the key of its title.
  Handle<UiImage> Picture;
  SerializedSpriteDictionary Pictures;

  void Describe(Fields& fields) override;
  /// The texts are keys. The button runs the action, which may leave the popup open. Without an action, it
  /// closes the popup.
  void Initialize(const std::string& titleKey, const std::string& messageKey,
                  const std::string& buttonTextKey, OkAction okAction);
};
