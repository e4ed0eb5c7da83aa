#pragma once

#include <vector>

#include "engine/widgets/Button.h"
#include "ui/map/IWorldView.h"

class LevelGroupNodeProfile;
class MainPathNodeButton;
class ShopNodeProfile;
class WorldSectionView;

/// A section's share of its world's nodes.
struct WorldSectionViewData {
  int IndexInMapList = 0;
  Handle<WorldSectionView> View;
  std::vector<std::shared_ptr<NodeProfile>> MainPathNodes;
  std::vector<std::shared_ptr<ShopNodeProfile>> ShopNodes;

  /// The main path, then the shops.
  std::vector<std::shared_ptr<NodeProfile>> GetAllNodes() const;
  bool Contains(const NodeLocation& location) const;
};

/// A piece of a world's map, with marks where its nodes go. The marks make room for the buttons.
class WorldSectionView : public Component {
 public:
  using Action = std::function<void()>;
  static constexpr const char* ClassName = "WorldSectionView";

  /// What is drawn; off while the section is out of sight.
  Handle<EngineObject> Content;
  /// In the order of the nodes. The first child of each stands where the node's friends go.
  std::vector<Handle<RectTransform>> NodePlacementTransforms, ShopNodePlacementTransforms;
  Handle<EngineObject> NodeContainer;
  /// Into the next world.
  Handle<Button> OptionalPortalButton;
  Handle<EngineObject> OptionalComingSoonSign;
  std::vector<Handle<MainPathNodeButton>> MainPathNodeButtonsInOrder;
  std::vector<Handle<ShopNodeButton>> ShopNodeButtons;

  void Describe(Fields& fields) override;

  void LoadLevels(const WorldSectionViewData& profiles, std::shared_ptr<KQWorldProfile> world,
                  UniverseProgressModule& progress, const SerializedPrefabDictionary& templates);
  void RefreshNodes(const WorldSectionViewData& profiles, std::shared_ptr<KQWorldProfile> world,
                    UniverseProgressModule& progress);

  void CheckForPortalOrComingSoonSignActive();
  void AllowPortal();
  void DisablePortal();
  bool DoesPortalExist() const { return OptionalPortalButton && _lastMainPathNode; }
  /// Shows the next world. The completion gets its view, or null.
  void EnterPortal(std::function<void(IWorldView*)> onCompletion);

  BaseNodeButton* GetButtonForNodeLocation(const NodeLocation& location) const;
  void SelectButtonForNodeLocation(const NodeLocation& location);
  void AnimateActivatedNode(const NodeLocation& location, Action onCompletion);

 private:
  BaseNodeButton* CreateAndApplyNodePositioning(const Handle<RectTransform>& placement,
                                                const std::shared_ptr<ObjectTemplate>& prefab,
                                                const RectTransform* friendMarker);
  void RemoveNodePlacementTransforms();

  OrderedMap<NodeLocation, Handle<BaseNodeButton>> _buttons;
  std::shared_ptr<NodeProfile> _lastMainPathNode;
  Subscription _portalTaps;
};
