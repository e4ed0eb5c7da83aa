/*
 * Keeps the ordered worlds of a universe and hands out the numbers of worlds, nodes and levels.
 * The worlds and the ids written to the file are two parallel lists, which are changed together
 * when a world is added or removed. `Reorder` derives the numbers from list positions, so they are
 * only up to date once it has run after an edit. The KQ class extends this pass to shops.
 */
#include "meta/catalogue/UniverseProfile.h"

#include <algorithm>

#include "framework/values/GlobalRandomManager.h"

void UniverseProfile::Describe(Fields& fields) {
  ExtendableProfile::Describe(fields);
  fields("InBuild", InBuild);
  fields("Id", Id);
  fields("Description", Description);
  fields("LongDescription", LongDescription);
  fields("WorldUniqueIds", WorldUniqueIds);
}

void UniverseProfile::AddWorld(WorldPtr world) {
  world->ChangeId(Id, GetNewlyCreatedWorldNumber());
  WorldUniqueIds.push_back(world->UniqueIdentifier);
  Worlds.push_back(std::move(world));
}

// Erases ids by value, but worlds by address. The remaining worlds keep their numbers until
// `Reorder` runs.
void UniverseProfile::RemoveWorld(const WorldProfile* world) {
  std::erase(WorldUniqueIds, world->UniqueIdentifier);
  std::erase_if(Worlds, [&](const WorldPtr& one) { return one.get() == world; });
}

UniverseProfile::WorldPtr UniverseProfile::GetWorldByNumber(int number) const {
  for (const WorldPtr& world : Worlds) {
    if (world->NumberId == number) return world;
  }
  return nullptr;
}

void UniverseProfile::Reorder() {
  int number = 0, level = 0;
  for (const WorldPtr& world : Worlds) {
    // Has to come first, because the nodes' locations are built from the world's own number.
    world->AttachLocation(Id, ++number);
    world->AttachLocationToAllNodes(Id);
    // Numbers run on through the worlds: if the first ends at 12, the second starts at 13.
    level = world->ReNumberLevels(level);
  }
}

void UniverseProfile::ChangeId(const std::string& id) {
  Id = id;
  // -1 lets each world keep its own number.
  for (const WorldPtr& world : Worlds) world->ChangeId(id, -1);
}

void UniverseProfile::DoOnAllWorlds(const std::function<void(int, WorldProfile&)>& action,
                                    bool reverse) const {
  DoOnAll(Worlds, action, reverse);
}

std::string UniverseProfile::GenRandomId() {
  return "u-" + std::to_string(GlobalRandomManager::RandNumber(0, 9999));
}

UniverseProfile::WorldPtr UniverseProfile::MakeDefaultWorldProfile(const LevelCreatorAction& create,
                                                                   const std::function<std::string()>& makeId,
                                                                   const MiniLevelList& levels) const {
  // The new world only becomes part of this universe when it is passed to `AddWorld`.
  WorldPtr world = MakeWorld();
  world->UniqueIdentifier = makeId();
  world->AddNode(world->MakeDefaultNodeProfile(create, levels));
  return world;
}

std::shared_ptr<UniverseProfile> UniverseProfile::Copy() const {
  auto copy = CopyShallow();
  // The shallow copy still shares its worlds with this universe, so edits would show in both
  // without this step.
  for (WorldPtr& world : copy->Worlds) world = world->Copy();
  return copy;
}

void KQUniverseProfile::Reorder() {
  UniverseProfile::Reorder();
  int worldNumber = 0;
  for (const WorldPtr& world : Worlds) {
    const auto* withShops = dynamic_cast<KQWorldProfile*>(world.get());
    if (!withShops) continue;
    ++worldNumber;
    int index = 1;
    for (const auto& shop : withShops->Shops) {
      shop->WorldNumber = worldNumber;
      shop->IndexInWorld = index;
      // Each shop takes as many indices as it has levels: shops with 2, 3 and 2 levels start at 1,
      // 3 and 6.
      index += static_cast<int>(shop->LevelIdentifiers.size());
    }
  }
}

std::shared_ptr<ShopNodeProfile> KQUniverseProfile::GetFirstShopNode() const {
  // Sorts a copy, so that the order of the universe itself stays as it is.
  std::vector<WorldPtr> worlds = Worlds;
  std::stable_sort(worlds.begin(), worlds.end(),
                   [](const WorldPtr& one, const WorldPtr& two) { return one->NumberId < two->NumberId; });
  for (const WorldPtr& world : worlds) {
    const auto* withShops = dynamic_cast<KQWorldProfile*>(world.get());
    if (withShops && !withShops->Shops.empty()) return withShops->Shops.front();
  }
  return nullptr;
}
