/*
 * Writes localized text into labels, either through the component on the label or directly.
 * OnLanguageChanged looks up the component's key again and replaces the label's text.
 */
#include "presentation/views/LocalizedRichUiText.h"

#include "engine/core/EngineObject.h"
#include "engine/widgets/Label.h"
#include "framework/core/Log.h"

namespace {
const Logger logger("LocalizedRichUiText");
}

void LocalizedRichUiText::Show(const Handle<Label>& label, const std::string& key) {
  if (!label) return;
  if (auto* text = label->GetComponent<LocalizedRichUiText>()) return text->SetLocalizeKey(key);
  // Without the component the text is set once and doesn't follow later language changes. Without
  // localization the label stays as it is.
  if (LocalizationManager::Instance) label->Text = LocalizationManager::Instance->Localize(key);
}

void LocalizedRichUiText::OnLanguageChanged() {
  auto* label = GetComponent<Label>();
  if (!label) return logger.Error("{} has no label for its text", Object().Path());
  // Without localization, the label keeps the template's text.
  if (!LocalizationManager::Instance) {
    return logger.Warn("LocalizationManager Instance not found - OnLanguageChanged failed");
  }
  label->Text = LocalizationManager::Instance->Localize(LocalizeKey);
}
