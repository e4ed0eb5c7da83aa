#include "presentation/views/LocalizedRichUiText.h"

#include "engine/core/EngineObject.h"
#include "engine/widgets/Label.h"
#include "framework/core/Log.h"

namespace {
const Logger logger("LocalizedRichUiText");
}

void LocalizedRichUiText::OnLanguageChanged() {
  auto* label = GetComponent<Label>();
  if (!label) return logger.Error("{} has no label for its text", Object().Path());
  // The label keeps what its template says.
  if (!LocalizationManager::Instance) {
    return logger.Warn("LocalizationManager Instance not found - OnLanguageChanged failed");
  }
  label->Text = LocalizationManager::Instance->Localize(LocalizeKey);
}
