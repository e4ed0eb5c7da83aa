/*
 * Shows a tutorial with its title, its text and a row of pictures. The opener hands the id and the
 * click callback to Populate, which leaves texts and callback to the base class and then fills the
 * containers.
 */
#include "ui/popups/general/Static3PanelTutorialPopup.h"

#include "engine/resources/ObjectLink.h"
#include "engine/utilities/HelperEngine.h"
#include "presentation/popups/MissionPopups.h"

void Static3PanelTutorialPopup::Describe(Fields& fields) {
  TutorialExplanationPopup::Describe(fields);
  fields("Containers", Containers);
}

void Static3PanelTutorialPopup::Populate(const std::string& tutorialId, Action completion) {
  Explain(tutorialId, std::move(completion));
  const auto panels = GetPanels<TutorialImageContent>(tutorialId);
  // Panels and containers pair up by index, and a surplus on either side is ignored: two panels
  // with three containers leave the third untouched.
  for (size_t i = 0; i < std::min(panels.size(), Containers.size()); ++i) {
    if (panels[i] && Containers[i]) HelperEngine::MakeFromPrefab(*panels[i], Containers[i].Get(), true);
  }
}

Static3PanelTutorialPopup* MissionPopups::OpenStatic3PanelTutorialPopup(const std::string& id,
                                                                        std::function<void()> onClick) {
  return Open<Static3PanelTutorialPopup>("Static3PanelTutorialPopup", &Static3PanelTutorialPopup::Populate,
                                         id, std::move(onClick));
}
