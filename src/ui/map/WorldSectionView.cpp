/*
 * Builds the node buttons of one map section and afterwards keeps them and the section's exit in
 * step with the player's progress. `LoadLevels` comes first: it pairs node profiles with markers
 * by index, records each button by location, remembers the last road node and destroys the
 * markers. `RefreshNodes` then reloads those same buttons. Both finish by deciding between portal
 * and coming-soon sign, a decision that rests on the remembered road node.
 */
#include "ui/map/WorldSectionView.h"

#include "context/KQConstants.h"
#include "engine/animation/Animator.h"
#include "engine/core/Engine.h"
#include "engine/resources/ObjectLink.h"
#include "engine/utilities/HelperEngine.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/catalogue/WorldProfile.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/NodeProgressProfile.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "ui/map/MainPathNodeButton.h"
#include "ui/map/MapSceneController.h"
#include "ui/map/ShopNodeButton.h"

namespace {

const Logger logger("WorldSectionView");

// A node without connected levels yields null, because `front()` on an empty list is undefined.
std::shared_ptr<MiniLevelProfile> FirstLevel(const NodeProfile& node) {
  const MiniLevelList levels = node.GetConnectedLevelIds();
  return levels.empty() ? nullptr : levels.front();
}

// Takes over only local scale and anchored position; rotation and size stay as the prefab has
// them.
void CopyPlacement(RectTransform& rect, const RectTransform& mark) {
  rect.Object().GetTransform().SetLocalScale(mark.Object().GetTransform().LocalScale());
  rect.SetAnchoredPosition(mark.AnchoredPosition());
}

}  // namespace

// The result is a new vector that shares the profiles, so callers can change it without touching
// either list.
std::vector<std::shared_ptr<NodeProfile>> WorldSectionViewData::GetAllNodes() const {
  std::vector<std::shared_ptr<NodeProfile>> all = MainPathNodes;
  all.insert(all.end(), ShopNodes.begin(), ShopNodes.end());
  return all;
}

// Compares locations rather than pointers, so another profile object for the same node also
// matches.
bool WorldSectionViewData::Contains(const NodeLocation& location) const {
  const auto all = GetAllNodes();
  return std::any_of(all.begin(), all.end(),
                     [&](const auto& node) { return NodeLocation(node.get()) == location; });
}

void WorldSectionView::Describe(Fields& fields) {
  fields("Content", Content);
  fields("NodePlacementTransforms", NodePlacementTransforms);
  fields("ShopNodePlacementTransforms", ShopNodePlacementTransforms);
  fields("NodeContainer", NodeContainer, FieldRule::Required);
  fields("OptionalPortalButton", OptionalPortalButton);
  fields("OptionalComingSoonSign", OptionalComingSoonSign);
}

