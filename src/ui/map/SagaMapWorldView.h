#pragma once

#include <vector>

#include "ui/map/BezierMap.h"
#include "ui/map/WorldSectionView.h"

class ScrollView;
class TruckView;

/// A painted world: its sections from bottom to top, the road with the truck, and the animations after a
/// level. On the root of the world's template, whose pivot is at the bottom.
class SagaMapWorldView : public Component, public IWorldView {
 public:
  using Action = std::function<void()>;
  static constexpr const char* ClassName = "SagaMapWorldView";

  /// In the order of their nodes. The last one is at the top and contains the portal.
  std::vector<Handle<WorldSectionView>> SectionViewList;
  Handle<BezierMap> TruckPlacement;
  /// Minimum and maximum duration of a pan, in seconds.
  float PanTimeMin = 0.4f, PanTimeMax = 4;
  std::shared_ptr<KQWorldProfile> Profile;
  std::string ThemeName;
  std::vector<WorldSectionViewData> AllSectionsData;
  std::vector<Handle<MainPathNodeButton>> AllMainPathNodeButtons;

  void Describe(Fields& fields) override;

  void BuildWorld(std::shared_ptr<KQWorldProfile> profile, UniverseProgressModule& progress,
                  std::shared_ptr<ObjectTemplate> truck, const SerializedPrefabDictionary& nodes,
                  const NodeProfile* nodeInFocus) override;
  void RefreshWorld(std::shared_ptr<KQWorldProfile> profile, UniverseProgressModule& progress) override;
  void OnScrollValueChanged(Vec2 position) override;
  void SelectButtonForNodeLocation(const NodeLocation& location) override;
  void BuildTruck(const NodeLocation& location) override;
  void PrepareTruckForAnimation() override;
  void AddFriends(const FriendsByNode& friends) override;
  void AutoScrollToPortalArea() override;
  void AnimateTruckStarsShop(const MapAnimationData& info, Action onCompletion) override;
  void PanMapToShop(ShopNodeButton* button, Action onCompletion) override;
  void PanToNode(const NodeProfile* node) override;
  BaseNodeButton* GetButtonForNode(const NodeLocation& location) override;

  /// Return the scroll position that centres the node or the y coordinate: 0 at the bottom of the map, 1 at
  /// the top.
  float GetNormalizedVerticalPositionForNodeProfile(const NodeProfile* node);
  float GetNormalizedVerticalPositionForNodeButton(const BaseNodeButton& button) const;
  float GetNormalizedForBottomOfMapView(float y) const;
  void PanMapToScrollPosition(float target, Action onCompletion);
  void Debug_TurnOnAllOptionalViews();

 private:
  /// Distributes the nodes among the sections. room: returns how many nodes and shops fit into a section.
  std::vector<WorldSectionViewData> ShareNodes(
      const std::function<std::pair<size_t, size_t>(const WorldSectionView&)>& room) const;
  const WorldSectionViewData* GetSectionDataContainingNode(const NodeLocation& location) const;
  ScrollView* Scroll() const;
  float ScrollPosition() const;
  Routine PanMove(Handle<ScrollView> scroll, float target, Action onCompletion);

  // Animations after returning from a level. `AnimateReturn` runs the others.
  Routine AnimateReturn(std::shared_ptr<const MapAnimationData> info, Action onCompletion);
  Routine AnimateShopCompletion(NodeLocation location);
  Routine AnimateAchievedStars(NodeLocation level, int starsJustEarned);
  Routine AnimateActivatedNode(NodeLocation location);
  Routine AnimateShopUnlocking(NodeLocation location, bool willShowTutorial);
  Routine FlyFragmentToInventory(Handle<ShopNodeButton> shop);

  std::shared_ptr<ObjectTemplate> _prefabTruck;
  Handle<TruckView> _myTruck;
  float _moveToNextWorldDelay = 0.75f;
};
