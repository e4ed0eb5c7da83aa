/*
 * Holds the nodes of a world and gives them their locations and display numbers. The main path is
 * one list, and the KQ class adds a second one for shops, which is why it overrides the methods
 * that add, remove, number, list or copy nodes. Locations are positions within a world, whereas
 * display numbers continue from one world to the next. The universe drives both: it sets the
 * world's number, then attaches the node locations, then renumbers the levels. Worlds read from a
 * file first drop entries that are null, since the other methods use nodes without checking them.
 */
#include "meta/catalogue/WorldProfile.h"

#include <algorithm>

#include "context/KQConstants.h"
#include "framework/core/Log.h"
#include "framework/values/GlobalRandomManager.h"

namespace {

const Logger logger("WorldProfile");

/// Removes invalid entries, so that the rest of the file can be used.
template <class T>
void LeaveOutMissing(std::vector<std::shared_ptr<T>>& nodes, const std::string& world) {
  // `std::erase` returns how many entries it removed, so nothing is logged for a complete list.
  if (const size_t count = std::erase(nodes, nullptr)) {
    logger.Error("entries of the world '{}' can't be read and are left out: {}", world, count);
  }
}

// Uses the id and setup of the given level at this index. If the list is too short or the entry is
// null, the level is created without a model.
MiniLevelPtr MakeLevel(const LevelCreatorAction& create, const MiniLevelList& levels, size_t index) {
  const MiniLevelPtr model = index < levels.size() ? levels[index] : nullptr;
  return model ? create(model->UniqueIdentifier, model->Setup) : create("", nullptr);
}

}  // namespace

void WorldProfile::Describe(Fields& fields) {
  ExtendableProfile::Describe(fields);
  fields("UniqueIdentifier", UniqueIdentifier);
  fields("Description", Description);
  fields("LongDescription", LongDescription);
  fields("Nodes", Nodes);
  // Only after reading, and after the identifier, which the log message needs.
  if (fields.IsReading()) LeaveOutMissing(Nodes, UniqueIdentifier);
}

// Changes only the world itself. The nodes get the new number when their locations are attached
// afterwards.
void WorldProfile::AttachLocation(const std::string& universe, int worldNumber) {
  AssociatedUniverseId = universe;
  NumberId = worldNumber;
}

// Takes the last number used so far and returns the new last one, which is passed on to the next
// world. Each node counts once, however many levels it has.
int WorldProfile::ReNumberLevels(int lastNumber) {
  for (const NodePtr& node : Nodes) node->AttachDisplayNumber(++lastNumber);
  return lastNumber;
}

void WorldProfile::AttachLocationToAllMainPathNodes(const std::string& universe) {
  int number = 0;
  for (const NodePtr& node : Nodes) node->AttachLocation(universe, NumberId, ++number, "");
}

void WorldProfile::ChangeId(const std::string& universe, int worldNumber) {
  AssociatedUniverseId = universe;
  // A number below 1, such as the -1 from `UniverseProfile::ChangeId`, leaves the world's number
  // unchanged.
  if (worldNumber >= 1) NumberId = worldNumber;
  for (const NodePtr& node : Nodes) node->AttachLocation(universe, worldNumber, 0, "");
}

void WorldProfile::AddNode(NodePtr node) {
  // Asks for the next number before the node joins the list.
  node->AttachLocation(AssociatedUniverseId, NumberId, GetNextMainPathNodeNumber(), "");
  Nodes.push_back(std::move(node));
}

void WorldProfile::RemoveNode(const NodeProfile* node) {
  std::erase_if(Nodes, [&](const NodePtr& one) { return one.get() == node; });
}

// The index starts at 0, and one out of range is ignored. The new node keeps the location it came
// with.
void WorldProfile::ReplaceMainPathNodeAtIndex(NodePtr node, int index) {
  if (index >= 0 && index < static_cast<int>(Nodes.size())) Nodes[index] = std::move(node);
}

WorldProfile::NodePtr WorldProfile::FindNodeByIdAndPath(int id, const std::string& path) const {
  for (const NodePtr& node : GetAllNodes()) {
    // The id alone isn't enough: in a KQ world, the first node of the main path and the first shop
    // are both attached with number 1 and differ in their path.
    if (node->NumberId == id && node->Path == path) return node;
  }
  return nullptr;
}

void WorldProfile::DoOnAllNodes(const std::function<void(int, NodeProfile&)>& action, bool reverse) const {
  DoOnAll(GetAllNodes(), action, reverse);
}

WorldProfile::NodePtr WorldProfile::MakeDefaultNodeProfile(const LevelCreatorAction& create,
                                                           const MiniLevelList& levels) const {
  auto node = std::make_shared<LevelNodeProfile>();
  node->AddConnectedLevelId(MakeLevel(create, levels, 0), -1);
  return node;
}