void WorldSectionView::LoadLevels(const WorldSectionViewData& profiles, std::shared_ptr<KQWorldProfile> world,
                                  UniverseProgressModule& progress,
                                  const SerializedPrefabDictionary& templates) {
  // Without a placed road button this stays null, which turns off the portal logic below.
  _lastMainPathNode = nullptr;
  // Surplus nodes or markers are ignored: 12 nodes with 10 markers give at most 10 buttons.
  for (size_t i = 0; i < std::min(profiles.MainPathNodes.size(), NodePlacementTransforms.size()); ++i) {
    const auto& node = profiles.MainPathNodes[i];
    const Handle<RectTransform>& placement = NodePlacementTransforms[i];
    // An empty marker costs only its own node a button; later nodes keep their index, so node 3
    // still uses marker 3.
    if (!placement) continue;
    const auto& marks = placement->Object().Children();
    const RectTransform* friendMarker = marks.empty() ? nullptr : marks.front()->GetRect();
    if (!friendMarker && node->AssociatedUniverseId == KQConstants::MAIN_UNIVERSE_KEY) {
      logger.Error("Missing Friends Placement on {0}", node->DisplayTitle());
    }
    // The cast gives null if the template is missing or its button is of another kind. Such a node
    // is neither registered nor remembered as the last one.
    auto* button = dynamic_cast<MainPathNodeButton*>(
        CreateAndApplyNodePositioning(placement, templates.Get(node->ClassId), friendMarker));
    if (!button) continue;
    button->LoadWithProfiles(FirstLevel(*node), world, node, progress);
    MainPathNodeButtonsInOrder.push_back(button);
    _buttons.Set(NodeLocation(node.get()), Handle<BaseNodeButton>(button));
    // Ends as the last node that got a button, not the last in the profiles. If 12 nodes meet 10
    // filled markers, the tenth decides about the portal.
    _lastMainPathNode = node;
  }
  const bool hasShops = Services::Need<UniverseAccessor>().AreIceCreamShopsActive();
  // With shops switched off the count is 0, so no shop buttons appear, yet their markers are still
  // removed below.
  const size_t shops = hasShops ? std::min(profiles.ShopNodes.size(), ShopNodePlacementTransforms.size()) : 0;
  for (size_t i = 0; i < shops; ++i) {
    const auto& node = profiles.ShopNodes[i];
    auto* button = dynamic_cast<ShopNodeButton*>(
        CreateAndApplyNodePositioning(ShopNodePlacementTransforms[i], templates.Get(node->ClassId), nullptr));
    if (!button) continue;
    button->LoadWithProfiles(FirstLevel(*node), world, node, progress);
    ShopNodeButtons.push_back(button);
    _buttons.Set(NodeLocation(node.get()), Handle<BaseNodeButton>(button));
  }
  // Has to follow both loops, since the buttons copy their placement from the markers. A second
  // `LoadLevels` would find no markers and create nothing.
  RemoveNodePlacementTransforms();
  CheckForPortalOrComingSoonSignActive();
}

// Instantiates the prefab under `NodeContainer` and gives it the marker's placement. Returns null
// without a prefab or marker, or if the prefab has no node button, so callers must check the
// result.
BaseNodeButton* WorldSectionView::CreateAndApplyNodePositioning(const Handle<RectTransform>& placement,
                                                                const std::shared_ptr<ObjectTemplate>& prefab,
                                                                const RectTransform* friendMarker) {
  if (!prefab || !placement) return nullptr;
  EngineObject& made = HelperEngine::MakeFromPrefab(*prefab, NodeContainer.Get(), true);
  auto* button = made.GetComponent<BaseNodeButton>();
  if (RectTransform* rect = made.GetRect()) CopyPlacement(*rect, *placement);
  if (auto* shop = dynamic_cast<ShopNodeButton*>(button)) {
    // Shops left of the parent's origin are mirrored: a marker at X = -120 flips its shop, one at
    // 0 or 120 doesn't.
    if (placement->Object().GetTransform().LocalPosition().X < 0) shop->Flip();
  }
  auto* mainPath = dynamic_cast<MainPathNodeButton*>(button);
  // Only road buttons have a place for friends. Without a friend marker, the container keeps its
  // position from the prefab.
  if (mainPath && friendMarker && mainPath->FriendsContainer) {
    if (RectTransform* friends = mainPath->FriendsContainer->GetRect())
      CopyPlacement(*friends, *friendMarker);
  }
  return button;
}

void WorldSectionView::RemoveNodePlacementTransforms() {
  // Iterates over pointers to the two lists, so that `clear` empties the members and not copies.
  for (auto* marks : {&NodePlacementTransforms, &ShopNodePlacementTransforms}) {
    for (const auto& mark : *marks) {
      if (mark) mark->Object().Destroy();
    }
    marks->clear();
  }
}

// Creates and removes nothing; the location map and the last road node stay as `LoadLevels` left
// them. The smaller size bounds each loop, so with shops switched off the empty button list means
// no shop is touched.
void WorldSectionView::RefreshNodes(const WorldSectionViewData& profiles,
                                    std::shared_ptr<KQWorldProfile> world, UniverseProgressModule& progress) {
  const auto refresh = [&](const auto& buttons, const auto& nodes) {
    for (size_t i = 0; i < std::min(buttons.size(), nodes.size()); ++i) {
      if (buttons[i]) buttons[i]->LoadWithProfiles(FirstLevel(*nodes[i]), world, nodes[i], progress);
    }
  };
  refresh(MainPathNodeButtonsInOrder, profiles.MainPathNodes);
  refresh(ShopNodeButtons, profiles.ShopNodes);
  CheckForPortalOrComingSoonSignActive();
}

