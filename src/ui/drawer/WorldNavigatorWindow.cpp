/*
 * Builds the list of worlds and switches the map to the one the player picks. Refresh turns the
 * universe and the player's progress into one data entry per world, and the list's callbacks then
 * read these entries by index. A click on a row comes back to MoveToNextWorld, which changes the
 * selection and reloads the map.
 */
#include "ui/drawer/WorldNavigatorWindow.h"

#include "context/KQConstants.h"
#include "engine/core/Engine.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/ShopProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "ui/drawer/DrawerView.h"
#include "ui/map/MapSceneController.h"

void WorldNavigatorWindow::Describe(Fields& fields) {
  fields("Scroller", Scroller, FieldRule::Required);
  fields("WorldNavigatorCell", WorldNavigatorCell, FieldRule::Required);
  fields("WorldNavigatorDisabledCell", WorldNavigatorDisabledCell, FieldRule::Required);
  fields("WorldImages", WorldImages);
  fields("FriendsHeight", FriendsHeight);
}

void WorldNavigatorWindow::Refresh() {
  _worlds.clear();
  const auto universe = Services::Need<UniverseAccessor>().GetManager().GetUniverse();
  const auto progress =
      universe ? std::dynamic_pointer_cast<SagaMapProgressProfile>(
                     Services::Need<PlayerManager>().UniverseProgressModule.GetUniverseProgress(universe->Id))
               : nullptr;
  if (progress) {
    for (const auto& world : universe->GetWorlds()) _worlds.push_back(MakeData(world, *progress));
  }
  // Also needed when there is no universe or progress, so that the list drops its old rows. It
  // must come after the rebuild, because the callbacks index into _worlds.
  Scroller->ReloadData();
}

WorldNavigatorCellData WorldNavigatorWindow::MakeData(const std::shared_ptr<WorldProfile>& world,
                                                      SagaMapProgressProfile& progress) {
  // Two positions matter: the furthest world reached decides what is unlocked, and the world shown
  // on the map decides what is selected.
  const int reached = progress.HighestNodeUnlocked->World, number = world->NumberId;
  const int shown = Services::Need<UniverseAccessor>().GetManager().GetSelector().GetWorldSelection();
  WorldNavigatorCellData data;
  data.OnClick = [this](int world) { MoveToNextWorld(world); };
  data.WorldNumberID = number;
  // Names in the main universe are localized by number, so world 3 uses "saga_world_name_3". Other
  // universes show their description, escaped so that it can't act as markup.
  data.WorldName = world->AssociatedUniverseId == KQConstants::MAIN_UNIVERSE_KEY
                       ? LocalizationManager::Instance->Localize("saga_world_name_" + std::to_string(number))
                       : TextLayout::Escape(world->Description);
  data.LevelsRange = MakeLevelsRange(*world);
  data.IsUnlocked = number <= reached;
  data.IsSelected = number == shown;
  data.IsHighestUnlockedWorld = number == reached;
  // World 1 uses picture 0. A number of 0 would wrap to a huge index and fail the bounds check
  // below.
  const size_t index = static_cast<size_t>(number - 1);
  if (data.IsUnlocked && index < WorldImages.size()) data.WorldImageSprite = WorldImages[index];
  for (const auto& node : world->GetAllNodes()) {
    const auto shop = std::dynamic_pointer_cast<ShopNodeProfile>(node);
    if (shop) data.Shops.emplace_back(shop, progress.GetShopProgress(shop.get(), false));
  }
  data.WorldStarInfo = progress.GetCompletedStarsFractionInfo(world);
  // Friends are looked up by world number alone, so other universes, which can have the same
  // numbers, are left out.
  if (world->AssociatedUniverseId == KQConstants::MAIN_UNIVERSE_KEY) {
    data.FriendsInWorld = Services::Need<PlayerFriendsManager>().GetFriendsInfoForWorldID(number);
  }
  return data;
}

// Gates at the end of a world aren't counted. If the path starts at 16 and a gate follows 30, the
// result is "16 - 30".
std::string WorldNavigatorWindow::MakeLevelsRange(const WorldProfile& world) {
  const auto isGate = [](const auto& node) { return dynamic_cast<const GateNodeProfile*>(node.get()); };
  const auto first = world.GetTheFirstMainPathNode();
  auto last = world.GetTheLastMainPathNode();
  if (!first) return "";
  const std::string start = std::to_string(first->DisplayNumber);
  // A world with a single node shows just its number, or nothing if that node is a gate.
  if (first == last) return isGate(first) ? "" : start;
  // Relies on the node before the gate having the next lower id. If there is none, the range
  // shrinks to the start number.
  if (isGate(last)) last = world.GetMainPathNodeById(last->NumberId - 1);
  return last ? fmt::format("{} - {}", start, last->DisplayNumber) : start;
}

void WorldNavigatorWindow::MoveToNextWorld(int worldNumber) {
  UniverseSelector& selector = Services::Need<UniverseAccessor>().GetManager().GetSelector();
  if (worldNumber == selector.GetWorldSelection()) return;
  // The selection has to change before the reload so that the map comes back with the new world.
  // Without a map or drawer, the selection still changes but nothing is reloaded.
  selector.SelectWorld(worldNumber);
  auto* map = GetEngine().FindComponent<MapSceneController>();
  if (!map || !map->Drawer) return;
  map->Drawer->Close();
  map->ReloadMapSceneWithTransitionAnimation(true, nullptr);
}

// Used for both the height and the cell, so that a row is measured with the same template it is
// built from.
const std::shared_ptr<ObjectTemplate>& WorldNavigatorWindow::TemplateOf(int dataIndex) const {
  return _worlds[static_cast<size_t>(dataIndex)].IsUnlocked ? WorldNavigatorCell : WorldNavigatorDisabledCell;
}

float WorldNavigatorWindow::GetCellViewSize(RecyclingList& list, int dataIndex) {
  const bool hasFriends = !_worlds[static_cast<size_t>(dataIndex)].FriendsInWorld.empty();
  // With a template height of 120 and a FriendsHeight of 40, a row is 160 high with friends and
  // 120 without.
  return list.HeightOf(TemplateOf(dataIndex)) + (hasFriends ? FriendsHeight : 0);
}

ListCell* WorldNavigatorWindow::GetCellView(RecyclingList& list, int dataIndex, int) {
  auto* cell = list.TakeCell<::WorldNavigatorCell>(TemplateOf(dataIndex));
  // Populated on every request, because a cell taken from the list may still hold another world's
  // data.
  if (cell) cell->Populate(_worlds[static_cast<size_t>(dataIndex)]);
  return cell;
}
