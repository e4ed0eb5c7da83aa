/*
 * Shows the active delivery in the drawer and leads the player through its chats, rewards and the
 * choice when time runs out. Reload copies the state of the story service into the views, and
 * OnFrame keeps the countdown current and notices when the time is over. ShowNarrative runs a
 * little later and starts a claim or chat, whose end leads back to Reload. The flags for the
 * narrative and the choice are shared by these paths and keep them from starting the same thing
 * twice.
 */
#include "ui/drawer/DeliveriesNavigatorWindow.h"

#include "context/KQAnalyticsOptions.h"
#include "context/KQConstants.h"
#include "context/KQTimeUtils.h"
#include "engine/resources/ObjectLink.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/utilities/HelperEngine.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/values/NormalNumberFormatter.h"
#include "guidance/story/KQStoryMissionService.h"
#include "liveops/store/StoreManager.h"
#include "meta/player/PlayerManager.h"

namespace {
const Logger logger("DeliveriesNavigatorWindow");
constexpr double DelayBeforeNarrative = 0.05;
}  // namespace

void DeliveriesNavigatorWindow::Describe(Fields& fields) {
  fields("NoDeliveriesAvailablePanel", NoDeliveriesAvailablePanel, FieldRule::Required);
  fields("DeliveryContainer", DeliveryContainer, FieldRule::Required);
  fields("SpineCharacterContainer", SpineCharacterContainer, FieldRule::Required);
  fields("SpineCharacter", SpineCharacter, FieldRule::Required);
  fields("TitleLabel", TitleLabel, FieldRule::Required);
  fields("TimerLabel", TimerLabel, FieldRule::Required);
  fields("InstructionsLabel", InstructionsLabel, FieldRule::Required);
  fields("TimerBackground", TimerBackground, FieldRule::Required);
  // The one field not marked as required; the header gives it a default colour.
  fields("InActiveTimerColor", InActiveTimerColor);
  fields("TaskAndOutOfTimeSkrimReOrderManager", TaskAndOutOfTimeSkrimReOrderManager, FieldRule::Required);
  fields("MissionDisplayList", MissionDisplayList, FieldRule::Required);
  fields("OutOfTimeContainer", OutOfTimeContainer, FieldRule::Required);
  fields("OutOfTimeSkrim", OutOfTimeSkrim, FieldRule::Required);
  fields("ExtensionTimeDisplay", ExtensionTimeDisplay, FieldRule::Required);
  fields("CoinCostAmountLabel", CoinCostAmountLabel, FieldRule::Required);
  fields("ExtendDeliveryButton", ExtendDeliveryButton, FieldRule::Required);
  fields("EndDeliveryButton", EndDeliveryButton, FieldRule::Required);
}

void DeliveriesNavigatorWindow::OnFirstFrame() {
  // Remembers the colour of the template before ShowOutOfTimeViews replaces it, as that function
  // needs it to switch back.
  _activeTimerColor = TimerBackground->Color;
  _extend = ExtendDeliveryButton->Clicked.Listen([this] { PurchaseTimeExtension(); });
  _end = EndDeliveryButton->Clicked.Listen([this] {
    // A click counts only while the choice is on display and an offer has been loaded.
    if (!_displayingOutOfTimeChoice || !_offer) return;
    // The answer may come after the window is gone, so the callback holds a handle and tests it
    // instead of using this.
    _offer->EndChoice([window = Handle(this)] {
      if (window) window->AfterChoosing();
    });
  });
  Reload();
  // Set after the first Reload. Until then OnEnable doesn't reload and the out-of-time choice
  // isn't offered, since the timer colour must be known first.
  _started = true;
  _playerChanges =
      Services::Need<PlayerManager>().SomethingAboutThePlayerChangedListeners.Listen([this] { Reload(); });
}

void DeliveriesNavigatorWindow::OnEnable() {
  // Closing the window may have interrupted a narrative.
  _showingNarrative = false;
  if (_started) Reload();
  ShowNarrative();
}

