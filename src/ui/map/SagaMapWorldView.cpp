/*
 * Shows one world as a row of sections and plays the animations that follow a level or a shop.
 * BuildWorld has to come first: it shares the profile's nodes out among the sections and fills the
 * profile, shares and buttons on which the calls for friends, truck and refresh depend. A button
 * is found through the section whose share contains its location. The animations are routines that
 * wait for one another; when the truck enters the portal, the rest of the sequence passes to the
 * next world's view.
 */
#include "ui/map/SagaMapWorldView.h"

#include "context/DeviceInfo.h"
#include "engine/core/Engine.h"
#include "engine/resources/ObjectLink.h"
#include "engine/utilities/HelperEngine.h"
#include "engine/widgets/ScrollView.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "framework/threading/ApplicationLifecycle.h"
#include "level/view/content/ContentAccessor.h"
#include "meta/catalogue/WorldProfile.h"
#include "meta/player/DiamondFragmentInventoryModule.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/ClientSessionData.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/RewardPopups.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "presentation/views/ThemePicture.h"
#include "ui/drawer/DrawerView.h"
#include "ui/drawer/NavigatorView.h"
#include "ui/map/DiamondFragmentToInventoryAnimatedBehavior.h"
#include "ui/map/MainPathNodeButton.h"
#include "ui/map/MapVFXContent.h"
#include "ui/map/ShopNodeButton.h"
#include "ui/map/TruckView.h"

namespace {

const Logger logger("SagaMapWorldView");
/// Shorter distances don't need a pan.
constexpr float ShortestPan = 0.03f;

void BlockAll() {
  BaseSceneTransitionController::BlockUi();
  if (PopupController* layer = KQPopupAccessor::Instance()) layer->Block();
}

// AnimateShopCompletion uses the pair in reverse: it lifts the block for a popup and restores it
// afterwards.
void UnblockAll() {
  BaseSceneTransitionController::UnBlockUi();
  if (PopupController* layer = KQPopupAccessor::Instance()) layer->Unblock();
}

/// Continues the sequence in the next world's view, because the original view has been destroyed.
void FinishInNextWorld(IWorldView* world, const NodeLocation& next, const IWorldView::Action& onCompletion) {
  auto* view = dynamic_cast<SagaMapWorldView*>(world);
  // No view, or one of another kind, ends the sequence without the node's animation.
  if (!view) return onCompletion();
  BaseSceneTransitionController::BlockUi();
  // Holds a copy of the completion, because the animation can end after this function has
  // returned. The block is lifted before the caller continues.
  const auto end = [onCompletion] {
    BaseSceneTransitionController::UnBlockUi();
    onCompletion();
  };
  BaseNodeButton* button = view->GetButtonForNode(next);
  if (!button) return end();
  button->AnimateActivatedNode(end);
}

}  // namespace

void SagaMapWorldView::Describe(Fields& fields) {
  fields("SectionViewList", SectionViewList);
  fields("TruckPlacement", TruckPlacement);
  fields("PanTimeMin", PanTimeMin);
  fields("PanTimeMax", PanTimeMax);
  fields("MoveToNextWorldDelay", _moveToNextWorldDelay);
}

