#pragma once

#include "engine/widgets/LocalizedBehavior.h"

class Label;

/// Shows a localized text in the label on its object.
class LocalizedRichUiText : public LocalizedBehavior {
 public:
  static constexpr const char* ClassName = "LocalizedRichUiText";
  /// Shows the localized text in the label. If the label has a `LocalizedRichUiText`, the text follows the
  /// language. Ignores a missing label.
  static void Show(const Handle<Label>& label, const std::string& key);

 protected:
  void OnLanguageChanged() override;
};
