#pragma once

#include <optional>

#include "ui/map/MapViewForTwoD.h"
#include "ui/scenes/KQSceneController.h"

class BadgesHudView;
class DrawerView;
class UniverseProfile;

/// The map's scene: chooses and builds the world, shows what the last level has changed, then watches for
/// reasons to refresh what is seen.
class MapSceneController : public KQSceneController {
 public:
  static constexpr const char* ClassName = "MapSceneController";

  Handle<MapViewForTwoD> SagaMap;
  Handle<DrawerView> Drawer;
  Handle<::BadgesHudView> BadgesHudView;
  /// Between the truck's arrival and the next level's popup.
  float DelayBeforePopupAfterTruck = 1;

  void Describe(Fields& fields) override;
  const char* GetClassName() const override { return ClassName; }

  /// Builds the selected world behind the scene's transition; the scene stays.
  void ReloadMapSceneWithTransitionAnimation(bool didChangeMaps, Action onCompletion);
  void BeginMapAudio();
  void StopMapAudio();
  /// Of the world in sight; -1 without one.
  int GetCurrentWorldNumber() const;
  void RefreshMapSceneAndShowPopups(Action onCompletion = nullptr);
  /// Shows the friends where they are, now and whenever that changes.
  void RefreshFriends();

 protected:
  void OnFirstFrame() override;
  void OnDestroy() override;
  void OnFrame() override;

 private:
  /// What a refresh depends on.
  struct RefreshConditions {
    bool IsWaitingToRefresh = false;
    bool DownloadsReady = false;
    bool InternetInitialized = false;
    std::optional<NodeLocation> LastNode;
    void Evaluate();
  };

  Routine KickOffLoadMap();
  Routine BuildMapScene(bool didChangeMaps);
  Routine Reload(bool didChangeMaps, Action onCompletion);
  /// The way back from a level, from the first sight of the map to the moment when it can be touched.
  Routine BeginUnlockAnimationsOnMap(std::shared_ptr<const MapAnimationData> info, Action tutorial);
  void PrepareAnimationsOnMapReturn(const MapAnimationData& info, const NodeLocation& truck,
                                    const NodeLocation& focus);
  /// True when one of them is up or waits.
  bool TriggerMapPopups();
  /// What is told goes on after it: nothing else may come between, such as an event.
  void LetPlayerAnswer();
  void AllowAllInteractions();
  void BlockAllInteractions();

  /// The one that follows the animations; null when none is due.
  Action GetTutorialOnMap(const MapAnimationData& info);
  Action AttachShopTutorial(const MapAnimationData& info);
  Action AttachDeliveryTutorial();
  Routine PanAndTriggerShopIntro(NodeLocation shop);
  /// Gives the reward of the delivery that is done, and shows the next one.
  Routine ShowDeliveryReward();
  /// What was won before the game ended or the popup went, and never shown.
  Routine ShowWaitingBoxes();
  /// A start that left something out, or a disk that keeps nothing: once a run, and not in a level.
  void TellOfTroubles();

  /// The selected one, within what the player has reached.
  int UseSelectedWorldIfValid();
  Routine Refresh(Action onCompletion);
  bool NeedsRefresh(const RefreshConditions& before, const RefreshConditions& now);
  bool IsAllowedToRefresh(bool allowBlocks) const;

  bool _isStarting = true;
  bool _startedAudio = false;
  RefreshConditions _previousConditions;
  Subscription _friendChanges;
};