void SagaMapWorldView::BuildWorld(std::shared_ptr<KQWorldProfile> profile, UniverseProgressModule& progress,
                                  std::shared_ptr<ObjectTemplate> truck,
                                  const SerializedPrefabDictionary& nodes, const NodeProfile* nodeInFocus) {
  Profile = std::move(profile);
  _prefabTruck = std::move(truck);
  logger.Debug("Map Loading | Will Build: {0}", ApplicationLifecycle::GetElapsed());
  // No buttons exist yet, so the painted places decide how many nodes each section gets.
  AllSectionsData = ShareNodes([](const WorldSectionView& section) {
    return std::pair(section.NodePlacementTransforms.size(), section.ShopNodePlacementTransforms.size());
  });
  size_t placed = 0;
  for (const WorldSectionViewData& data : AllSectionsData) {
    placed += data.GetAllNodes().size();
    if (!data.View) continue;
    data.View->LoadLevels(data, Profile, progress, nodes);
    const auto& buttons = data.View->MainPathNodeButtonsInOrder;
    AllMainPathNodeButtons.insert(AllMainPathNodeButtons.end(), buttons.begin(), buttons.end());
  }
  // Nodes beyond the last place get no button. For example, 20 nodes on a painting with room for
  // 18 are reported here, and the first 18 are still shown.
  if (Profile && placed < Profile->GetAllNodes().size()) {
    logger.Error("{0} has {1} levels, gates and shops, but its painting has places for {2}",
                 Profile->Description, Profile->GetAllNodes().size(), placed);
  }
  // Starts at the bottom, which is also where the map stays if there is no node to focus on.
  if (ScrollView* scroll = Scroll()) scroll->SetVerticalPosition(0);
  PanToNode(nodeInFocus);
  // Set before the pictures are shown; BuildTruck later gives the same theme to the truck.
  if (Profile) ThemeName = Profile->ThemeName;
  ThemePicture::ShowAll(Object(), ThemeName);
  logger.Debug("Map Loading | Did Build: {0}", ApplicationLifecycle::GetElapsed());
}

// Deals the nodes out in the order of the sections, each taking as many as the given function says
// it has room for. With room for 5 and 4, seven levels are split into 5 and 2. Shops are counted
// separately in the same way.
std::vector<WorldSectionViewData> SagaMapWorldView::ShareNodes(
    const std::function<std::pair<size_t, size_t>(const WorldSectionView&)>& room) const {
  std::vector<WorldSectionViewData> shares;
  if (!Profile) return shares;
  size_t node = 0, shop = 0;
  for (const auto& section : SectionViewList) {
    WorldSectionViewData share;
    share.IndexInMapList = static_cast<int>(shares.size());
    share.View = section;
    // A missing section has no room but still gets an entry, so that the indexes of the shares
    // match those of SectionViewList.
    const auto [nodes, shops] = section ? room(*section) : std::pair<size_t, size_t>();
    const auto take = [](const auto& all, size_t& next, size_t count, auto& taken) {
      // The position is a reference to the counter outside the loop, so the next section continues
      // where this one stopped. Running out of nodes just leaves the share shorter.
      for (; count > 0 && next < all.size(); --count) taken.push_back(all[next++]);
    };
    take(Profile->Nodes, node, nodes, share.MainPathNodes);
    take(Profile->Shops, shop, shops, share.ShopNodes);
    shares.push_back(std::move(share));
  }
  return shares;
}

void SagaMapWorldView::RefreshWorld(std::shared_ptr<KQWorldProfile> profile,
                                    UniverseProgressModule& progress) {
  // A refresh reuses the existing buttons, so it needs the same number of nodes and of shops as
  // before. Otherwise the world stays as it was built.
  if (!Profile || !profile || profile->Nodes.size() != Profile->Nodes.size() ||
      profile->Shops.size() != Profile->Shops.size()) {
    return;
  }
  Profile = std::move(profile);
  const auto shares = ShareNodes([](const WorldSectionView& section) {
    // Counts the buttons instead of the painted places, so that each section gets as many nodes as
    // it has buttons to update.
    return std::pair(section.MainPathNodeButtonsInOrder.size(), section.ShopNodeButtons.size());
  });
  for (const WorldSectionViewData& data : shares) {
    if (data.View) data.View->RefreshNodes(data, Profile, progress);
  }
}

ScrollView* SagaMapWorldView::Scroll() const {
  return Object().GetComponentInParent<ScrollView>();
}

float SagaMapWorldView::ScrollPosition() const {
  const ScrollView* scroll = Scroll();
  return scroll ? scroll->NormalizedPosition().Y : 0;
}

// Converts a height above the map's bottom edge into the scroll position that puts it in the
// middle of the screen. On a map of 3000 with a screen of 1000, 2000 are hidden: a height of 1500
// gives (1500 - 500) / 2000 = 0.5, and 300 is clamped to 0. A map no taller than the screen gives
// 0.
float SagaMapWorldView::GetNormalizedForBottomOfMapView(float y) const {
  const ScrollView* scroll = Scroll();
  const float screen = scroll ? scroll->GetRect()->Size().Y : 0;
  const float hidden = GetRect()->Size().Y - screen;
  return hidden > 0 ? Clamp01((y - screen / 2) / hidden) : 0;
}

