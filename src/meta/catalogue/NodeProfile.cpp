/*
 * Gives the nodes of the map their address, their levels and the numbers for display and
 * analytics. A plain node uses its display number for both. Gates and shops contain several levels
 * and first turn a level's unique id into its position, on which their texts and versions depend.
 * `Versions` belongs to `LevelIdentifiers` by position, so the order of the ids matters. A gate
 * needs its location before its analytics ids are requested, because it looks up the preceding
 * level with it.
 */
#include "meta/catalogue/NodeProfile.h"

#include <algorithm>

#include "context/KQConstants.h"
#include "framework/values/GlobalRandomManager.h"
#include "framework/values/NormalNumberFormatter.h"
#include "meta/catalogue/UniverseAccessor.h"

// Without a path, or with a world or node of 0 or less, the current value is kept. A shop thus
// keeps the path from its constructor unless the caller passes another one.
void NodeProfile::AttachLocation(const std::string& universe, int world, int node,
                                 const std::optional<std::string>& path) {
  AssociatedUniverseId = universe;
  if (path) Path = *path;
  if (world > 0) AssociatedWorldId = world;
  if (node > 0) NumberId = node;
}

std::string NodeProfile::GetDisplayStringForUniqueId(const std::string&) const {
  return NormalNumberFormatter::DisplayInt(DisplayNumber, "n0");
}

std::string NodeProfile::GetAnalyticsIdForUniqueId(const std::string&) const {
  return NormalNumberFormatter::DisplayInt(DisplayNumber, "n0");
}

MiniLevelPtr NodeProfile::GetConnectedLevelByUniqueId(const std::string& uniqueId) const {
  for (const MiniLevelPtr& level : GetConnectedLevelIds()) {
    if (level->UniqueIdentifier == uniqueId) return level;
  }
  return nullptr;
}

// Compares addresses instead of ids, so a copy of a connected level isn't found and results in -1.
int NodeProfile::GetIndexOfConnectedLevel(const MiniLevelProfile* level) const {
  const MiniLevelList levels = GetConnectedLevelIds();
  const auto found =
      std::find_if(levels.begin(), levels.end(), [&](const MiniLevelPtr& one) { return one.get() == level; });
  return found == levels.end() ? -1 : static_cast<int>(found - levels.begin());
}

void NodeProfile::UpdateSessionOfLevelByUniqueId(const std::string& uniqueId,
                                                 std::shared_ptr<SessionSetup> setup) {
  if (const MiniLevelPtr level = GetConnectedLevelByUniqueId(uniqueId)) level->Setup = std::move(setup);
}

void NodeProfile::DoOnAllLevels(const std::function<void(int, MiniLevelProfile&)>& action,
                                bool reverse) const {
  DoOnAll(GetConnectedLevelIds(), action, reverse);
}

std::string NodeProfile::DisplayTitle() const {
  return "Universe " + AssociatedUniverseId + " - World " + std::to_string(AssociatedWorldId) + " - " +
         KindTitle() + " " + std::to_string(NumberId);
}

void LevelNodeProfile::Describe(Fields& fields) {
  NodeProfile::Describe(fields);
  fields("UniqueIdentifer", LevelIdentifier);
  fields("Version", Version, FieldRule::OmitNone);
}

// The node has a single level, so a new one replaces it and the index is ignored. The id must be
// read before the pointer is moved.
void LevelNodeProfile::AddConnectedLevelId(MiniLevelPtr level, int) {
  LevelIdentifier = level->UniqueIdentifier;
  Mini = std::move(level);
}

void LevelNodeProfile::RemoveConnectedLevelId(const std::string& uniqueId) {
  if (uniqueId != LevelIdentifier) return;
  LevelIdentifier.clear();
  Mini = nullptr;
}

std::shared_ptr<NodeProfile> LevelNodeProfile::Copy() const {
  auto copy = std::make_shared<LevelNodeProfile>(*this);
  // The copied node would otherwise share its catalogue entry with the original, and a session
  // setup assigned to one would appear in both.
  if (Mini) copy->Mini = Mini->Copy();
  return copy;
}

// Returns 8 hexadecimal digits. Nothing compares them with the ids already in use.
std::string LevelNodeProfile::GenRandomId() {
  std::string id;
  for (int i = 0; i < 8; ++i) id += "0123456789abcdef"[GlobalRandomManager::RandNumber(0, 16)];
  return id;
}

void LevelGroupNodeProfile::DescribeLevels(Fields& fields, const char* keyOfIdentifiers) {
  fields(keyOfIdentifiers, LevelIdentifiers);
  fields("Description", Description);
  fields("TutorialID", TutorialID);
  fields("Versions", Versions, FieldRule::OmitNone);
}

// The second level of a group is shown as "2". An id that isn't in the group results in the node's
// own display number.
std::string LevelGroupNodeProfile::GetDisplayStringForUniqueId(const std::string& uniqueId) const {
  const int index = GetLevelLocationIndexInNode(uniqueId);
  return index ? std::to_string(index) : NodeProfile::GetDisplayStringForUniqueId(uniqueId);
}

// Positions start at 1, so that 0 can mean "not found" and callers can test the result as a
// condition.
int LevelGroupNodeProfile::GetLevelLocationIndexInNode(const std::string& uniqueId) const {
  const auto found = std::find(LevelIdentifiers.begin(), LevelIdentifiers.end(), uniqueId);
  return found == LevelIdentifiers.end() ? 0 : static_cast<int>(found - LevelIdentifiers.begin()) + 1;
}

