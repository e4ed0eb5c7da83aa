#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "framework/profiles/ExtendableProfile.h"
#include "meta/catalogue/KQMiniLevelProfile.h"
#include "meta/catalogue/NodeLocation.h"

using MiniLevelPtr = std::shared_ptr<MiniLevelProfile>;
using MiniLevelList = std::vector<MiniLevelPtr>;
/// Lets an editor create the catalogue entry of a new level. Both arguments may be empty.
using LevelCreatorAction =
    std::function<MiniLevelPtr(const std::string& uniqueId, std::shared_ptr<SessionSetup> setup)>;

/// Calls the action with each item and its index. The action may change the list.
template <class Item, class Action>
void DoOnAll(const std::vector<std::shared_ptr<Item>> items, const Action& action, bool reverse) {
  const int count = action ? static_cast<int>(items.size()) : 0;
  for (int i = 0; i < count; ++i) {
    const int index = reverse ? count - 1 - i : i;
    action(index, *items[index]);
  }
}

/// A place on the map with one or more levels. Part of its world's file. Its location is set when the
/// universe is loaded. Its levels' catalogue entries are loaded later.
class NodeProfile : public ExtendableProfile {
 public:
  // These members aren't part of the file.
  // DisplayNumber: level number shown to the player; 0 for nodes without one.
  int DisplayNumber = 0;
  int NumberId = 0;
  int AssociatedWorldId = 0;
  std::string AssociatedUniverseId;
  std::string Path;

  NodeProfile() { AppendId("node"); }

  /// Keeps the previous path if `path` is none, and the previous number if `world` or `node` is below 1.
  void AttachLocation(const std::string& universe, int world, int node,
                      const std::optional<std::string>& path);
  void AttachDisplayNumber(int number) { DisplayNumber = number; }

  virtual bool UsesDisplayNumbers() const { return true; }
  virtual std::string GetDescription() const { return ""; }
  virtual void ChangeDescription(const std::string& text) {}
  virtual std::string GetLongDescription() const { return ""; }
  virtual void ChangeLongDescription(const std::string& text) {}
  virtual std::string GetDisplayStringForUniqueId(const std::string& uniqueId) const;
  virtual std::string GetAnalyticsIdForUniqueId(const std::string& uniqueId) const;
  virtual int GetLevelLocationIndexInNode(const std::string& uniqueId) const { return 0; }

  virtual std::vector<std::string> GetUniqueIds() const { return {}; }
  /// Empty until the entries are loaded.
  virtual MiniLevelList GetConnectedLevelIds() const { return {}; }
  MiniLevelPtr GetConnectedLevelByUniqueId(const std::string& uniqueId) const;
  /// In nodes with several levels, replaces the level at this index. Index -1 appends.
  virtual void AddConnectedLevelId(MiniLevelPtr level, int index) {}
  virtual void RemoveConnectedLevelId(const std::string& uniqueId) {}
  /// Removes the loaded levels, but keeps their ids.
  virtual void DisconnectLevels() {}
  int GetIndexOfConnectedLevel(const MiniLevelProfile* level) const;
  void UpdateSessionOfLevelByUniqueId(const std::string& uniqueId, std::shared_ptr<SessionSetup> setup);
  void DoOnAllLevels(const std::function<void(int index, MiniLevelProfile& level)>& action,
                     bool reverse) const;

  /// Returns null if there is none.
  virtual const SaveVersion* GetNodeVersionByUniqueId(const std::string& uniqueId) const { return nullptr; }
  virtual void SetNodeVersionByUniqueId(const std::string& uniqueId, const SaveVersion& version) {}

  virtual std::shared_ptr<NodeProfile> Make() const;
  virtual std::shared_ptr<NodeProfile> Copy() const;
  std::string DisplayTitle() const;

 protected:
  virtual const char* KindTitle() const { return Path.empty() ? "Node" : "ShopNode"; }
};

/// A node with a single level.
class LevelNodeProfile : public NodeProfile {
 public:
  std::string LevelIdentifier;
  std::optional<SaveVersion> Version;
  MiniLevelPtr Mini;

