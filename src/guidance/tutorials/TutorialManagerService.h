#pragma once

#include "framework/content/Content.h"
#include "framework/threading/AsyncSeries.h"
#include "guidance/tutorials/TutorialSequence.h"

/// All tutorials there are.
class TutorialManagementDataProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "TutorialManagementDataProfile";
  static constexpr const char* ContentVariableKey = "Tutorial.Data";

  OrderedMap<std::string, std::shared_ptr<TutorialSequence>> TutorialSequencesByIdentifier;

  TutorialManagementDataProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void Describe(Fields& fields) override;
};

/// Which of them explains what.
class TutorialManagementOptionSelectionProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "TutorialManagementOptionSelectionProfile";
  static constexpr const char* ContentVariableKey = "Tutorial.List";

  OrderedMap<std::string, std::string> TutorialSequenceIdentifiersByConceptKey;

  TutorialManagementOptionSelectionProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void Describe(Fields& fields) override;
};

/// Knows the tutorial of each concept. Main thread only.
class TutorialManagerService : public IAsyncInitializable {
 public:
  using Sequences = OrderedMap<std::string, std::shared_ptr<TutorialSequence>>;

  TutorialManagerService();
  /// Null while there is none.
  static TutorialManagerService* Instance();
  /// Once the content is there.
  void AsyncInitialize(std::function<void()> callback) override;

  /// Null for a concept that nothing explains.
  std::shared_ptr<TutorialSequence> GetSelectedTutorialSequenceByConceptKey(const std::string& idea) const;
  const Sequences& GetAllSelectedSequences() const { return _selectedSequencesByConceptKey; }
  /// Without those about shops where there are no shops.
  static std::vector<std::string> GetTutorialConceptsForTriggerPoint(const std::string& triggerPoint);

  // For authors.
  /// Plays these in place of the content that is in effect. Null: no longer.
  void Preview(std::shared_ptr<const TutorialManagementDataProfile> data,
               std::shared_ptr<const TutorialManagementOptionSelectionProfile> selection);
  /// Also those that explain nothing yet.
  const Sequences& GetTutorialSequencesByIdentifier() const {
    return (_previewedData ? *_previewedData : *_data).TutorialSequencesByIdentifier;
  }
  /// Takes the place of the selected one of its concept.
  std::shared_ptr<TutorialSequence> EditorTutorialPreview;

 private:
  void UpdateData();

  // A change of both arrives with the second.
  Content<TutorialManagementDataProfile> _data;
  Content<TutorialManagementOptionSelectionProfile> _selection;
  Subscription _changes;
  std::shared_ptr<const TutorialManagementDataProfile> _previewedData;
  std::shared_ptr<const TutorialManagementOptionSelectionProfile> _previewedSelection;
  Sequences _selectedSequencesByConceptKey;
  OrderedMap<std::string, std::vector<std::string>> _selectedConceptsByTriggerPoint;
};