// An index within the known ids replaces that id; any other index, such as -1, appends the level.
// The ids may be known before their entries: with three ids and no entries, calls for 0, 1 and 2
// append one entry each. They must come in this order for the entries to match the ids.
void LevelGroupNodeProfile::AddConnectedLevelId(MiniLevelPtr level, int index) {
  const std::string& id = level->UniqueIdentifier;
  if (index >= 0 && index < static_cast<int>(LevelIdentifiers.size())) {
    LevelIdentifiers[index] = id;
    if (index < static_cast<int>(Levels.size())) {
      Levels[index] = std::move(level);
    } else {
      Levels.push_back(std::move(level));
    }
    return;
  }
  if (GetLevelLocationIndexInNode(id) == 0) LevelIdentifiers.push_back(id);
  Levels.push_back(std::move(level));
}

void LevelGroupNodeProfile::RemoveConnectedLevelId(const std::string& uniqueId) {
  const auto level = std::find_if(Levels.rbegin(), Levels.rend(),
                                  [&](const MiniLevelPtr& one) { return one->UniqueIdentifier == uniqueId; });
  if (level == Levels.rend()) return;
  // A reverse iterator's `base` is one element further on. To erase b from a, b, c, the iterator
  // must first advance to a, whose `base` is b.
  Levels.erase(std::next(level).base());
  if (const int index = GetLevelLocationIndexInNode(uniqueId)) {
    LevelIdentifiers.erase(LevelIdentifiers.begin() + index - 1);
  }
}

// The list can be absent or shorter than the ids, and both cases return null. The pointer refers
// to an element of `Versions`, so it is invalid once `SetNodeVersionByUniqueId` enlarges the list.
const SaveVersion* LevelGroupNodeProfile::GetNodeVersionByUniqueId(const std::string& uniqueId) const {
  const size_t index = GetLevelLocationIndexInNode(uniqueId);
  return Versions && index > 0 && index <= Versions->size() ? &(*Versions)[index - 1] : nullptr;
}

void LevelGroupNodeProfile::SetNodeVersionByUniqueId(const std::string& uniqueId,
                                                     const SaveVersion& version) {
  if (!Versions) Versions.emplace();
  // Gives each id a slot. If only the second of three levels gets a version, the first and third
  // have default ones, for which the getter no longer returns null.
  if (Versions->size() < LevelIdentifiers.size()) Versions->resize(LevelIdentifiers.size());
  if (const int index = GetLevelLocationIndexInNode(uniqueId)) (*Versions)[index - 1] = version;
}

void GateNodeProfile::Describe(Fields& fields) {
  NodeProfile::Describe(fields);
  DescribeLevels(fields, "UniqueIdentifiers");
}

// After level 15, the gate itself is "15" and its second level "15.2". Without a preceding level,
// or for an unknown id, the gate's own display number is used. The call names `NodeProfile`
// because the group's version would return the position in the gate.
std::string GateNodeProfile::GetAnalyticsIdForUniqueId(const std::string& uniqueId) const {
  const int index = GetLevelLocationIndexInNode(uniqueId);
  const auto previous = UniverseAccessor::GetCatalogue().GetPreviousLevelNode(NodeLocation(this));
  if (!previous || (!uniqueId.empty() && index == 0))
    return NodeProfile::GetDisplayStringForUniqueId(uniqueId);
  if (uniqueId.empty()) return NormalNumberFormatter::DisplayInt(previous->DisplayNumber, "n0");
  return std::to_string(previous->DisplayNumber) + "." + std::to_string(index);
}

// `IsNodeLocationAShop` recognises shops by this path alone.
ShopNodeProfile::ShopNodeProfile() {
  AppendId("shop");
  Path = KQConstants::SHOP_PATH_KEY;
}

void ShopNodeProfile::Describe(Fields& fields) {
  NodeProfile::Describe(fields);
  fields("NumberOfStarsNeededToUnlock", NumberOfStarsNeededToUnlock);
  DescribeLevels(fields, "LevelIdentifiers");
}

std::string ShopNodeProfile::GetAnalyticsIdForUniqueId(const std::string& uniqueId) const {
  const int index = GetLevelLocationIndexInNode(uniqueId);
  if (!index) return NodeProfile::GetDisplayStringForUniqueId(uniqueId);
  // `IndexInWorld` is the number of the shop's first level. With 4 in world 3, the second level is
  // "3.5".
  return std::to_string(WorldNumber) + "." + std::to_string(IndexInWorld + index - 1);
}

bool ShopNodeProfile::IsNodeLocationAShop(const NodeLocation& location) {
  return location.Path == KQConstants::SHOP_PATH_KEY;
}

std::shared_ptr<NodeProfile> NodeProfile::Make() const {
  return std::make_shared<NodeProfile>();
}

// Level, gate and shop nodes override `Make` and `Copy`, because these versions create a plain
// `NodeProfile` and would drop the fields of a derived type.
std::shared_ptr<NodeProfile> NodeProfile::Copy() const {
  return std::make_shared<NodeProfile>(*this);
}

std::shared_ptr<NodeProfile> LevelNodeProfile::Make() const {
  return std::make_shared<LevelNodeProfile>();
}

std::shared_ptr<NodeProfile> GateNodeProfile::Make() const {
  return std::make_shared<GateNodeProfile>();
}

std::shared_ptr<NodeProfile> GateNodeProfile::Copy() const {
  return std::make_shared<GateNodeProfile>(*this);
}

std::shared_ptr<NodeProfile> ShopNodeProfile::Make() const {
  return std::make_shared<ShopNodeProfile>();
}

std::shared_ptr<NodeProfile> ShopNodeProfile::Copy() const {
  return std::make_shared<ShopNodeProfile>(*this);
}
