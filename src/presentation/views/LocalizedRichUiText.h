#pragma once

#include "engine/widgets/LocalizedBehavior.h"

class Label;

/// Shows a text of the tables in the label of its object.
class LocalizedRichUiText : public LocalizedBehavior {
 public:
  static constexpr const char* ClassName = "LocalizedRichUiText";
  /// Another text for a label, which may follow the language itself. Nothing without a label.
  static void Show(const Handle<Label>& label, const std::string& key);

 protected:
  void OnLanguageChanged() override;
};
