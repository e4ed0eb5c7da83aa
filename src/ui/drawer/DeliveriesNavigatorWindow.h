#pragma once

#include "engine/widgets/Button.h"
#include "guidance/story/StoryMissionService.h"
#include "presentation/skeletons/StaticSpineCharacter.h"
#include "presentation/views/DynamicHierarchyViewSwitcher.h"
#include "ui/drawer/DeliveryTaskView.h"

/// Drawer window with the player's delivery: its tasks, the remaining time, and the options when the time is
/// over. Also starts the delivery's chats.
class DeliveriesNavigatorWindow : public Component {
 public:
  static constexpr const char* ClassName = "DeliveriesNavigatorWindow";
  Handle<EngineObject> NoDeliveriesAvailablePanel;
  /// Hidden without a delivery.
  Handle<EngineObject> DeliveryContainer;
  Handle<EngineObject> SpineCharacterContainer;
  /// Instantiated for each character.
  std::shared_ptr<ObjectTemplate> SpineCharacter;
  Handle<Label> TitleLabel, TimerLabel, InstructionsLabel;
  Handle<UiImage> TimerBackground;
  Color InActiveTimerColor{1, 1, 1, 1};
  /// While the delivery is out of time, keeps only the current task in front of the scrim. The keys are the
  /// indexes of the tasks, starting at 0.
  Handle<DynamicHierarchyViewSwitcher> TaskAndOutOfTimeSkrimReOrderManager;
  std::vector<Handle<DeliveryTaskView>> MissionDisplayList;
  Handle<EngineObject> OutOfTimeContainer, OutOfTimeSkrim;
  Handle<Label> ExtensionTimeDisplay, CoinCostAmountLabel;
  Handle<Button> ExtendDeliveryButton, EndDeliveryButton;

  /// Result of the last update, for the debug panel.
  static inline std::string DebugText;

  void Describe(Fields& fields) override;
  void Reload();
  /// Shows a pending chat or reward, if any.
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
