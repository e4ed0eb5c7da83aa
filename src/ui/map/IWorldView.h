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

/// Shows one world on the map. Everything that animates runs its completion exactly once, also when there is
/// nothing to play.
class IWorldView {
 public:
  using Action = std::function<void()>;
  /// The ids of the friends who stand at a node.
  using FriendsByNode = OrderedMap<NodeLocation, std::vector<std::string>>;

  virtual ~IWorldView() = default;
  /// `nodes` holds the button of each kind of node, by its class id. Scrolls to the node in focus, if any.
  virtual void BuildWorld(std::shared_ptr<KQWorldProfile> profile, UniverseProgressModule& progress,
                          std::shared_ptr<ObjectTemplate> truck, const SerializedPrefabDictionary& nodes,
                          const NodeProfile* nodeInFocus) = 0;
  virtual void RefreshWorld(std::shared_ptr<KQWorldProfile> profile, UniverseProgressModule& progress) = 0;
  virtual void OnScrollValueChanged(Vec2 position) = 0;
  /// As if the player had tapped it.
  virtual void SelectButtonForNodeLocation(const NodeLocation& location) = 0;
  virtual void BuildTruck(const NodeLocation& location) = 0;
  /// Turns it to where it will drive.
  virtual void PrepareTruckForAnimation() = 0;
  virtual void AddFriends(const FriendsByNode& friends) = 0;
  virtual void AutoScrollToPortalArea() = 0;
  /// What a level changed on the map.
  virtual void AnimateTruckStarsShop(const MapAnimationData& info, Action onCompletion) = 0;
  virtual void PanMapToShop(ShopNodeButton* button, Action onCompletion) = 0;
  /// At once.
  virtual void PanToNode(const NodeProfile* node) = 0;
  /// Null when the world has none for it.
  virtual BaseNodeButton* GetButtonForNode(const NodeLocation& location) = 0;
};
