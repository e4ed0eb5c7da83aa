/*
 * Creates elements from registered examples and answers queries about their ids and variants.
 * `Build` expands the examples into a list of variants, then derives the id prefixes and the
 * variant ids found under each prefix. The queries search that list, so they find nothing before
 * `Build` has run. They return the registry's own elements, which callers share and must not
 * change, whereas `MakeFromSet` hands out a copy of its pick.
 */
#include "level/engine/board/CellElementFactory.h"

#include <algorithm>

#include "level/engine/board/BoardProfile.h"
#include "level/engine/profiles/ElementSet.h"
#include "level/engine/session/LevelSessionRandomManager.h"

namespace {

void AddOnce(std::vector<std::string>& list, const std::string& text) {
  if (std::find(list.begin(), list.end(), text) == list.end()) list.push_back(text);
}

}  // namespace

std::vector<std::string> ListAllIdPrefixes(const std::vector<std::string>& ids) {
  std::vector<std::string> prefixes;
  for (const std::string& id : ids) {
    // For "a_b_c" the loop adds "a" and "a_b", and the line after it adds the full id. An id
    // without "_" skips the loop.
    for (size_t end = id.find('_'); end != std::string::npos; end = id.find('_', end + 1)) {
      AddOnce(prefixes, id.substr(0, end));
    }
    AddOnce(prefixes, id);
  }
  return prefixes;
}

CellElementPtr CellElementFactory::Make(const CellElementProfile& profile) {
  CellElementPtr element = Make(profile.ClassId);
  // A null from the lookup by class id goes back to the caller without an import.
  if (element) element->ImportProfile(profile, *this);
  return element;
}

CellElementPtr CellElementFactory::Make(const CellElement& example) {
  return CreateCopiedComponent(example);
}
CellElementPtr CellElementFactory::Make(const std::string& classId) {
  // The qualified name reaches the registry of the base class. An unqualified call would pick this
  // overload again and never end.
  return ComponentFactory::Make(classId);
}
CellElementPtr CellElementFactory::MakeOfKind(const Kind& kind) {
  return ComponentFactory::Make(kind);
}

CellElementPtr CellElementFactory::MakeFromSet(const ElementSet& set) {
  const std::vector<CellElementPtr> candidates = GetAllElementsWithParentSet(set);
  if (candidates.empty()) return nullptr;
  if (candidates.size() == 1) return candidates[0]->Copy();
  return candidates[LevelSessionRandomManager::RandNumber(0, static_cast<int>(candidates.size()))]->Copy();
}

void CellElementFactory::Build() {
  _allElements.clear();
  _extensionProfiles.Clear();
  _allVariantsPerElementPrefix.Clear();
  for (const auto& [id, example] : EligibleComponents) {
    for (CellElementPtr& variant : example->BuildAllPossibleVariants())
      _allElements.push_back(std::move(variant));
    for (const auto& profile : example->RequiredExtensionProfiles())
      _extensionProfiles.Add(profile->ClassId, profile);
  }
  // Prefixes come from the ids of the registered examples, not from those of their variants.
  _allElementPrefixes = MakeAllPossibleElementIds();
  for (const std::string& prefix : _allElementPrefixes) {
    // Searches `_allElements`, so it has to follow the loop that fills it.
    _allVariantsPerElementPrefix.Set(prefix, MakeAllPossibleVariantIdsForPrefixElementId(prefix));
  }
}

std::vector<CellElementPtr> CellElementFactory::GetElementsOnLayer(const Kind& layer) const {
  std::vector<CellElementPtr> elements;
  for (const CellElementPtr& element : _allElements) {
    if (element->IsOnLayerKind(layer)) elements.push_back(element);
  }
  return elements;
}

std::vector<CellElementPtr> CellElementFactory::GetAllElementsWithPrefixElementId(
    const std::string& elementId) const {
  std::vector<CellElementPtr> elements;
  for (const CellElementPtr& element : _allElements) {
    if (element->ElementId.find(elementId) != std::string::npos) elements.push_back(element);
  }
  return elements;
}

std::vector<CellElementPtr> CellElementFactory::GetAllElementsWithParentSet(const ElementSet& set) const {
  std::vector<CellElementPtr> elements;
  std::vector<ElementOption> seen;
  for (const ElementOption& wanted : set.Options()) {
    // The text search only narrows the candidates, as it also accepts a match in the middle of an
    // id. `ContainsOption` then decides.
    for (const CellElementPtr& element : GetAllElementsWithPrefixElementId(wanted.ElementPrefixId())) {
      ElementOption option(*element);
      // Compares options, not pointers, so overlapping entries of the set list an element once and
      // don't raise its chance in `MakeFromSet`.
      if (!wanted.ContainsOption(option) || std::find(seen.begin(), seen.end(), option) != seen.end())
        continue;
      elements.push_back(element);
      seen.push_back(std::move(option));
    }
  }
  return elements;
}

std::vector<std::string> CellElementFactory::MakeAllPossibleElementIds() const {
  return ListAllIdPrefixes(EligibleComponents.Keys());
}

std::vector<std::string> CellElementFactory::MakeAllPossibleVariantIdsForPrefixElementId(
    const std::string& elementId) const {
  std::vector<std::string> ids;
  for (const CellElementPtr& element : GetAllElementsWithPrefixElementId(elementId)) {
    for (const std::string& id : element->VariantIds) AddOnce(ids, id);
  }
  return ids;
}
