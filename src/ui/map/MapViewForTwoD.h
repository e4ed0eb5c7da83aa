#pragma once

#include "framework/core/Signal.h"
#include "ui/map/IWorldView.h"

class ScrollView;

/// The part of the map's scene that scrolls: makes the view of one world at a time, and passes on to it what
/// the scene wants.
class MapViewForTwoD : public Component {
 public:
  using Action = std::function<void()>;
  static constexpr const char* ClassName = "MapViewForTwoD";
  /// The key of what shows worlds without a map of their own.
  static constexpr const char* DEBUG = "debug";
  static constexpr const char* WORLD = "world_";

  Handle<::ScrollView> ScrollView;
  /// Names of templates, by world.
  SerializedStringDictionary WorldViewPaths;
  /// By the class id of the node.
  SerializedPrefabDictionary NodePrefabs;
  std::shared_ptr<ObjectTemplate> PrefabTruck;

  void Describe(Fields& fields) override;

  /// Makes the world's object in place of the last one. Throws when there isn't even the plain view.
  void InitializeObject(const std::string& worldUniverse, int worldNumber,
                        const std::function<void(const std::string& key, EngineObject& world)>& onLoad);
  void InitializeMapView(const std::string& worldType, EngineObject& worldObject,
                         std::shared_ptr<KQWorldProfile> world, UniverseProgressModule& universeProgress,
                         const NodeProfile* nodeInFocus);
  void CleanActiveWorldView();
  void RefreshMapView(std::shared_ptr<KQWorldProfile> world, UniverseProgressModule* universeProgress);

  const std::shared_ptr<KQWorldProfile>& GetWorldProfile() const { return _currentWorld; }
  /// Null before the first world.
  IWorldView* GetWorldView() const { return _activeWorldView.Get(); }

  void BuildTruck(const NodeLocation& location);
  void PrepareTruckForAnimation();
  void AddFriends(const IWorldView::FriendsByNode& friends);
  void AutoScrollToPortalArea();
  void AnimateTruckStarsShops(const MapAnimationData& info, Action onCompletion);
  /// As if the player had tapped it.
  void SelectNode(const NodeLocation& node);

 private:
  std::shared_ptr<KQWorldProfile> _currentWorld;
  Handle<IWorldView> _activeWorldView;
  Subscription _scrolling;
};
