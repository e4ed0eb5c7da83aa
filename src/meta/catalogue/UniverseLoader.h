#pragma once

#include <optional>
#include <string>
#include <vector>

#include "framework/core/OrderedMap.h"
#include "framework/profiles/ProfileConverter.h"
#include "meta/catalogue/UniverseProfile.h"

/// Holds the loaded universes and finds worlds, nodes and levels in them. Missing items are returned as null.
/// Owned by the universe manager.
class UniverseLoader {
 public:
  using UniversePtr = std::shared_ptr<UniverseProfile>;
  using WorldPtr = std::shared_ptr<WorldProfile>;
  using NodePtr = std::shared_ptr<NodeProfile>;
  /// Texts of files; empty for missing files.
  using TextSet = std::vector<std::optional<std::string>>;

  /// Used if no universe is given, or if the selected one doesn't exist.
  std::string DefaultUniverse;

  virtual ~UniverseLoader() = default;

  virtual UniversePtr MakeUniverseProfile() const { return std::make_shared<UniverseProfile>(); }
  // Entries are null if a text is missing or invalid. debugNames: one line per text, for log messages.
  std::vector<UniversePtr> ImportUniverseProfileSet(const TextSet& texts) const;
  virtual std::vector<WorldPtr> ImportWorldProfileSet(const TextSet& texts,
                                                      const std::string& debugNames) const;
  virtual MiniLevelList ImportMiniProfileSet(const TextSet& texts, const std::string& debugNames) const;
  UniversePtr ImportUniverseProfile(const std::string& text) const {
    return ImportUniverseProfileSet({text}).front();
  }
  WorldPtr ImportWorldProfile(const std::string& text, const std::string& debugNames) const;

  /// Parses universes without their worlds and without activating them. Leaves out invalid ones.
  std::vector<UniversePtr> ParseUniverses(const TextSet& texts) const;
  /// Replaces all active universes. Main thread only, like all other access to them.
  void UseUniverses(const std::vector<UniversePtr>& universes);
  UniversePtr GetUniverse(const std::string& id) const { return _universes.Get(id); }
  std::vector<UniversePtr> GetAllUniverses() const { return _universes.Values(); }
  /// Returns false if there is already one with this id.
  bool AddUniverse(UniversePtr universe);
  void RemoveUniverse(const UniverseProfile& universe) { _universes.Remove(universe.Id); }

  /// Null means the default universe.
  std::optional<NodeLocation> GetHighestLevelInUniverse(const UniverseProfile* universe) const;
  static std::string GetSelectedFullLevelId(const std::optional<NodeLocation>& location) {
    return location ? location->Export() : "";
  }
  NodePtr GetNodeByIndex(const NodeLocation& location) const;
  MiniLevelPtr GetMiniByIndex(const NodeLocation& location, const std::string& uniqueId) const;
  NodePtr GetNodeByLevelIdentifier(const std::string& uniqueId) const;
  /// Returns the next node on the main path, also in the next world. The last node is followed by itself.
  NodePtr GetNextNodeAfter(const NodePtr& node) const;
  /// Returns the previous node on the same path, or the last main path node of the previous world.
  NodePtr GetPreviousNode(const NodeLocation& location) const;
  /// Like `GetPreviousNode`, but skips gates and shops.
  NodePtr GetPreviousLevelNode(const NodeLocation& location) const;
  MiniLevelList GetAllMiniLevelProfiles() const;
  /// Returns the universe's first world if `location.World` is negative.
  WorldPtr GetWorldByLocation(const NodeLocation& location) const;

 private:
  OrderedMap<std::string, UniversePtr> _universes;
};

/// Reads the catalogue as this game's classes. If a file of a set of worlds or levels is missing, the whole
/// set counts as empty.
class KQUniverseLoader : public UniverseLoader {
 public:
  /// Returns the converters to be registered when the game starts.
  static ConverterList MakeConverters();
  static NodePtr CreateCustomNode(const std::string& classId);

  UniversePtr MakeUniverseProfile() const override { return std::make_shared<KQUniverseProfile>(); }
  std::vector<WorldPtr> ImportWorldProfileSet(const TextSet& texts,
                                              const std::string& debugNames) const override;
  MiniLevelList ImportMiniProfileSet(const TextSet& texts, const std::string& debugNames) const override;
};
