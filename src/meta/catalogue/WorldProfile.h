#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "meta/catalogue/NodeProfile.h"

/// A part of the map: a path of nodes.
class WorldProfile : public ExtendableProfile {
 public:
  using NodePtr = std::shared_ptr<NodeProfile>;
  using NodeList = std::vector<NodePtr>;

  std::string UniqueIdentifier;
  std::string Description;
  std::string LongDescription;
  /// The main path.
  NodeList Nodes;
  // Not part of the file.
  int NumberId = 0;
  std::string AssociatedUniverseId;

  WorldProfile() { AppendId("world"); }
  void Describe(Fields& fields) override;

  void AttachLocation(const std::string& universe, int worldNumber);
  /// Assigns consecutive display numbers to the nodes and returns the last number.
  virtual int ReNumberLevels(int lastNumber);
  virtual void AttachLocationToAllNodes(const std::string& universe) {
    AttachLocationToAllMainPathNodes(universe);
  }
  void AttachLocationToAllMainPathNodes(const std::string& universe);
  /// Keeps the world's number if `worldNumber` is below 1.
  virtual void ChangeId(const std::string& universe, int worldNumber);

  virtual void AddNode(NodePtr node);
  virtual void RemoveNode(const NodeProfile* node);
  void ReplaceMainPathNodeAtIndex(NodePtr node, int index);
  NodeList GetAllMainPathNodes() const { return Nodes; }
  virtual NodeList GetAllNodes() const { return Nodes; }
  int GetNextMainPathNodeNumber() const { return static_cast<int>(Nodes.size()) + 1; }
  NodePtr GetTheFirstMainPathNode() const { return Nodes.empty() ? nullptr : Nodes.front(); }
  NodePtr GetTheLastMainPathNode() const { return Nodes.empty() ? nullptr : Nodes.back(); }
  /// Returns null if there is none.
  NodePtr FindNodeByIdAndPath(int id, const std::string& path) const;
  NodePtr GetNodeByIdAndPath(int id, const std::string& path) const { return FindNodeByIdAndPath(id, path); }
  NodePtr GetMainPathNodeById(int id) const { return FindNodeByIdAndPath(id, ""); }
  void DoOnAllNodes(const std::function<void(int index, NodeProfile& node)>& action, bool reverse) const;

  // For editors.
  NodePtr MakeDefaultNodeProfile(const LevelCreatorAction& create, const MiniLevelList& levels) const;
  std::string DisplayTitle() const;
  static std::string GenRandomId();

  virtual std::shared_ptr<WorldProfile> Make() const { return std::make_shared<WorldProfile>(); }
  virtual std::shared_ptr<WorldProfile> Copy() const;

 protected:
  void CopyNodes();
};

/// A world of this game, with a theme and shops.
class KQWorldProfile : public WorldProfile {
 public:
  std::string ThemeName;
  std::vector<std::shared_ptr<ShopNodeProfile>> Shops;

  void Describe(Fields& fields) override;
  /// Gates don't have a number.
  int ReNumberLevels(int lastNumber) override;
  void AttachLocationToAllNodes(const std::string& universe) override;
  void ChangeId(const std::string& universe, int worldNumber) override;
  void AddNode(NodePtr node) override;
  void RemoveNode(const NodeProfile* node) override;
  /// Nodes of the main path, followed by shops.
  NodeList GetAllNodes() const override;
  std::shared_ptr<ShopNodeProfile> GetShopById(int id) const;

  std::shared_ptr<GateNodeProfile> AddNewGate(const LevelCreatorAction& create, const MiniLevelList& levels);
  std::shared_ptr<ShopNodeProfile> AddNewShop(const LevelCreatorAction& create, const MiniLevelList& levels);

  std::shared_ptr<WorldProfile> Make() const override { return std::make_shared<KQWorldProfile>(); }
  std::shared_ptr<WorldProfile> Copy() const override;
};