// Without a delivery this only swaps the panels and leaves the old texts in the hidden container.
// Otherwise the narrative flag and the active index must be set before ShowTasks, which reads
// both.
void DeliveriesNavigatorWindow::Reload() {
  StoryMissionService& service = Services::Need<StoryMissionService>();
  const ChainMissionProgress* chain = service.GetActiveChainMission();
  NoDeliveriesAvailablePanel->SetActive(!chain);
  DeliveryContainer->SetActive(chain != nullptr);
  SpineCharacterContainer->SetActive(chain != nullptr);
  if (!chain || !chain->Data) return;
  logger.Debug("Reloading: {}", ++_reloadNumber);
  TitleLabel->Text = chain->Data->DisplayTitle.GetText();
  EnsureSpineCharacterIsLoaded(chain->Data->CharacterData);
  // False while a chat is on screen, so a Reload caused by a player change in the meantime doesn't
  // ask for the same chat again.
  _willDisplayNarrative = !_showingNarrative && service.ShouldShowNarrativeForActiveChainMission();
  _indexOfActiveMission = chain->IndexOfActiveMission();
  ShowTasks(*chain, service);
}

void DeliveriesNavigatorWindow::ShowTasks(const ChainMissionProgress& chain,
                                          const StoryMissionService& service) {
  std::string instructions, summary;
  // Goes through the rows of the layout, not the tasks. With 5 rows and 3 tasks, rows 3 and 4 are
  // hidden; tasks beyond the last row would not appear.
  for (size_t i = 0; i < MissionDisplayList.size(); ++i) {
    const bool isThere = i < chain.ProgressesList.size();
    MissionDisplayList[i]->Object().SetActive(isThere);
    if (!isThere) continue;
    const MissionProgress& task = *chain.ProgressesList[i];
    DeliveryTaskView& row = *MissionDisplayList[i];
    const auto rewards = service.GetRewardsForMission(task);
    summary += fmt::format("Task: {} - Rewards: \n", i + 1);
    for (const RewardGrant& reward : rewards) {
      summary += fmt::format("  '{}' Amt: {}\n", reward.Id, reward.Amount);
    }
    const bool isActive = static_cast<int>(i) == _indexOfActiveMission;
    // With active index 1, a finished task 0 is shown as completed, task 1 in progress and task 2
    // locked. If a chat is pending, task 1 is locked as well. An active task that is already
    // complete still takes the progress view, for example with 5 / 5, until the index moves on.
    if (!isActive && task.DidComplete) {
      row.RefreshCompletedView(rewards);
      summary += " Complete\n";
    } else if (!isActive || _willDisplayNarrative) {
      row.RefreshLockedView(rewards);
      summary += isActive ? " Active but Narrative Locked View\n" : " Locked\n";
    } else {
      const int current = task.GetCurrentProgress(), required = task.GetRequiredProgress();
      row.RefreshInProgressView(rewards, current, required);
      instructions = task.Description().GetText();
      summary += fmt::format(" Active - {} / {}\n", current, required);
    }
  }
  // Empty when no row is in progress, which clears the instructions while a chat is pending.
  InstructionsLabel->Text = instructions;
  DebugText = summary + fmt::format("Reload #: {}", _reloadNumber);
  logger.Info("{}", DebugText);
}

void DeliveriesNavigatorWindow::EnsureSpineCharacterIsLoaded(
    const std::optional<StaticSpineCharacterDisplayData>& data) {
  SpineCharacterContainer->SetActive(data.has_value());
  // Keeps the present character if its data is unchanged, so that frequent reloads don't rebuild
  // it. Without data it is merely hidden with its container.
  if (!data || (_activeSpineCharacter && !_activeSpineCharacter->IsNewData(*data))) return;
  if (_activeSpineCharacter) _activeSpineCharacter->Object().Destroy();
  _activeSpineCharacter = HelperEngine::MakeFromPrefab(*SpineCharacter, SpineCharacterContainer.Get(), false)
                              .GetComponentInChildren<StaticSpineCharacter>(true);
  if (_activeSpineCharacter) _activeSpineCharacter->InitializeWithDisplayData(*data);
}

void DeliveriesNavigatorWindow::OnFrame() {
  StoryMissionService& service = Services::Need<StoryMissionService>();
  // Catches a delivery that became active while the window was open, without relying on a change
  // of the player.
  if (!DeliveryContainer->IsActive() && service.GetActiveChainMission()) Reload();
  // The countdown stays hidden until the introduction has been shown.
  const bool isIntroduced = _indexOfActiveMission != 0 || !(_willDisplayNarrative || _showingNarrative);
  TimerBackground->Object().SetActive(isIntroduced);
  if (!isIntroduced) {
    // The empty label marks that the views were already hidden, so this is done once and not in
    // each frame.
    if (!TimerLabel->Text.empty()) {
      TimerLabel->Text.clear();
      ShowOutOfTimeViews(false);
    }
    return;
  }
  if (service.IsStoryOutOfTime()) {
    TimerLabel->Text = KQTimeUtils::GetShortFormat(0);
    // The flag prevents the offer from being fetched in each frame. If no offer was available it
    // stays false, and the next frame tries again.
    if (!_displayingOutOfTimeChoice) DisplayOutOfTimeChoices();
    return;
  }
  ShowOutOfTimeViews(false);
  _displayingOutOfTimeChoice = false;
  // Both times are in milliseconds: a finish at 1,060,000 and a present time of 1,000,000 leave
  // 60,000, which is one minute.
  TimerLabel->Text = KQTimeUtils::GetShortFormat(service.GetCurrentStoryFinishUnixTime() -
                                                 TimeUtils::GetTimeNowInMilliseconds());
}