float SagaMapWorldView::GetNormalizedVerticalPositionForNodeButton(const BaseNodeButton& button) const {
  // Unlike a point of the road, this gets no half height added: it is used directly as the height
  // above the bottom edge.
  const Vec3 place = GetTransform().InverseTransformPoint(button.GetTransform().Position());
  return GetNormalizedForBottomOfMapView(place.Y);
}

float SagaMapWorldView::GetNormalizedVerticalPositionForNodeProfile(const NodeProfile* node) {
  if (!node) return 0;
  // A shop is located by its button, while levels and gates are located by their number on the
  // road and need no button.
  if (dynamic_cast<const ShopNodeProfile*>(node)) {
    const BaseNodeButton* button = GetButtonForNode(NodeLocation(node));
    return button ? GetNormalizedVerticalPositionForNodeButton(*button) : 0;
  }
  if (!TruckPlacement) return 0;
  // The origin of the road is the centre of the map.
  return GetNormalizedForBottomOfMapView(TruckPlacement->GetLockPointForNode(node->NumberId).Y +
                                         GetRect()->Size().Y / 2);
}

void SagaMapWorldView::PanToNode(const NodeProfile* node) {
  ScrollView* scroll = Scroll();
  // Without a road only shops can be located. Any other node would give 0 and send the map to the
  // bottom, so the scroll position is left alone.
  if (!node || !scroll || (!TruckPlacement && !dynamic_cast<const ShopNodeProfile*>(node))) return;
  const float position = GetNormalizedVerticalPositionForNodeProfile(node);
  logger.Debug("Moving Focus to : {0} normalPos: {1}", node->DisplayTitle(), position);
  scroll->SetVerticalPosition(position);
}

void SagaMapWorldView::AutoScrollToPortalArea() {
  if (ScrollView* scroll = Scroll()) scroll->SetVerticalPosition(1);
}

void SagaMapWorldView::PanMapToScrollPosition(float target, Action onCompletion) {
  ScrollView* scroll = Scroll();
  // Completes even without a scroll view, since the routines below wait for this call.
  if (!scroll) return onCompletion();
  StartRoutine(PanMove(scroll, target, std::move(onCompletion)));
}

Routine SagaMapWorldView::PanMove(Handle<ScrollView> scroll, float target, Action onCompletion) {
  const float start = ScrollPosition(), distance = std::abs(start - target);
  if (distance > ShortestPan) {
    // The distance is a fraction of the scrollable height, so a pan over half of it takes the time
    // midway between PanTimeMin and PanTimeMax.
    const float duration = Lerp(PanTimeMin, PanTimeMax, distance);
    const double begin = GetEngine().Time().Now;
    // The last step has a part of exactly 1 and so lands on the target. The handle is tested again
    // each frame because the scroll view can be destroyed during the pan.
    for (float part = 0; part < 1 && scroll; co_await NextFrame()) {
      part = Clamp01(static_cast<float>(GetEngine().Time().Now - begin) / duration);
      // Eases in and out: a quarter of the time covers about 16% of the way, half of the time
      // covers 50%.
      scroll->SetVerticalPosition(Lerp(start, target, part * part * (3 - 2 * part)));
    }
  } else {
    logger.Debug("Cancelled map pan for too short verticalNormalizedPosition difference: {0}", distance);
  }
  // Reached after a skipped or interrupted pan too, so a waiting routine always continues.
  onCompletion();
}

void SagaMapWorldView::PanMapToShop(ShopNodeButton* button, Action onCompletion) {
  if (!button) return onCompletion();
  logger.Debug("Pan to shop with node num: {0}", button->GetNodeIndex().Node);
  PanMapToScrollPosition(GetNormalizedVerticalPositionForNodeButton(*button), std::move(onCompletion));
}