std::string WorldProfile::DisplayTitle() const {
  return "Universe " + AssociatedUniverseId + " - World " + std::to_string(NumberId);
}

std::string WorldProfile::GenRandomId() {
  return "w-" + std::to_string(GlobalRandomManager::RandNumber(0, 99999));
}

// After a copy by constructor, both worlds point to the same nodes. This gives the copy its own.
void WorldProfile::CopyNodes() {
  for (NodePtr& node : Nodes) node = node->Copy();
}

std::shared_ptr<WorldProfile> WorldProfile::Copy() const {
  auto copy = std::make_shared<WorldProfile>(*this);
  copy->CopyNodes();
  return copy;
}

void KQWorldProfile::Describe(Fields& fields) {
  WorldProfile::Describe(fields);
  fields("ThemeName", ThemeName);
  fields("Shops", Shops);
  if (fields.IsReading()) LeaveOutMissing(Shops, UniqueIdentifier);
}

int KQWorldProfile::ReNumberLevels(int lastNumber) {
  for (const NodePtr& node : Nodes) {
    const bool isGate = dynamic_cast<GateNodeProfile*>(node.get());
    // Gates show no number of their own and don't use one up: after 10, a level, a gate and a
    // level get 11, 0 and 12, and 12 is returned.
    node->AttachDisplayNumber(isGate ? 0 : ++lastNumber);
  }
  return lastNumber;
}

void KQWorldProfile::AttachLocationToAllNodes(const std::string& universe) {
  WorldProfile::AttachLocationToAllNodes(universe);
  // Shops are counted separately from the main path, starting at 1 in each world.
  int number = 0;
  for (const auto& shop : Shops)
    shop->AttachLocation(universe, NumberId, ++number, KQConstants::SHOP_PATH_KEY);
}

void KQWorldProfile::ChangeId(const std::string& universe, int worldNumber) {
  WorldProfile::ChangeId(universe, worldNumber);
  for (const auto& shop : Shops) shop->AttachLocation(universe, worldNumber, 0, std::nullopt);
}

// Sorts the node into the right list by its class. A shop gets no location here, but when
// locations are next attached to all nodes.
void KQWorldProfile::AddNode(NodePtr node) {
  if (auto shop = std::dynamic_pointer_cast<ShopNodeProfile>(node)) {
    Shops.push_back(std::move(shop));
  } else {
    WorldProfile::AddNode(std::move(node));
  }
}

// The node may be in either list, so both are searched. Only its address is compared.
void KQWorldProfile::RemoveNode(const NodeProfile* node) {
  std::erase_if(Shops, [&](const auto& one) { return one.get() == node; });
  WorldProfile::RemoveNode(node);
}

// Main path first, then shops. The list is a new one, so changing it doesn't change the world, but
// the nodes are shared.
WorldProfile::NodeList KQWorldProfile::GetAllNodes() const {
  NodeList nodes = Nodes;
  nodes.insert(nodes.end(), Shops.begin(), Shops.end());
  return nodes;
}

std::shared_ptr<ShopNodeProfile> KQWorldProfile::GetShopById(int id) const {
  for (const auto& shop : Shops) {
    if (shop->NumberId == id) return shop;
  }
  return nullptr;
}

std::shared_ptr<GateNodeProfile> KQWorldProfile::AddNewGate(const LevelCreatorAction& create,
                                                            const MiniLevelList& levels) {
  auto gate = std::make_shared<GateNodeProfile>();
  // A gate has three levels. With two given levels, the third is created without a model.
  for (size_t i = 0; i < 3; ++i) gate->AddConnectedLevelId(MakeLevel(create, levels, i), -1);
  // Added without a location or display number, which the universe's `Reorder` assigns.
  Nodes.push_back(gate);
  return gate;
}

std::shared_ptr<ShopNodeProfile> KQWorldProfile::AddNewShop(const LevelCreatorAction& create,
                                                            const MiniLevelList& levels) {
  auto shop = std::make_shared<ShopNodeProfile>();
  // A shop has two levels, filled from the given list in the same way as those of a gate.
  for (size_t i = 0; i < 2; ++i) shop->AddConnectedLevelId(MakeLevel(create, levels, i), -1);
  shop->AttachLocation(AssociatedUniverseId, NumberId, static_cast<int>(Shops.size()),
                       KQConstants::SHOP_PATH_KEY);
  Shops.push_back(shop);
  return shop;
}

// Has to be overridden, because the base method would create a plain `WorldProfile` and lose the
// theme and shops.
std::shared_ptr<WorldProfile> KQWorldProfile::Copy() const {
  auto copy = std::make_shared<KQWorldProfile>(*this);
  copy->CopyNodes();
  // `CopyNodes` only covers the main path, so the shops are replaced separately.
  for (auto& shop : copy->Shops) shop = std::make_shared<ShopNodeProfile>(*shop);
  return copy;
}
