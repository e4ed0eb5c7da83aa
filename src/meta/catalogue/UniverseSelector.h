#pragma once

#include <memory>
#include <optional>
#include <string>

#include "level/engine/session/LevelAdditions.h"
#include "meta/catalogue/UniverseProfile.h"

/// The level that somebody chose to play.
struct LevelSelection {
  NodeLocation Index;
  std::shared_ptr<const SessionSetup> Setup;
  /// Names the level's file.
  std::string UniqueIdentifier;
  /// Those of this play.
  std::shared_ptr<LevelAdditions> Additions;
  /// A whole level file to play instead, for previews.
  std::string Preload;
  /// May be null.
  std::shared_ptr<NodeProfile> Node;

  /// Null while the node's levels aren't loaded.
  MiniLevelPtr Mini() const { return Node ? Node->GetConnectedLevelByUniqueId(UniqueIdentifier) : nullptr; }
};

/// Keeps what the player chose: universe, world, and one level for each type of selection. No type means the
/// game's own; others serve previews. Owned by the universe manager.
class UniverseSelector {
 public:
  using Type = std::optional<std::string>;
  using SelectionPtr = std::shared_ptr<LevelSelection>;
  using AdditionsPtr = std::shared_ptr<LevelAdditions>;

  virtual ~UniverseSelector() = default;

  SelectionPtr SelectLevel(const NodeLocation& location, const std::string& uniqueId,
                           std::shared_ptr<const SessionSetup> setup, std::shared_ptr<NodeProfile> node,
                           const Type& type = {});
  SelectionPtr SelectLevel(const std::string& preload, const Type& type);
  /// Null when there is none.
  SelectionPtr GetLevelSelection(const Type& type = {}) const { return _selectedLevels.Get(KeyOf(type)); }
  /// What the level scene plays.
  SelectionPtr GetActiveLevelSelection() const { return GetLevelSelection(_overridePreviewType); }
  void RemoveLevelSelection(const Type& type = {}) { _selectedLevels.Remove(KeyOf(type)); }
  /// Every new selection of the type gets a copy of them.
  AdditionsPtr GetLevelAdditions(const Type& type = {});
  virtual AdditionsPtr MakeDefaultLevelAdditions() const { return std::make_shared<LevelAdditions>(); }

  void OverrideInGameSelection(const Type& type) { _overridePreviewType = type; }
  void ClearOverrideInGameSelection() { _overridePreviewType.reset(); }

  void SelectUniverse(const UniverseProfile* universe) { _selectedUniverse = universe ? universe->Id : ""; }
  const std::string& GetUniverseSelection() const { return _selectedUniverse; }
  void ClearUniverseSelection() { _selectedUniverse.clear(); }
  void SelectWorld(int number) { _selectedWorld = number; }
  /// -1: none.
  int GetWorldSelection() const { return _selectedWorld; }
  void ClearWorldSelection() { _selectedWorld = -1; }
  void ClearSelections();
  void LoadSelections(const UniverseSelector& other);

 private:
  static std::string KeyOf(const Type& type) { return type.value_or("selection_default"); }

  Type _overridePreviewType;
  std::string _selectedUniverse;
  int _selectedWorld = -1;
  OrderedMap<std::string, SelectionPtr> _selectedLevels;
  OrderedMap<std::string, AdditionsPtr> _selectedAdditions;
};

/// With the boosters and the like that this game's levels take along.
class KQUniverseSelector : public UniverseSelector {
 public:
  AdditionsPtr MakeDefaultLevelAdditions() const override;
};