void SagaMapWorldView::OnScrollValueChanged(Vec2) {
  const ScrollView* scroll = Scroll();
  if (!scroll) return;
  const Rect seen = scroll->GetRect()->WorldRect();
  for (const auto& section : SectionViewList) {
    if (!section || !section->Content) continue;
    const Rect place = section->GetRect()->WorldRect();
    // Only the content is switched, so the section itself can still be measured. With 0 to 1000
    // visible, a section from 900 to 1700 is on and one from 1000 to 1800 is off. A section
    // without height can't be compared and stays on.
    section->Content->SetActive(place.Height <= 0 || (place.Y < seen.Top() && place.Top() > seen.Y));
  }
}

void SagaMapWorldView::AddFriends(const FriendsByNode& friends) {
  if (friends.empty() || !Profile) return;
  logger.Debug("This Uni: {0}, This World: {1}", Profile->AssociatedUniverseId, Profile->NumberId);
  for (const auto& button : AllMainPathNodeButtons) {
    if (!button || !button->FriendsContainer) continue;
    const std::vector<std::string> here = friends.Get(button->GetNodeIndex());
    if (!here.empty()) {
      logger.Debug("Found {0} Friend For Level: {1}", here.size(), button->GetNodeIndex().Export());
    }
    // Also hides the container again when a friend shown at this node has moved on.
    button->FriendsContainer->SetActive(!here.empty());
    if (button->FrontFriendImage) button->FrontFriendImage->Populate(here.empty() ? "" : here.front(), "");
    // Two friends show the second frame, three or more also the third. Only the front friend's
    // picture is filled in here.
    if (button->SecondFriendFrame) button->SecondFriendFrame->SetActive(here.size() > 1);
    if (button->ThirdFriendFrame) button->ThirdFriendFrame->SetActive(here.size() > 2);
  }
}

void SagaMapWorldView::BuildTruck(const NodeLocation& location) {
  // A location in another world has no place on this road, so no truck is built and an existing
  // one stays.
  if (!TruckPlacement || !_prefabTruck || !Profile || location.Universe != Profile->AssociatedUniverseId ||
      location.World != Profile->NumberId) {
    return;
  }
  if (_myTruck) _myTruck->Object().Destroy();
  _myTruck = HelperEngine::MakeFromPrefab(*_prefabTruck, &Object(), true).GetComponent<TruckView>();
  if (!_myTruck) return;
  // PrepareTruckForAnimation reads this location again to find the node to face.
  _myTruck->LastLocation = location;
  _myTruck->OptionalTheme = ThemeName;
  _myTruck->PlaceOnMap(*TruckPlacement, location.Node);
  const BaseNodeButton* button = GetButtonForNode(location);
  _myTruck->FaceNodeForLevel(*TruckPlacement, location.Node, button ? button->GetRect() : nullptr, false);
}

void SagaMapWorldView::PrepareTruckForAnimation() {
  if (!_myTruck || !TruckPlacement) return;
  const BaseNodeButton* button = GetButtonForNode(_myTruck->LastLocation);
  _myTruck->FaceNodeForLevel(*TruckPlacement, _myTruck->LastLocation.Node,
                             button ? button->GetRect() : nullptr, true);
}

// The result points into AllSectionsData, so it must not be kept across another BuildWorld.
const WorldSectionViewData* SagaMapWorldView::GetSectionDataContainingNode(
    const NodeLocation& location) const {
  for (const WorldSectionViewData& data : AllSectionsData) {
    if (data.Contains(location)) return &data;
  }
  return nullptr;
}

BaseNodeButton* SagaMapWorldView::GetButtonForNode(const NodeLocation& location) {
  const WorldSectionViewData* data = GetSectionDataContainingNode(location);
  // Null if no section contains the location or the section's view is gone; callers have to check.
  return data && data->View ? data->View->GetButtonForNodeLocation(location) : nullptr;
}

void SagaMapWorldView::SelectButtonForNodeLocation(const NodeLocation& location) {
  if (BaseNodeButton* button = GetButtonForNode(location)) button->OnClick();
}

void SagaMapWorldView::AnimateTruckStarsShop(const MapAnimationData& info, Action onCompletion) {
  // The routine runs over many frames and can outlive the caller's object, so it gets its own
  // copy.
  StartRoutine(AnimateReturn(std::make_shared<MapAnimationData>(info), std::move(onCompletion)));
}

