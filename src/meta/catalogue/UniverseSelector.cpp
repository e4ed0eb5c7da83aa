/*
 * Records what is going to be played, with one slot per type of selection. Additions are prepared
 * per type first and copied into the selection when a level is selected by location, so they have
 * to be changed before that to take effect. Selecting again replaces the slot's earlier selection.
 */
#include "meta/catalogue/UniverseSelector.h"

#include "level/rules/session/KQLevelAdditions.h"

UniverseSelector::SelectionPtr UniverseSelector::SelectLevel(const NodeLocation& location,
                                                             const std::string& uniqueId,
                                                             std::shared_ptr<const SessionSetup> setup,
                                                             std::shared_ptr<NodeProfile> node,
                                                             const Type& type) {
  auto selection = std::make_shared<LevelSelection>();
  selection->Index = location;
  selection->Setup = std::move(setup);
  selection->UniqueIdentifier = uniqueId;
  // A copy, so that changes during play don't reach the additions kept for the next selection.
  selection->Additions = GetLevelAdditions(type)->Copy();
  selection->Node = std::move(node);
  _selectedLevels.Set(KeyOf(type), selection);
  return selection;
}

// Leaves the setup, node and additions null, so users of such a selection have to check them.
UniverseSelector::SelectionPtr UniverseSelector::SelectLevel(const std::string& preload, const Type& type) {
  auto selection = std::make_shared<LevelSelection>();
  selection->Preload = preload;
  _selectedLevels.Set(KeyOf(type), selection);
  return selection;
}

UniverseSelector::AdditionsPtr UniverseSelector::GetLevelAdditions(const Type& type) {
  // A reference into the map, so the default created below is stored and later calls return the
  // same object.
  AdditionsPtr& additions = _selectedAdditions[KeyOf(type)];
  if (!additions) additions = MakeDefaultLevelAdditions();
  return additions;
}

// Keeps the override of the active type, which has its own method for clearing.
void UniverseSelector::ClearSelections() {
  _selectedUniverse.clear();
  _selectedWorld = -1;
  _selectedLevels.Clear();
  _selectedAdditions.Clear();
}

// The entries are shared pointers, so both selectors refer to the same objects until one selects
// anew.
void UniverseSelector::LoadSelections(const UniverseSelector& other) {
  _selectedUniverse = other._selectedUniverse;
  _selectedWorld = other._selectedWorld;
  _overridePreviewType = other._overridePreviewType;
  _selectedLevels = other._selectedLevels;
  _selectedAdditions = other._selectedAdditions;
}

UniverseSelector::AdditionsPtr KQUniverseSelector::MakeDefaultLevelAdditions() const {
  return std::make_shared<KQLevelAdditions>();
}
