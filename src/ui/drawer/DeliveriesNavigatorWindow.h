#pragma once

#include "engine/widgets/Button.h"
#include "guidance/story/StoryMissionService.h"
#include "presentation/skeletons/StaticSpineCharacter.h"
#include "presentation/views/DynamicHierarchyViewSwitcher.h"
#include "ui/drawer/DeliveryTaskView.h"

/// The drawer's window with the player's delivery: its tasks, the time left, and what to do when that is
/// over. The delivery's characters begin to speak from here.
class DeliveriesNavigatorWindow : public Component {
 public:
  static constexpr const char* ClassName = "DeliveriesNavigatorWindow";
  Handle<EngineObject> NoDeliveriesAvailablePanel;
  /// Everything that is only there with a delivery.
  Handle<EngineObject> DeliveryContainer;
  Handle<EngineObject> SpineCharacterContainer;
  /// Made anew for each character.
  std::shared_ptr<ObjectTemplate> SpineCharacter;
  Handle<Label> TitleLabel, TimerLabel, InstructionsLabel;
  Handle<UiImage> TimerBackground;
  Color InActiveTimerColor{1, 1, 1, 1};
  /// The rows by their numbers, counted from 0.
  Handle<DynamicHierarchyViewSwitcher> TaskAndOutOfTimeSkrimReOrderManager;
  std::vector<Handle<DeliveryTaskView>> MissionDisplayList;
  Handle<EngineObject> OutOfTimeContainer, OutOfTimeSkrim;
  Handle<Label> ExtensionTimeDisplay, CoinCostAmountLabel;
  Handle<Button> ExtendDeliveryButton, EndDeliveryButton;

  /// What the last reload found, for the developers' panel.
  static inline std::string DebugText;

  void Describe(Fields& fields) override;
  void Reload();
  /// If somebody has something to say, or to give.
  void ShowNarrative();

 protected:
  void OnFirstFrame() override;
  void OnEnable() override;
  void OnFrame() override;

 private:
  void ShowTasks(const ChainMissionProgress& chain, const StoryMissionService& service);
  void EnsureSpineCharacterIsLoaded(const std::optional<StaticSpineCharacterDisplayData>& data);
  void ShowOutOfTimeViews(bool isShown);
  void DisplayOutOfTimeChoices();
  void PurchaseTimeExtension();
  void AfterChoosing();

  Color _activeTimerColor;
  bool _started = false;
  bool _displayingOutOfTimeChoice = false;
  bool _willDisplayNarrative = false;
  bool _showingNarrative = false;
  int _indexOfActiveMission = -1;
  int _reloadNumber = 0;
  std::optional<StoryMissionService::OutOfTimeDisplayData> _offer;
  Handle<StaticSpineCharacter> _activeSpineCharacter;
  Subscription _playerChanges, _extend, _end;
};
