#pragma once

#include "framework/core/Signal.h"
#include "ui/map/IWorldView.h"

class ScrollView;

/// The scrolling part of the map. Creates the view of one world at a time and passes the scene's requests to
/// it.
class MapViewForTwoD : public Component {
 public:
  using Action = std::function<void()>;
  static constexpr const char* ClassName = "MapViewForTwoD";
  /// Key of the view for worlds without their own map.
  static constexpr const char* DEBUG = "debug";
  static constexpr const char* WORLD = "world_";

  Handle<::ScrollView> ScrollView;
  /// Names of templates, by world.
  SerializedStringDictionary WorldViewPaths;
  /// By the class id of the node.
  SerializedPrefabDictionary NodePrefabs;
  std::shared_ptr<ObjectTemplate> PrefabTruck;

  void Describe(Fields& fields) override;

  /// Replaces the current world. Throws if the map has no template for the plain view.
  void InitializeObject(const std::string& worldUniverse, int worldNumber,
                        const std::function<void(const std::string& key, EngineObject& world)>& onLoad);
  void InitializeMapView(const std::string& worldType, EngineObject& worldObject,
                         std::shared_ptr<KQWorldProfile> world, UniverseProgressModule& universeProgress,
                         const NodeProfile* nodeInFocus);
  void CleanActiveWorldView();
  void RefreshMapView(std::shared_ptr<KQWorldProfile> world, UniverseProgressModule* universeProgress);

  const std::shared_ptr<KQWorldProfile>& GetWorldProfile() const { return _currentWorld; }
  /// Null before the first world was created.
  IWorldView* GetWorldView() const { return _activeWorldView.Get(); }

  void BuildTruck(const NodeLocation& location);
  void PrepareTruckForAnimation();
  void AddFriends(const IWorldView::FriendsByNode& friends);
  void AutoScrollToPortalArea();
  void AnimateTruckStarsShops(const MapAnimationData& info, Action onCompletion);
  /// Acts like a tap of the player.
  void SelectNode(const NodeLocation& node);

 private:
  std::shared_ptr<KQWorldProfile> _currentWorld;
  Handle<IWorldView> _activeWorldView;
  Subscription _scrolling;
};
