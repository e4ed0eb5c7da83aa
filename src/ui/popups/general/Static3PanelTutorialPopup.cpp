#include "ui/popups/general/Static3PanelTutorialPopup.h"

#include "engine/resources/ObjectLink.h"
#include "engine/utilities/HelperEngine.h"
#include "framework/core/SafeInvoke.h"
#include "level/view/content/ContentAccessor.h"
#include "level/view/content/TutorialContentPack.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/views/LocalizedRichUiText.h"

void Static3PanelTutorialPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("OkayButton", OkayButton, FieldRule::Required);
  fields("TitleLbl", TitleLbl, FieldRule::Required);
  fields("DescriptionLbl", DescriptionLbl, FieldRule::Required);
  fields("Containers", Containers);
}

void Static3PanelTutorialPopup::Populate(const std::string& tutorialId, Action completion) {
  _completion = std::move(completion);
  const std::string key = "tutorial_static-3-panel_" + tutorialId;
  LocalizedRichUiText::Show(TitleLbl, key + "_title");
  LocalizedRichUiText::Show(DescriptionLbl, key + "_description");
  const ContentAccessor* content = ContentAccessor::Instance();
  const auto* pictures = content ? content->GetContent<TutorialImageContent>() : nullptr;
  if (!pictures) return;
  const auto panels = pictures->GetObjectSet(tutorialId);
  for (size_t i = 0; i < std::min(panels.size(), Containers.size()); ++i) {
    if (panels[i] && Containers[i]) HelperEngine::MakeFromPrefab(*panels[i], Containers[i].Get(), true);
  }
}

void Static3PanelTutorialPopup::OnStart() {
  OnAnswer(OkayButton, [this] { Close(); });
}

void Static3PanelTutorialPopup::Close() {
  SafeInvoke(std::exchange(_completion, nullptr));
  Popup::Close();
}

Static3PanelTutorialPopup* KQPopupAccessor::OpenStatic3PanelTutorialPopup(const std::string& id,
                                                                          std::function<void()> onClick) {
  return Open<Static3PanelTutorialPopup>("Static3PanelTutorialPopup", &Static3PanelTutorialPopup::Populate,
                                         id, std::move(onClick));
}
