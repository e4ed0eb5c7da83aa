#pragma once

#include "level/view/content/CellElementContent.h"
#include "presentation/skeletons/SpineAnimationContent.h"

/// A rig and the id by which profiles refer to it.
struct SpineRigConnection {
  std::string Id;
  std::shared_ptr<SkeletonData> Asset;

  void Describe(Fields& fields);
};

/// Rigs and animation data of the board's elements.
class SpineAnimationCellElementContent : public SpineAnimationContent {
 public:
  static constexpr const char* ClassName = "SpineAnimationCellElementContent";
  void Describe(Fields& fields) override;

  std::shared_ptr<SkeletonData> GetRigById(const std::string& id) const;
  /// Looks for the element's own key, then for the presets that it belongs to. Null if none has data.
  SpineInformationPtr GetInfoForElement(const CellElement& element);
  std::vector<std::string> GetAvailableRigNames() const override;

  std::vector<SpineRigConnection> SpineRigs;

 private:
  const std::vector<ElementSet>& GetAllPresetsIncludingElement(const ElementOption& option);
  OrderedMap<std::string, std::vector<ElementSet>> _availablePresetsByIncludedElement;
};
