#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/utilities/SerializedDictionary.h"
#include "meta/catalogue/NodeLocation.h"

class BaseNodeButton;
class KQWorldProfile;
struct MapAnimationData;
class NodeProfile;
class ShopNodeButton;
class UniverseProgressModule;

/// View of a world on the map. Animations also call their completion if there is nothing to play.
class IWorldView {
 public:
  using Action = std::function<void()>;
  /// Ids of the friends at each node.
  using FriendsByNode = OrderedMap<NodeLocation, std::vector<std::string>>;

  virtual ~IWorldView() = default;
  /// nodes: a button template for each class id of nodes. nodeInFocus: the node to scroll to, or null.
  virtual void BuildWorld(std::shared_ptr<KQWorldProfile> profile, UniverseProgressModule& progress,
                          std::shared_ptr<ObjectTemplate> truck, const SerializedPrefabDictionary& nodes,
                          const NodeProfile* nodeInFocus) = 0;
  virtual void RefreshWorld(std::shared_ptr<KQWorldProfile> profile, UniverseProgressModule& progress) = 0;
  virtual void OnScrollValueChanged(Vec2 position) = 0;
  /// Acts like a tap of the player.
  virtual void SelectButtonForNodeLocation(const NodeLocation& location) = 0;
  virtual void BuildTruck(const NodeLocation& location) = 0;
  /// Turns the truck towards its next position.
  virtual void PrepareTruckForAnimation() = 0;
  virtual void AddFriends(const FriendsByNode& friends) = 0;
  virtual void AutoScrollToPortalArea() = 0;
  /// Animates the changes caused by a level.
  virtual void AnimateTruckStarsShop(const MapAnimationData& info, Action onCompletion) = 0;
  virtual void PanMapToShop(ShopNodeButton* button, Action onCompletion) = 0;
  /// Without an animation.
  virtual void PanToNode(const NodeProfile* node) = 0;
  /// Returns null if there is none in this world.
  virtual BaseNodeButton* GetButtonForNode(const NodeLocation& location) = 0;
};
