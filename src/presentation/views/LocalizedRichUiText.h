#pragma once

#include "engine/widgets/LocalizedBehavior.h"

/// Shows a text of the tables in the label of its object.
class LocalizedRichUiText : public LocalizedBehavior {
 public:
  static constexpr const char* ClassName = "LocalizedRichUiText";

 protected:
  void OnLanguageChanged() override;
};
