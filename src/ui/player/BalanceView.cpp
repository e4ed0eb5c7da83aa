/*
 * Displays the wallet's amount, read anew in each frame unless `StopRefresh` holds the old text.
 * The static updater keeps raw pointers to the views, which register in their first frame and
 * unregister on destruction. A payment can freeze them all through it before the wallet changes,
 * and `PlayCoinIncreaseVFXForAllBalanceViews` later releases them.
 */
#include "ui/player/BalanceView.h"

#include <algorithm>

#include "context/KQAnalyticsOptions.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "liveops/store/IStoreUIController.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/WalletModule.h"
#include "presentation/audio/AudioConstants.h"
#include "presentation/audio/BaseAudioManager.h"

void BalanceView::Describe(Fields& fields) {
  fields("StopRefresh", StopRefresh);
  fields("Btn", Btn, FieldRule::Required);
  fields("AmountLbl", AmountLbl, FieldRule::Required);
  fields("CoinVFXObject", CoinVFXObject);
}

void BalanceView::OnFirstFrame() {
  BalanceViewUpdater::AddListener(*this);
  Btn->Clicked.ListenForever([] {
    Services::Need<IStoreUIController>().OpenCoinStore(OpenCoinStoreEntryPointOptions::BalanceView);
  });
  Refresh();
}

// Disabling can cut off `ShowIncrease` in either of its waits, so both of its results are applied
// here. Otherwise the amount could stay frozen or the effect visible when the view returns.
void BalanceView::OnDisable() {
  StopRefresh = false;
  if (CoinVFXObject) CoinVFXObject->SetActive(false);
}

void BalanceView::OnDestroy() {
  BalanceViewUpdater::RemoveListener(*this);
}

void BalanceView::Refresh() {
  if (!StopRefresh) AmountLbl->Text = Services::Need<PlayerManager>().WalletModule.DisplayFormat();
}

void BalanceView::PlayCoinIncreaseVFX(float delay) {
  // A hidden view can't play the effect, but must still update the amount.
  if (!CoinVFXObject || !IsRunning()) {
    StopRefresh = false;
  } else {
    StartRoutine(ShowIncrease(delay));
  }
}

Routine BalanceView::ShowIncrease(float delay) {
  co_await Seconds(delay);
  BaseAudioManager::PlayAudio(AudioConstants::UI_Coin_Increment);
  CoinVFXObject->SetActive(true);
  // Released together with sound and effect, so the new amount appears with them. With a delay of
  // 1 second, the amount changes after 1 second and the effect ends after 3.5.
  StopRefresh = false;
  co_await Seconds(2.5f);
  CoinVFXObject->SetActive(false);
}

void BalanceViewUpdater::StopRefresh(bool setStopRefresh) {
  for (BalanceView* view : _balanceViews) view->StopRefresh = setStopRefresh;
}

void BalanceViewUpdater::PlayCoinIncreaseVFXForAllBalanceViews(float delay) {
  for (BalanceView* view : _balanceViews) view->PlayCoinIncreaseVFX(delay);
}

void BalanceViewUpdater::AddListener(BalanceView& view) {
  if (std::ranges::find(_balanceViews, &view) == _balanceViews.end()) _balanceViews.push_back(&view);
}

// Has to happen before the view is gone, because the loops above dereference every stored pointer.
void BalanceViewUpdater::RemoveListener(BalanceView& view) {
  std::erase(_balanceViews, &view);
}
