#pragma once

#include "ui/map/WorldSectionView.h"

/// Shows a world that has no map of its own: its nodes in plain sections of ten, from the bottom up.
class DebugWorldView : public Component, public IWorldView {
 public:
  using Action = std::function<void()>;
  static constexpr const char* ClassName = "DebugWorldView";
  static constexpr size_t NodesPerSection = 10;

  /// Template of a section. Its `LayoutSize` defines the height of all sections.
  std::shared_ptr<ObjectTemplate> DebugExampleSectionPrefab;
  std::shared_ptr<KQWorldProfile> Profile;
  std::vector<WorldSectionViewData> AllSectionsData;

  void Describe(Fields& fields) override;

  void BuildWorld(std::shared_ptr<KQWorldProfile> profile, UniverseProgressModule& progress,
                  std::shared_ptr<ObjectTemplate> truck, const SerializedPrefabDictionary& nodes,
                  const NodeProfile* nodeInFocus) override;
  void SelectButtonForNodeLocation(const NodeLocation& location) override;
  BaseNodeButton* GetButtonForNode(const NodeLocation&) override { return nullptr; }
  void AnimateTruckStarsShop(const MapAnimationData&, Action onCompletion) override { onCompletion(); }
  void PanMapToShop(ShopNodeButton*, Action onCompletion) override { onCompletion(); }

  // Not supported by plain worlds.
  void RefreshWorld(std::shared_ptr<KQWorldProfile>, UniverseProgressModule&) override {}
  void OnScrollValueChanged(Vec2) override {}
  void BuildTruck(const NodeLocation&) override {}
  void PrepareTruckForAnimation() override {}
  void AddFriends(const FriendsByNode&) override {}
  void AutoScrollToPortalArea() override {}
  void PanToNode(const NodeProfile*) override {}

 private:
  void BuildSectionData(const KQWorldProfile& world);
};
