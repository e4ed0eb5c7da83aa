#pragma once

#include "engine/widgets/LocalizedBehavior.h"

class Label;

/// Shows a localized text in the label on its object.
class LocalizedRichUiText : public LocalizedBehavior {
 public:
  static constexpr const char* ClassName = "LocalizedRichUiText";
  /// Changes a label's text, including labels that follow the language themselves. Ignores a missing label.
  static void Show(const Handle<Label>& label, const std::string& key);

 protected:
  void OnLanguageChanged() override;
};