// Reads the active progress anew on each call, so it can be repeated whenever progress changes.
// Without a last road node, portal and sign keep their current state.
void WorldSectionView::CheckForPortalOrComingSoonSignActive() {
  if (!_lastMainPathNode) return;
  const KQUniverseManager& manager = Services::Need<UniverseAccessor>().GetManager();
  const auto progress =
      Services::Need<PlayerManager>().UniverseProgressModule.GetActiveSagaMapProgressProfile();
  const auto record = progress ? progress->GetNodeProgress(_lastMainPathNode.get(), false) : nullptr;
  const auto universe = Services::Need<UniverseAccessor>().GetManager().GetUniverse();
  // The sign belongs to the section whose last road node is the highest level of the universe.
  // Without a universe this is false.
  const bool isLast = universe && manager.GetLoader().GetHighestLevelInUniverse(universe.get()) ==
                                      NodeLocation(_lastMainPathNode.get());
  // Missing progress or a missing record counts as not complete, which keeps the portal closed.
  const bool isComplete = record && record->DidComplete();
  if (OptionalComingSoonSign) {
    OptionalComingSoonSign->SetActive(isLast);
    if (auto* look = OptionalComingSoonSign->GetComponent<Animator>())
      look->Play(isComplete ? "Done" : "Soon");
  }
  // A completed last node opens the portal unless the universe ends there. At the end of the
  // universe the sign plays "Done" instead, and an incomplete node leaves the portal hidden in
  // either case.
  if (isComplete && !isLast) {
    AllowPortal();
  } else {
    DisablePortal();
  }
}

void WorldSectionView::AllowPortal() {
  if (!DoesPortalExist()) return;
  OptionalPortalButton->Object().SetActive(true);
  // The subscription is kept in a member so that `DisablePortal` can end it.
  _portalTaps = OptionalPortalButton->Clicked.Listen([this] { EnterPortal(nullptr); });
}

void WorldSectionView::DisablePortal() {
  // Needs just the button, not a last road node as `DoesPortalExist` does, so the portal can be
  // hidden before any levels are loaded.
  if (!OptionalPortalButton) return;
  OptionalPortalButton->Object().SetActive(false);
  _portalTaps.Reset();
}

void WorldSectionView::EnterPortal(std::function<void(IWorldView*)> onCompletion) {
  // Replaces an empty completion with one that does nothing, so the paths below can call it
  // unconditionally.
  if (!onCompletion) onCompletion = [](IWorldView*) {};
  auto* map = GetEngine().FindComponent<MapSceneController>();
  if (!_lastMainPathNode || !map) return onCompletion(nullptr);
  KQUniverseManager& manager = Services::Need<UniverseAccessor>().GetManager();
  const auto next = manager.GetLoader().GetNextNodeAfter(_lastMainPathNode);
  // The world is selected before the reload starts, so the selection is already in place when the
  // map scene is rebuilt.
  manager.GetSelector().SelectWorld(next->AssociatedWorldId);
  // The callback holds a handle to the map and checks it again after the transition. It doesn't
  // capture this section, so it doesn't depend on the section outliving the reload.
  map->ReloadMapSceneWithTransitionAnimation(true, [map = Handle(map), onCompletion] {
    onCompletion(map && map->SagaMap ? map->SagaMap->GetWorldView() : nullptr);
  });
}

BaseNodeButton* WorldSectionView::GetButtonForNodeLocation(const NodeLocation& location) const {
  return _buttons.Get(location).Get();
}

// Runs the button's own click handler, as a tap would. A location without a button is ignored.
void WorldSectionView::SelectButtonForNodeLocation(const NodeLocation& location) {
  if (BaseNodeButton* button = GetButtonForNodeLocation(location)) button->OnClick();
}

// Without a button the completion runs at once, so a caller that waits for the animation still
// continues.
void WorldSectionView::AnimateActivatedNode(const NodeLocation& location, Action onCompletion) {
  if (BaseNodeButton* button = GetButtonForNodeLocation(location)) {
    button->AnimateActivatedNode(std::move(onCompletion));
  } else if (onCompletion) {
    onCompletion();
  }
}
