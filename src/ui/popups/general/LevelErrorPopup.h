#pragma once

#include "engine/widgets/Label.h"
#include "presentation/popups/Popup.h"

/// Shows developers a message with details, such as the error that ended a level.
class LevelErrorPopup : public Popup {
 public:
  static constexpr const char* ClassName = "LevelErrorPopup";
  Handle<Label> ErrorMessageLbl, StackTraceLbl;

  void Describe(Fields& fields) override;
  void Initialize(const std::string& errorMessage, const std::string& stackTrace);
};
