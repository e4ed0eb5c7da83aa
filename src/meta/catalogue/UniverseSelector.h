#pragma once

#include <memory>
#include <optional>
#include <string>

#include "level/engine/session/LevelAdditions.h"
#include "meta/catalogue/UniverseProfile.h"

/// A level selected for playing.
struct LevelSelection {
  NodeLocation Index;
  std::shared_ptr<const SessionSetup> Setup;
  /// Id of the level, which is part of its file's name.
  std::string UniqueIdentifier;
  /// Additions for this play, such as boosters.
  std::shared_ptr<LevelAdditions> Additions;
  /// Text of a recording to replay, or of a level file that replaces the selected one. Usually empty.
  std::string Preload;
  /// May be null.
  std::shared_ptr<NodeProfile> Node;

  /// Null until the node's levels are loaded.
  MiniLevelPtr Mini() const { return Node ? Node->GetConnectedLevelByUniqueId(UniqueIdentifier) : nullptr; }
};

/// Stores the selected universe and world, and the selected level for each type of selection. The default
/// type is for normal play. Other types are for special cases such as replays.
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
  /// Returns null if there is none.
  SelectionPtr GetLevelSelection(const Type& type = {}) const { return _selectedLevels.Get(KeyOf(type)); }
  /// Selection used by the level scene.
  SelectionPtr GetActiveLevelSelection() const { return GetLevelSelection(_overridePreviewType); }
  void RemoveLevelSelection(const Type& type = {}) { _selectedLevels.Remove(KeyOf(type)); }
  /// Returns the additions for this type of selection. Selecting a level by its location copies them into the
  /// selection.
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

/// Creates level additions of this game's class, which can contain boosters.
class KQUniverseSelector : public UniverseSelector {
 public:
  AdditionsPtr MakeDefaultLevelAdditions() const override;
};
