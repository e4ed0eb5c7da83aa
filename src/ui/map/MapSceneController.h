#pragma once

#include <optional>

#include "ui/map/MapViewForTwoD.h"
#include "ui/scenes/KQSceneController.h"

class BadgesHudView;
class DrawerView;
class SagaMapProgressProfile;
class UniverseProfile;

/// Controller of the map: selects and builds the world, shows the results of the last level, and updates the
/// map when something changes.
class MapSceneController : public KQSceneController {
 public:
  static constexpr const char* ClassName = "MapSceneController";

  Handle<MapViewForTwoD> SagaMap;
  Handle<DrawerView> Drawer;
  Handle<::BadgesHudView> BadgesHudView;
  /// Seconds to wait before the next level's popup.
  float DelayBeforePopupAfterTruck = 1;

  void Describe(Fields& fields) override;
  const char* GetClassName() const override { return ClassName; }

  /// Rebuilds the selected world behind the transition view without reloading the scene.
  void ReloadMapSceneWithTransitionAnimation(bool didChangeMaps, Action onCompletion);
  void BeginMapAudio();
  void StopMapAudio();
  /// Number of the visible world, or -1.
  int GetCurrentWorldNumber() const;
  void RefreshMapSceneAndShowPopups(Action onCompletion = nullptr);
  /// Shows friends at their nodes, and again after each refresh of their data.
  void RefreshFriends();

 protected:
  void OnFirstFrame() override;
  void OnDestroy() override;
  void OnFrame() override;

 private:
  /// State that triggers an update when it changes.
  struct RefreshConditions {
    bool IsWaitingToRefresh = false;
    bool DownloadsReady = false;
    bool InternetInitialized = false;
    std::optional<NodeLocation> LastNode;
    /// The visible results. A sync replaces the object; wins on this device change it in place.
    std::shared_ptr<const SagaMapProgressProfile> Results;
    void Evaluate();
  };

  /// Runs one of the following routines and calls back. If it fails, allows touches and popups again.
  Routine Guard(Routine steps, Action onCompletion = nullptr);
  Routine KickOffLoadMap();
  Routine BuildMapScene(bool didChangeMaps);
  Routine Reload(bool didChangeMaps);
  /// Plays the animations and opens the popups after the map has loaded, then allows touches.
  Routine BeginUnlockAnimationsOnMap(std::shared_ptr<const MapAnimationData> info, Action tutorial);
  void PrepareAnimationsOnMapReturn(const MapAnimationData& info, const NodeLocation& truck,
                                    const NodeLocation& focus);
  /// Opens the popups that are due. Returns whether a popup is visible or waiting.
  bool TriggerMapPopups();
  /// Allows touches and popups, but keeps `_isStarting`, so that the map isn't refreshed meanwhile.
  void UnblockInteractions();
  void AllowAllInteractions();
  void BlockAllInteractions();

  /// Returns the tutorial to start after the animations, or null.
  Action GetTutorialOnMap(const MapAnimationData& info);
  Action AttachShopTutorial(const MapAnimationData& info);
  Action AttachDeliveryTutorial();
  Routine PanAndTriggerShopIntro(NodeLocation shop);
  /// Grants the rewards of a completed delivery task and opens the delivery window.
  Routine ShowDeliveryReward();
  /// Shows the opened but unclaimed mystery boxes, and the diamond box if the player has all of its
  /// fragments.
  Routine ShowWaitingBoxes();
  /// Informs the player about failed steps of the start and, once per run, about problems with saving.
  void ShowPendingProblems();

  /// Selects the last reached world if the selected one isn't available. Returns the selected world's number.
  int UseSelectedWorldIfValid();
  Routine Refresh();
  bool NeedsRefresh(const RefreshConditions& before, const RefreshConditions& now);
  /// Returns whether a sync has brought other results for the visible world.
  bool HasOtherResults(const RefreshConditions& before, const RefreshConditions& now) const;
  bool IsAllowedToRefresh(bool allowBlocks) const;

  bool _isStarting = true;
  bool _startedAudio = false;
  RefreshConditions _previousConditions;
  Subscription _friendChanges;
};
