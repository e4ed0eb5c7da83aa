#pragma once

#include <vector>

#include "engine/widgets/Button.h"
#include "ui/map/IWorldView.h"

class LevelGroupNodeProfile;
class MainPathNodeButton;
class ShopNodeProfile;
class WorldSectionView;

/// The nodes of a section.
struct WorldSectionViewData {
  int IndexInMapList = 0;
  Handle<WorldSectionView> View;
  std::vector<std::shared_ptr<NodeProfile>> MainPathNodes;
  std::vector<std::shared_ptr<ShopNodeProfile>> ShopNodes;

  /// Nodes of the road, followed by the shops.
  std::vector<std::shared_ptr<NodeProfile>> GetAllNodes() const;
  bool Contains(const NodeLocation& location) const;
};

/// A section of a world's map. Its markers define the positions of the buttons and are replaced by them.
class WorldSectionView : public Component {
 public:
  using Action = std::function<void()>;
  static constexpr const char* ClassName = "WorldSectionView";

  /// Visible part; inactive while the section is off-screen.
  Handle<EngineObject> Content;
  /// Markers in the order of the nodes. The first child of a marker in NodePlacementTransforms is the
  /// position of the friends.
  std::vector<Handle<RectTransform>> NodePlacementTransforms, ShopNodePlacementTransforms;
  Handle<EngineObject> NodeContainer;
  /// Leads to the next world.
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
  /// Shows the next world. The completion receives its view, or null.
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
