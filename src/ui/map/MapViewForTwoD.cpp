/*
 * Keeps the view of one world at a time under the scroll view and forwards the scene's calls to
 * it. InitializeObject removes the old world, picks a template and hands the new object to its
 * callback; InitializeMapView must then receive that object, because it sets the active view and
 * builds the world. Until it has, a refresh only logs an error, an animation completes at once and
 * the other forwarded calls do nothing.
 */
#include "ui/map/MapViewForTwoD.h"

#include "context/KQConstants.h"
#include "engine/core/Engine.h"
#include "engine/resources/ObjectLink.h"
#include "engine/resources/Resources.h"
#include "engine/utilities/HelperEngine.h"
#include "engine/widgets/ScrollView.h"
#include "framework/core/Log.h"
#include "framework/threading/ApplicationLifecycle.h"
#include "meta/catalogue/WorldProfile.h"

namespace {
const Logger logger("MapViewForTwoD");
}

void MapViewForTwoD::Describe(Fields& fields) {
  fields("ScrollView", ScrollView, FieldRule::Required);
  fields("WorldViewPaths", WorldViewPaths);
  fields("NodePrefabs", NodePrefabs);
  fields("PrefabTruck", PrefabTruck);
}

void MapViewForTwoD::InitializeObject(
    const std::string& worldUniverse, int worldNumber,
    const std::function<void(const std::string& key, EngineObject& world)>& onLoad) {
  // The old world is removed before the checks, so the map stays empty if the template is missing
  // or can't be loaded.
  CleanActiveWorldView();
  std::string key = DEBUG;
  // Only the main universe has numbered keys: world 3 gives "world_3", while a world of another
  // universe keeps "debug".
  if (worldUniverse == KQConstants::MAIN_UNIVERSE_KEY) key = WORLD + std::to_string(worldNumber);
  if (!WorldViewPaths.Contains(key)) {
    logger.Warn("the map's scene names no painting for \"{0}\": the plain one is shown", key);
    key = DEBUG;
  }
  // The plain view is required even if this world has its own painting.
  if (!WorldViewPaths.Contains(DEBUG)) throw std::runtime_error("Debug World Prefab Missing");
  const auto prefab = GetEngine().GetResources().Load<ObjectTemplate>(WorldViewPaths.Get(key));
  // If the template can't be loaded, the callback isn't called at all, so a caller must not wait
  // for it.
  if (prefab) onLoad(key, HelperEngine::MakeFromPrefab(*prefab, &ScrollView->Object(), true));
}

void MapViewForTwoD::CleanActiveWorldView() {
  // Walks a local list, since destroying a child at once can change the parent's own list.
  const auto children = ScrollView->Object().Children();
  for (EngineObject* child : children) child->DestroyNow();
  _scrolling.Reset();
  _activeWorldView = nullptr;
}

void MapViewForTwoD::InitializeMapView(const std::string& worldType, EngineObject& worldObject,
                                       std::shared_ptr<KQWorldProfile> world,
                                       UniverseProgressModule& universeProgress,
                                       const NodeProfile* nodeInFocus) {
  logger.Debug("Map Loading | Start: {0}", ApplicationLifecycle::GetElapsed());
  _currentWorld = std::move(world);
  // A node of another world is passed on as null, so that the map doesn't scroll to a place that
  // belongs elsewhere.
  const bool isHere =
      nodeInFocus && _currentWorld && nodeInFocus->AssociatedWorldId == _currentWorld->NumberId;
  ScrollView->Content = worldObject.GetRect();
  _activeWorldView = worldObject.GetComponent<IWorldView>();
  if (!_activeWorldView) throw std::runtime_error(worldType + " has no view of a world");
  // Listens before the build, so that scroll changes made while building can reach the view. The
  // captured handle is tested because the view can be destroyed first.
  _scrolling = ScrollView->Changed.Listen([view = _activeWorldView](Vec2 position) {
    if (view) view->OnScrollValueChanged(position);
  });
  _activeWorldView->BuildWorld(_currentWorld, universeProgress, PrefabTruck, NodePrefabs,
                               isHere ? nodeInFocus : nullptr);
}

void MapViewForTwoD::RefreshMapView(std::shared_ptr<KQWorldProfile> world,
                                    UniverseProgressModule* universeProgress) {
  // A missing argument or view is logged and leaves the current world untouched.
  if (!universeProgress) return logger.Error("UniverseProgressModule was null during RefreshWorld");
  if (!_activeWorldView) return logger.Error("Refresh World: active world view was null");
  if (!world) return logger.Error("Refresh World: there is no world");
  _currentWorld = std::move(world);
  _activeWorldView->RefreshWorld(_currentWorld, *universeProgress);
}

void MapViewForTwoD::BuildTruck(const NodeLocation& location) {
  if (_activeWorldView) _activeWorldView->BuildTruck(location);
}
void MapViewForTwoD::PrepareTruckForAnimation() {
  if (_activeWorldView) _activeWorldView->PrepareTruckForAnimation();
}
void MapViewForTwoD::AddFriends(const IWorldView::FriendsByNode& friends) {
  if (_activeWorldView) _activeWorldView->AddFriends(friends);
}
void MapViewForTwoD::AutoScrollToPortalArea() {
  if (_activeWorldView) _activeWorldView->AutoScrollToPortalArea();
}
void MapViewForTwoD::AnimateTruckStarsShops(const MapAnimationData& info, Action onCompletion) {
  // Completes at once without a view, so that the caller's sequence goes on.
  if (!_activeWorldView) return onCompletion();
  _activeWorldView->AnimateTruckStarsShop(info, std::move(onCompletion));
}
void MapViewForTwoD::SelectNode(const NodeLocation& node) {
  if (_activeWorldView) _activeWorldView->SelectButtonForNodeLocation(node);
}