void DeliveriesNavigatorWindow::ShowOutOfTimeViews(bool isShown) {
  OutOfTimeContainer->SetActive(isShown);
  OutOfTimeSkrim->SetActive(isShown);
  TimerBackground->Color = isShown ? InActiveTimerColor : _activeTimerColor;
  if (isShown) {
    // The key is the index as text, so active task 2 has the key "2".
    TaskAndOutOfTimeSkrimReOrderManager->EnsureItemIsOnlyItemInFrontOfMarker(
        std::to_string(_indexOfActiveMission));
  }
}

void DeliveriesNavigatorWindow::DisplayOutOfTimeChoices() {
  if (!_started) return;
  // Replaces the offer of an earlier choice. The buttons use this stored copy, so the price and
  // extension shown are those that apply to the click.
  _offer = Services::Need<StoryMissionService>().GetOutOfTimeDisplayData();
  if (!_offer) return;
  _displayingOutOfTimeChoice = true;
  ShowOutOfTimeViews(true);
  ExtensionTimeDisplay->Text =
      fmt::format("{} +{}?", LocalizationManager::Instance->Localize("DELIVERY_ADD"),
                  KQTimeUtils::GetShortFormat(_offer->TimeWouldExtendByMilliseconds));
  CoinCostAmountLabel->Text =
      KQConstants::CoinCostPrefix + SpaceNumberFormatter::DisplayInt(_offer->CoinCost, "n0");
}

void DeliveriesNavigatorWindow::PurchaseTimeExtension() {
  if (!_displayingOutOfTimeChoice || !_offer) return;
  StoreManager& store = Services::Need<StoreManager>();
  const auto product = store.GetDeliveryTimeExtendProduct();
  if (!product) return logger.Error("No Delivery Extension Product");
  // Charges the price shown on the button.
  const auto offered = product->Copy();
  // The price goes onto the result of Copy, not onto the product obtained from the store.
  offered->CoinCostAmount = static_cast<float>(_offer->CoinCost);
  // The extension function is captured by itself, apart from the window and its offer, so a
  // purchase still takes effect if the window has been closed. It runs before AfterChoosing so
  // that Reload sees the extended delivery.
  store.PurchaseItem(offered, SpendCoinEntryPointOptions::DeliveryTimeExtend,
                     [window = Handle(this), extend = _offer->ContinueChoice](const auto&) {
                       extend();
                       if (window) window->AfterChoosing();
                     });
}

// Common end of a purchase, a declined extension and a claimed reward. Clearing the flag lets
// OnFrame offer the choice again if the time is still over or runs out later.
void DeliveriesNavigatorWindow::AfterChoosing() {
  Reload();
  ShowOutOfTimeViews(false);
  _displayingOutOfTimeChoice = false;
  ShowNarrative();
}

void DeliveriesNavigatorWindow::ShowNarrative() {
  Delay(
      [this] {
        // Tested after the delay, not when the delay is started, so of several pending calls only
        // the first one opens a chat.
        if (_showingNarrative) return;
        KQStoryMissionService& service = Services::Need<KQStoryMissionService>();
        // A task may have been completed since the map was opened.
        if (service.WillShowClaimReward()) {
          // Rewards come before chats. AfterChoosing calls ShowNarrative again, so the next reward
          // or the chat of the next task follows until nothing is pending.
          return service.ClaimDeliveryTaskRewards([window = Handle(this)] {
            if (window) window->AfterChoosing();
          });
        }
        if (!_willDisplayNarrative) return;
        _showingNarrative = true;
        service.ShowNarrativeForActiveMission([window = Handle(this)] {
          if (!window) return;
          // Must be cleared before Reload, which otherwise would take the chat as still running
          // and not look for another one.
          window->_showingNarrative = false;
          window->Reload();
        });
      },
      DelayBeforeNarrative);
}