// Plays the steps strictly in sequence: earned stars, the truck's move, then either the portal or
// the activation of the next node, and finally an unlocked shop. Each way out either completes or
// hands the completion on.
Routine SagaMapWorldView::AnimateReturn(std::shared_ptr<const MapAnimationData> info, Action onCompletion) {
  // A completed shop is played alone; the steps for levels are skipped.
  if (info->CompletedShop) {
    co_await AnimateShopCompletion(*info->CompletedShop);
    co_return onCompletion();
  }
  const Handle<WorldSectionView> last = SectionViewList.empty() ? nullptr : SectionViewList.back();
  // Comes before the check of the last played level, so the portal is allowed even when nothing
  // else is animated.
  if (last && info->ShouldShowEnteringPortal) last->AllowPortal();
  const auto played = Services::Need<ClientSessionData>().LastPlayedNodeLocationDuringThisSession;
  // Stars and truck need a level played in this session and in this very world. After a restart of
  // the game, for example, the sequence completes at once.
  const bool isHere = played && Profile && played->Universe == Profile->AssociatedUniverseId &&
                      played->World == Profile->NumberId && played->Path.empty() && played->Node >= 1;
  if (!isHere || !last || !last->DoesPortalExist()) co_return onCompletion();

  if (info->ShouldAnimateTruckMoving || info->ReplayedMainPathNodeWithNewAchievedStars) {
    logger.Debug("-- Begin Star Animations");
    co_await AnimateAchievedStars(*played, info->StarsJustEarned);
  }
  if (info->ShouldAnimateTruckMoving && _myTruck && TruckPlacement) {
    // Without a next location a default one is looked up, and a button that isn't found is passed
    // to the truck as null.
    const NodeLocation next = info->TruckNextLevelLocation.value_or(NodeLocation());
    const BaseNodeButton* nextButton = GetButtonForNode(next);
    logger.Debug("-- Begin Truck Animation");
    _myTruck->LastLocation = *played;
    co_await Completion([&](auto done) {
      _myTruck->DoMoveTruck(TruckPlacement, played->Node, nextButton ? nextButton->GetRect() : nullptr, done);
    });
    logger.Debug("-- Done Moving Truck");
    if (info->ShouldShowEnteringPortal) {
      logger.Debug("-- Now Entering Portal - this calls reload map...");
      co_await Seconds(_moveToNextWorldDelay);
      // Entering the portal replaces this view, so the callback captures copies and doesn't use
      // this object.
      last->EnterPortal(
          [next, onCompletion](IWorldView* world) { FinishInNextWorld(world, next, onCompletion); });
      // Ends without completing, because the portal's callback does that; a call here would
      // continue the caller twice.
      co_return;
    }
    co_await AnimateActivatedNode(next);
  }
  // Comes last because it pans the map away from the truck and the next node.
  if (info->UnlockedShop) co_await AnimateShopUnlocking(*info->UnlockedShop, info->WillShowTutorial);
  onCompletion();
}

Routine SagaMapWorldView::AnimateActivatedNode(NodeLocation location) {
  const Handle<BaseNodeButton> button = GetButtonForNode(location);
  // The routine sleeps until the button reports the end. A location without a button is skipped.
  if (button) co_await Completion([&](auto done) { button->AnimateActivatedNode(done); });
}

Routine SagaMapWorldView::AnimateAchievedStars(NodeLocation level, int starsJustEarned) {
  const Handle<BaseNodeButton> played = GetButtonForNode(level);
  auto* node = dynamic_cast<MainPathNodeButton*>(played.Get());
  for (const WorldSectionViewData& data : AllSectionsData) {
    // Without new stars the shops' counts are left as they are.
    if (!data.View || starsJustEarned < 1) continue;
    // Only shops in the level's own section count up in step with its stars, as their timing comes
    // from the level's button. Shops in other sections are updated at once. A gate or a missing
    // button also gives false, so the node isn't read below.
    const bool isWatched = data.Contains(level) && dynamic_cast<LevelNodeButton*>(node);
    for (const auto& shop : data.View->ShopNodeButtons) {
      if (!shop) continue;
      if (isWatched) {
        // No completion is passed: the shops count while the level's own stars play, and only the
        // latter are waited for.
        shop->AnimateStarIncreaseAmount(starsJustEarned, node->DelayBetweenStarsActivate, nullptr);
      } else {
        shop->UpdateStarsFraction();
      }
    }
  }
  if (node) co_await Completion([&](auto done) { node->AnimateAchievedStars(done); });
}

