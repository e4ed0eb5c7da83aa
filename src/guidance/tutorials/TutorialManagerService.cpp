/*
 * Joins two content profiles, the sequences by identifier and the choice of a sequence for each
 * concept, into two lookup tables: concept to sequence, and trigger point to concepts.
 * `UpdateData` rebuilds both from scratch on initialization, when the selection changes and when a
 * preview starts or ends. Queries then read only these tables, apart from the editor's preview
 * sequence and the filter for shops.
 */
#include "guidance/tutorials/TutorialManagerService.h"

#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "guidance/tutorials/TutorialConceptOptions.h"
#include "meta/catalogue/UniverseAccessor.h"

void TutorialManagementDataProfile::Describe(Fields& fields) {
  LiveOpsVariableProfile::Describe(fields);
  fields("TutorialSequencesByIdentifier", TutorialSequencesByIdentifier);
}

void TutorialManagementOptionSelectionProfile::Describe(Fields& fields) {
  LiveOpsVariableProfile::Describe(fields);
  fields("TutorialSequenceIdentifiersByConceptKey", TutorialSequenceIdentifiersByConceptKey);
}

TutorialManagerService* TutorialManagerService::Instance() {
  return Services::Get<TutorialManagerService>();
}

TutorialManagerService::TutorialManagerService() {
  _changes = _selection.Changed.Listen([this] { UpdateData(); });
}

void TutorialManagerService::AsyncInitialize(std::function<void()> callback) {
  UpdateData();
  SafeInvoke(callback);
}

void TutorialManagerService::Preview(
    std::shared_ptr<const TutorialManagementDataProfile> data,
    std::shared_ptr<const TutorialManagementOptionSelectionProfile> selection) {
  _previewedData = std::move(data);
  _previewedSelection = std::move(selection);
  UpdateData();
}

void TutorialManagerService::UpdateData() {
  // Data and selection fall back to the active content separately, so either one can be previewed
  // alone.
  const auto& selection = _previewedSelection ? *_previewedSelection : *_selection;
  _selectedSequencesByConceptKey.Clear();
  _selectedConceptsByTriggerPoint.Clear();
  for (const std::string& point : TutorialTriggerPoints::GetAllTriggerPoints()) {
    // Creating the lists up front fixes the set of known trigger points; `Find` below yields
    // nothing for others.
    _selectedConceptsByTriggerPoint.Set(point, {});
  }
  for (const auto& [idea, identifier] : selection.TutorialSequenceIdentifiersByConceptKey) {
    const auto sequence = GetTutorialSequencesByIdentifier().Get(identifier);
    // A concept whose identifier has no sequence stays out of both tables.
    if (!sequence) continue;
    _selectedSequencesByConceptKey.Set(idea, sequence);
    auto* concepts = _selectedConceptsByTriggerPoint.Find(sequence->TriggerPoint);
    // A sequence with an unknown trigger point can still be found by its concept, but no trigger
    // offers it.
    if (concepts) concepts->push_back(idea);
  }
}

std::shared_ptr<TutorialSequence> TutorialManagerService::GetSelectedTutorialSequenceByConceptKey(
    const std::string& idea) const {
  const bool isPreviewed = EditorTutorialPreview && EditorTutorialPreview->ConceptKey == idea;
  return isPreviewed ? EditorTutorialPreview : _selectedSequencesByConceptKey.Get(idea);
}

std::vector<std::string> TutorialManagerService::GetTutorialConceptsForTriggerPoint(
    const std::string& triggerPoint) {
  // This is a copy, so erasing shop concepts below leaves the table intact for when the shops are
  // active.
  std::vector<std::string> concepts =
      Services::Need<TutorialManagerService>()._selectedConceptsByTriggerPoint.Get(triggerPoint);
  if (Services::Need<UniverseAccessor>().AreIceCreamShopsActive()) return concepts;
  for (const std::string& idea : TutorialConceptOptions::GetAllShopFeatureRelatedTutorials()) {
    std::erase(concepts, idea);
  }
  return concepts;
}
