#pragma once

#include "framework/content/Content.h"
#include "framework/threading/AsyncSeries.h"
#include "guidance/tutorials/TutorialSequence.h"

/// All tutorials.
class TutorialManagementDataProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "TutorialManagementDataProfile";
  static constexpr const char* ContentVariableKey = "Tutorial.Data";

  OrderedMap<std::string, std::shared_ptr<TutorialSequence>> TutorialSequencesByIdentifier;

  TutorialManagementDataProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void Describe(Fields& fields) override;
};

/// Assigns tutorials to concepts.
class TutorialManagementOptionSelectionProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "TutorialManagementOptionSelectionProfile";
  static constexpr const char* ContentVariableKey = "Tutorial.List";

  OrderedMap<std::string, std::string> TutorialSequenceIdentifiersByConceptKey;

  TutorialManagementOptionSelectionProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void Describe(Fields& fields) override;
};

/// Finds the tutorial of a concept. Main thread only.
class TutorialManagerService : public IAsyncInitializable {
 public:
  using Sequences = OrderedMap<std::string, std::shared_ptr<TutorialSequence>>;

  TutorialManagerService();
  /// Returns null if it doesn't exist.
  static TutorialManagerService* Instance();
  /// Assigns the loaded tutorials to their concepts, then calls back.
  void AsyncInitialize(std::function<void()> callback) override;

  /// Returns null if the concept has no tutorial.
  std::shared_ptr<TutorialSequence> GetSelectedTutorialSequenceByConceptKey(const std::string& idea) const;
  const Sequences& GetAllSelectedSequences() const { return _selectedSequencesByConceptKey; }
  /// Leaves out the concepts of `GetAllShopFeatureRelatedTutorials` while the shops are disabled.
  static std::vector<std::string> GetTutorialConceptsForTriggerPoint(const std::string& triggerPoint);

  // For editors and debug panels.
  // Uses these profiles instead of the active content. Null ends the preview.
  void Preview(std::shared_ptr<const TutorialManagementDataProfile> data,
               std::shared_ptr<const TutorialManagementOptionSelectionProfile> selection);
  /// Includes tutorials that aren't assigned to a concept.
  const Sequences& GetTutorialSequencesByIdentifier() const {
    return (_previewedData ? *_previewedData : *_data).TutorialSequencesByIdentifier;
  }
  /// Replaces the tutorial of its concept.
  std::shared_ptr<TutorialSequence> EditorTutorialPreview;

 private:
  void UpdateData();

  // _selection must be declared after _data: contents are updated in the order of their creation, and
  // UpdateData runs when _selection has been updated.
  Content<TutorialManagementDataProfile> _data;
  Content<TutorialManagementOptionSelectionProfile> _selection;
  Subscription _changes;
  std::shared_ptr<const TutorialManagementDataProfile> _previewedData;
  std::shared_ptr<const TutorialManagementOptionSelectionProfile> _previewedSelection;
  Sequences _selectedSequencesByConceptKey;
  OrderedMap<std::string, std::vector<std::string>> _selectedConceptsByTriggerPoint;
};