Routine SagaMapWorldView::AnimateShopUnlocking(NodeLocation location, bool willShowTutorial) {
  const Handle<ShopNodeButton> shop = dynamic_cast<ShopNodeButton*>(GetButtonForNode(location));
  if (!shop) co_return;
  logger.Debug("-- Begin Shop Unlocking Animation");
  // Remembered so that the map can return to where the player was looking.
  const float before = ScrollPosition();
  co_await Completion([&](auto done) { PanMapToShop(shop.Get(), done); });
  co_await Completion([&](auto done) { shop->AnimateStateChanges(done); });
  // If a tutorial will point at the shop, the map stays there.
  if (!willShowTutorial) co_await Completion([&](auto done) { PanMapToScrollPosition(before, done); });
}

// Pans to the shop, changes its state, lets the fragment fly to the inventory and shows the popup
// before the map returns to its former position. A shop without a button skips all of it.
Routine SagaMapWorldView::AnimateShopCompletion(NodeLocation location) {
  const Handle<ShopNodeButton> shop = dynamic_cast<ShopNodeButton*>(GetButtonForNode(location));
  if (!shop) co_return;
  const float before = ScrollPosition();
  co_await Completion([&](auto done) { PanMapToShop(shop.Get(), done); });
  co_await Completion([&](auto done) { shop->AnimateStateChanges(done); });
  co_await FlyFragmentToInventory(shop);
  const bool isFirstBox = !Services::Need<PlayerManager>().DiamondFragmentsModule.HasOpenedADiamondBox();
  // The player has to be able to answer the popup. Touches are blocked again afterwards, because
  // the map still has to pan back.
  UnblockAll();
  co_await Completion([&](auto done) { RewardPopups::ShowGainDiamondFragmentPopup(isFirstBox, done); });
  BlockAll();
  co_await Completion([&](auto done) { PanMapToScrollPosition(before, done); });
}

Routine SagaMapWorldView::FlyFragmentToInventory(Handle<ShopNodeButton> shop) {
  auto* drawer = GetEngine().FindComponent<DrawerView>();
  const ContentAccessor* contents = ContentAccessor::Instance();
  const MapVFXContent* effects = contents ? contents->GetContent<MapVFXContent>() : nullptr;
  const Transform* inventory = drawer ? drawer->GetIconOf(NavigatorViewOptionKeys::Inventory) : nullptr;
  // The flight is only decoration: if a part of it is missing, the shop's sequence goes on without
  // it.
  if (!inventory || !effects || !shop) co_return;
  const Handle<EngineObject> effect =
      effects->InstantiateMapVfx("DiamondFragmentToInventory", &drawer->Object());
  auto* flight = effect ? effect->GetComponent<DiamondFragmentToInventoryAnimatedBehavior>() : nullptr;
  if (!flight) co_return;
  // Shop and icon have different parents, so both ends are given as positions and not as local
  // ones.
  effect->GetTransform().SetPosition(shop->GetTransform().Position());
  flight->FinalPosition = inventory->Position();
  flight->Display(nullptr);
  // Waits for the effect's own duration, since no completion is passed to Display.
  co_await Seconds(flight->TotalAnimationDuration);
  // The handle is tested because the effect can be destroyed together with the drawer during the
  // wait.
  if (effect) effect->Destroy();
}

void SagaMapWorldView::Debug_TurnOnAllOptionalViews() {
  // Has no effect unless the device is set to show debug features.
  if (!DeviceInfo::ShowDebug()) return;
  for (const auto& button : AllMainPathNodeButtons) {
    if (!button) continue;
    button->Debug_TurnOnAllFriends();
    // Gates share this list but aren't level buttons, so they only get the friends.
    if (auto* level = dynamic_cast<LevelNodeButton*>(button.Get())) level->Debug_ForceHardMode();
  }
}