  LevelNodeProfile() { AppendId("level"); }
  void Describe(Fields& fields) override;
  std::string GetDescription() const override { return Mini ? Mini->Description : ""; }
  void ChangeDescription(const std::string& text) override {
    if (Mini) Mini->Description = text;
  }
  std::string GetLongDescription() const override { return Mini ? Mini->LongDescription : ""; }
  void ChangeLongDescription(const std::string& text) override {
    if (Mini) Mini->LongDescription = text;
  }
  int GetLevelLocationIndexInNode(const std::string&) const override { return 1; }
  std::vector<std::string> GetUniqueIds() const override { return {LevelIdentifier}; }
  MiniLevelList GetConnectedLevelIds() const override { return Mini ? MiniLevelList{Mini} : MiniLevelList{}; }
  void AddConnectedLevelId(MiniLevelPtr level, int index) override;
  void RemoveConnectedLevelId(const std::string& uniqueId) override;
  void DisconnectLevels() override { Mini = nullptr; }
  const SaveVersion* GetNodeVersionByUniqueId(const std::string&) const override {
    return Version ? &*Version : nullptr;
  }
  void SetNodeVersionByUniqueId(const std::string&, const SaveVersion& version) override {
    Version = version;
  }
  std::shared_ptr<NodeProfile> Make() const override;
  std::shared_ptr<NodeProfile> Copy() const override;
  static std::string GenRandomId();

 protected:
  const char* KindTitle() const override { return "Level"; }
};

/// Common base of gates and shops: several levels, played in order.
class LevelGroupNodeProfile : public NodeProfile {
 public:
  std::vector<std::string> LevelIdentifiers;
  std::string Description;
  std::string TutorialID;
  /// In the order of the levels.
  std::optional<std::vector<SaveVersion>> Versions;
  MiniLevelList Levels;

  bool UsesDisplayNumbers() const override { return false; }
  /// Returns the position of the level in the node.
  std::string GetDisplayStringForUniqueId(const std::string& uniqueId) const override;
  std::string GetDescription() const override { return Description; }
  void ChangeDescription(const std::string& text) override { Description = text; }
  int GetLevelLocationIndexInNode(const std::string& uniqueId) const override;
  std::vector<std::string> GetUniqueIds() const override { return LevelIdentifiers; }
  MiniLevelList GetConnectedLevelIds() const override { return Levels; }
  void AddConnectedLevelId(MiniLevelPtr level, int index) override;
  void RemoveConnectedLevelId(const std::string& uniqueId) override;
  void DisconnectLevels() override { Levels.clear(); }
  const SaveVersion* GetNodeVersionByUniqueId(const std::string& uniqueId) const override;
  void SetNodeVersionByUniqueId(const std::string& uniqueId, const SaveVersion& version) override;

 protected:
  void DescribeLevels(Fields& fields, const char* keyOfIdentifiers);
};

/// A gate on the main path. Opened by winning or skipping its levels.
class GateNodeProfile : public LevelGroupNodeProfile {
 public:
  GateNodeProfile() { AppendId("gate"); }
  void Describe(Fields& fields) override;
  /// Based on the number of the previous level: "12.2" is the second boss after level 12.
  std::string GetAnalyticsIdForUniqueId(const std::string& uniqueId) const override;
  std::shared_ptr<NodeProfile> Make() const override;
  std::shared_ptr<NodeProfile> Copy() const override;

 protected:
  const char* KindTitle() const override { return "Gate"; }
};

/// A shop beside the path. Opened with the stars of its world.
class ShopNodeProfile : public LevelGroupNodeProfile {
 public:
  int NumberOfStarsNeededToUnlock = 0;
  // Not part of the file. `IndexInWorld` is the number of the shop's first level among all shop levels of its
  // world.
  int WorldNumber = 0;
  int IndexInWorld = 0;

  ShopNodeProfile();
  void Describe(Fields& fields) override;
  std::string GetAnalyticsIdForUniqueId(const std::string& uniqueId) const override;
  std::string GetLastLevelInShopIdentifier() const {
    return LevelIdentifiers.empty() ? "" : LevelIdentifiers.back();
  }
  static bool IsNodeLocationAShop(const NodeLocation& location);
  std::shared_ptr<NodeProfile> Make() const override;
  std::shared_ptr<NodeProfile> Copy() const override;

 protected:
  const char* KindTitle() const override { return "Shop"; }
};
