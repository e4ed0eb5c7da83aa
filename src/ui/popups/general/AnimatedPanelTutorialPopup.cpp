/*
 * Adds an animated panel to the tutorial explanation popup. Populate passes the id and the
 * completion action to the inherited Explain, then looks up the panels for the same id and places
 * one under Container.
 */
#include "ui/popups/general/AnimatedPanelTutorialPopup.h"

#include "engine/resources/ObjectLink.h"
#include "engine/utilities/HelperEngine.h"
#include "presentation/popups/MissionPopups.h"

void AnimatedPanelTutorialPopup::Describe(Fields& fields) {
  TutorialExplanationPopup::Describe(fields);
  fields("Container", Container, FieldRule::Required);
}

void AnimatedPanelTutorialPopup::Populate(const std::string& tutorialId, Action completion) {
  Explain(tutorialId, std::move(completion));
  const auto panels = GetPanels<TutorialAnimatedContent>(tutorialId);
  // Only the first panel is used. If there is none, the container is left as it is.
  if (!panels.empty()) HelperEngine::MakeFromPrefab(*panels.front(), Container.Get(), true);
}

Popup* MissionPopups::OpenAnimatedPanelTutorialPopup(const std::string& id, Action onClick) {
  return Open<AnimatedPanelTutorialPopup>("TutorialAnimatedPopup", &AnimatedPanelTutorialPopup::Populate, id,
                                          std::move(onClick));
}
