#pragma once

#include "level/view/content/CellElementContent.h"
#include "presentation/skeletons/SpineAnimationContent.h"

/// A rig under the id that profiles use.
struct SpineRigConnection {
  std::string Id;
  std::shared_ptr<SkeletonData> Asset;

  void Describe(Fields& fields);
};

/// How the board's elements are animated: their rigs and what the profile says of each.
class SpineAnimationCellElementContent : public SpineAnimationContent {
 public:
  static constexpr const char* ClassName = "SpineAnimationCellElementContent";
  void Describe(Fields& fields) override;

  std::shared_ptr<SkeletonData> GetRigById(const std::string& id) const;
  /// By the element's own key, else by that of the first preset that it belongs to; null when none has one.
  SpineInformationPtr GetInfoForElement(const CellElement& element);
  std::vector<std::string> GetAvailableRigNames() const override;

  std::vector<SpineRigConnection> SpineRigs;

 private:
  const std::vector<ElementSet>& GetAllPresetsIncludingElement(const ElementOption& option);
  OrderedMap<std::string, std::vector<ElementSet>> _availablePresetsByIncludedElement;
};
