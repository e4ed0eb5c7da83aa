/*
 * Finds spine rigs by id and the animation info for board elements. GetInfoForElement tries the
 * element's own key, then the presets that contain it; those presets are worked out once per
 * option and kept in a cache.
 */
#include "level/view/content/SpineAnimationCellElementContent.h"

#include "engine/skeleton/SkeletonData.h"
#include "level/engine/profiles/RequiredLevelDataProfile.h"

void SpineRigConnection::Describe(Fields& fields) {
  fields("Id", Id);
  fields("Asset", Asset);
}

void SpineAnimationCellElementContent::Describe(Fields& fields) {
  SpineAnimationContent::Describe(fields);
  fields("SpineRigs", SpineRigs);
}

std::shared_ptr<SkeletonData> SpineAnimationCellElementContent::GetRigById(const std::string& id) const {
  // If an id is listed twice, the first rig wins.
  const auto found = std::ranges::find(SpineRigs, id, &SpineRigConnection::Id);
  return found == SpineRigs.end() ? nullptr : found->Asset;
}

std::vector<std::string> SpineAnimationCellElementContent::GetAvailableRigNames() const {
  std::vector<std::string> names;
  for (const SpineRigConnection& rig : SpineRigs) names.push_back(rig.Id);
  return names;
}

SpineInformationPtr SpineAnimationCellElementContent::GetInfoForElement(const CellElement& element) {
  const ElementOption option(element);
  if (auto own = Info.Get(option.GetKey())) return own;
  // Several presets can contain the element; the first one with info decides, in the order of the
  // presets.
  for (const ElementSet& preset : GetAllPresetsIncludingElement(option)) {
    if (auto shared = Info.Get(preset.GetKey())) return shared;
  }
  return nullptr;
}

const std::vector<ElementSet>& SpineAnimationCellElementContent::GetAllPresetsIncludingElement(
    const ElementOption& option) {
  // Static, because the method returns a reference that must outlive the call.
  static const std::vector<ElementSet> none;
  const ContentAccessor* content = ContentAccessor::Instance();
  // Not cached: the presets aren't loaded yet.
  if (!content || !content->Data) return none;
  if (const auto* known = _availablePresetsByIncludedElement.Find(option.GetKey())) return *known;
  std::vector<ElementSet> including;
  for (const auto& [name, preset] : content->Data->ElementPresets.GetPresets()) {
    if (preset.ContainsOption(option)) including.push_back(preset);
  }
  // An empty result is stored too, so the presets aren't searched again for an element that is in
  // none.
  _availablePresetsByIncludedElement.Set(option.GetKey(), std::move(including));
  return _availablePresetsByIncludedElement.At(option.GetKey());
}
