#pragma once

#include <optional>
#include <string>
#include <vector>

#include "framework/core/OrderedMap.h"
#include "framework/profiles/ProfileConverter.h"
#include "meta/catalogue/UniverseProfile.h"

/// Holds the loaded universes and finds worlds, nodes and levels in them. Owned by the universe manager. What
/// isn't there is null.
class UniverseLoader {
 public:
  using UniversePtr = std::shared_ptr<UniverseProfile>;
  using WorldPtr = std::shared_ptr<WorldProfile>;
  using NodePtr = std::shared_ptr<NodeProfile>;
  /// Files' texts; nothing for a missing file.
  using TextSet = std::vector<std::optional<std::string>>;

  /// Used when no universe is named.
  std::string DefaultUniverse;

  virtual ~UniverseLoader() = default;

  virtual UniversePtr MakeUniverseProfile() const { return std::make_shared<UniverseProfile>(); }
  // Null where a text is missing or can't be read. The names are for messages: one line for each text.
  std::vector<UniversePtr> ImportUniverseProfileSet(const TextSet& texts) const;
  virtual std::vector<WorldPtr> ImportWorldProfileSet(const TextSet& texts,
                                                      const std::string& debugNames) const;
  virtual MiniLevelList ImportMiniProfileSet(const TextSet& texts, const std::string& debugNames) const;
  UniversePtr ImportUniverseProfile(const std::string& text) const {
    return ImportUniverseProfileSet({text}).front();
  }
  WorldPtr ImportWorldProfile(const std::string& text, const std::string& debugNames) const;

  /// Aside of those in use, without their worlds. What can't be read is left out.
  std::vector<UniversePtr> ParseUniverses(const TextSet& texts) const;
  /// Takes the place of all universes in use; on the main thread, as everything that reads them.
  void UseUniverses(const std::vector<UniversePtr>& universes);
  UniversePtr GetUniverse(const std::string& id) const { return _universes.Get(id); }
  std::vector<UniversePtr> GetAllUniverses() const { return _universes.Values(); }
  /// False when one with its id is there.
  bool AddUniverse(UniversePtr universe);
  void RemoveUniverse(const UniverseProfile& universe) { _universes.Remove(universe.Id); }

  /// Of the default universe for null.
  std::optional<NodeLocation> GetHighestLevelInUniverse(const UniverseProfile* universe) const;
  static std::string GetSelectedFullLevelId(const std::optional<NodeLocation>& location) {
    return location ? location->Export() : "";
  }
  NodePtr GetNodeByIndex(const NodeLocation& location) const;
  MiniLevelPtr GetMiniByIndex(const NodeLocation& location, const std::string& uniqueId) const;
  NodePtr GetNodeByLevelIdentifier(const std::string& uniqueId) const;
  /// On the main path, also in the next world; the last node is followed by itself.
  NodePtr GetNextNodeAfter(const NodePtr& node) const;
  /// On its path, or at the end of the world before.
  NodePtr GetPreviousNode(const NodeLocation& location) const;
  /// The level node before this place on its path, across worlds; passes over gates.
  NodePtr GetPreviousLevelNode(const NodeLocation& location) const;
  MiniLevelList GetAllMiniLevelProfiles() const;
  /// The first world for a negative number.
  WorldPtr GetWorldByLocation(const NodeLocation& location) const;

 private:
  OrderedMap<std::string, UniversePtr> _universes;
};

/// Reads the catalogue's files as this game's classes. A set with a missing file counts as empty.
class KQUniverseLoader : public UniverseLoader {
 public:
  /// For start-up to register.
  static ConverterList MakeConverters();
  static NodePtr CreateCustomNode(const std::string& classId);

  UniversePtr MakeUniverseProfile() const override { return std::make_shared<KQUniverseProfile>(); }
  std::vector<WorldPtr> ImportWorldProfileSet(const TextSet& texts,
                                              const std::string& debugNames) const override;
  MiniLevelList ImportMiniProfileSet(const TextSet& texts, const std::string& debugNames) const override;
};
