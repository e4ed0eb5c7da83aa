/*
 * Derives one of three states from the player's data in each frame and shows the matching parts.
 * Nothing is cached between frames, so purchases, used lives and expired rewards appear without
 * notification. The tap handler derives the state again for itself.
 */
#include "ui/player/LivesView.h"

#include "context/KQAnalyticsOptions.h"
#include "context/KQTimeUtils.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/TimedRewardInventoryModule.h"
#include "presentation/popups/LivesPopups.h"

void LivesView::Describe(Fields& fields) {
  fields("Btn", Btn, FieldRule::Required);
  fields("ButtonContainer", ButtonContainer, FieldRule::Required);
  fields("InfiniteLivesContainer", InfiniteLivesContainer, FieldRule::Required);
  fields("InfiniteLivesTimer", InfiniteLivesTimer, FieldRule::Required);
  fields("TimerLbl", TimerLbl, FieldRule::Required);
  fields("AmountLbl", AmountLbl, FieldRule::Required);
  fields("FullLbl", FullLbl, FieldRule::Required);
}

PlayerManager& LivesView::Player() {
  return Services::Need<PlayerManager>();
}

// Unlimited lives take precedence: a player with full lives and an active reward gets
// `InfiniteUse`, not `Full`.
LivesView::LivesState LivesView::GetState() {
  const PlayerManager& player = Player();
  if (player.TimedRewardInventoryModule.IsUnlimitedLivesActive()) return LivesState::InfiniteUse;
  return player.LivesModule.HasMaxLives() ? LivesState::Full : LivesState::Regenerating;
}

void LivesView::OnFirstFrame() {
  Btn->Clicked.ListenForever([] {
    // Evaluated at the tap, since the state may have changed after the last frame set the button.
    if (GetState() != LivesState::Regenerating) return;
    LivesPopups::OpenBuyMoreLivesPopup(SpendCoinEntryPointOptions::Map);
  });
}

void LivesView::OnFrame() {
  const LivesState state = GetState();
  ShowState(state);
  if (state == LivesState::InfiniteUse) {
    InfiniteLivesTimer->Text = Player().TimedRewardInventoryModule.TimeLeftInfiniteLives();
    // The timer replaces the count here, so the amount label isn't updated.
    return;
  }
  // The state was read before this call. If the calculation adds the last missing life, the amount
  // is current at once, but `FullLbl` appears only in the next frame.
  if (state == LivesState::Regenerating) ShowTimeToNextLife();
  RefreshAmount();
}

// Sets every part on each call, so no part of the previous state remains visible. `AmountLbl`
// isn't switched here.
void LivesView::ShowState(LivesState state) {
  const bool isRegenerating = state == LivesState::Regenerating;
  Btn->IsInteractable = isRegenerating;
  ButtonContainer->SetActive(isRegenerating);
  TimerLbl->Object().SetActive(isRegenerating);
  FullLbl->Object().SetActive(state == LivesState::Full);
  InfiniteLivesContainer->SetActive(state == LivesState::InfiniteUse);
}

void LivesView::ShowTimeToNextLife() {
  // The calculation may add a life, which is then displayed in the same frame.
  TimerLbl->Text = KQTimeUtils::GetShortFormat(Player().LivesModule.CalculateTimeLeftMilliseconds());
}

void LivesView::RefreshAmount() {
  AmountLbl->Text = Player().LivesModule.TotalLivesForDisplay();
}
