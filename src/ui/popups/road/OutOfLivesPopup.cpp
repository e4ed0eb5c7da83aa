#include "ui/popups/road/OutOfLivesPopup.h"

#include "context/ApplicationContext.h"
#include "context/KQAnalyticsOptions.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/SafeInvoke.h"
#include "framework/localization/LocalizationManager.h"
#include "liveops/store/StoreManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/rewards/RewardIds.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/views/LocalizedRichUiText.h"
#include "ui/popups/lives/HeartDisplayPopupComponentView.h"

namespace {

int CountMissingLives() {
  const int lives = ApplicationContext::Instance()->PlayerManager->LivesModule.GetLives();
  return std::max(0, LivesModule::GenerationMax - lives);
}

std::shared_ptr<const Product> MakeRefill(const StoreManager& store, int lives) {
  const auto sold = store.GetLivesProdut();
  if (!sold) return nullptr;
  const auto refill = sold->Copy();
  for (RewardGrant& reward : refill->Rewards) {
    if (reward.Id == RewardIds::LivesRegeneratable) reward.Amount = lives;
  }
  return refill;
}

}  // namespace

void OutOfLivesPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("BuyButton", BuyButton, FieldRule::Required);
  fields("BuyButtonCoinContainer", BuyButtonCoinContainer, FieldRule::Required);
  fields("BuyButtonCoinCost", BuyButtonCoinCost, FieldRule::Required);
  fields("RefillDescription", RefillDescription, FieldRule::Required);
  fields("RefillTitle", RefillTitle, FieldRule::Required);
  fields("HeartPanel", HeartPanel);
}

void OutOfLivesPopup::OnStart() {
  OnAnswer(BuyButton, [this] { Buy(); });
}

void OutOfLivesPopup::Populate(const std::string& source, Action onObtained, Action onFailed) {
  _source = source;
  _onObtained = std::move(onObtained);
  _onFailed = std::move(onFailed);
  const int missing = CountMissingLives();
  ShowHearts(missing);
  _livesProduct = MakeRefill(*StoreManager::GetInstance(), missing);
  BuyButtonCoinContainer->SetActive(_livesProduct != nullptr);
  const bool hasNone = missing == LivesModule::GenerationMax;
  LocalizedRichUiText::Show(RefillTitle, hasNone ? "OUT_OF_LIVES_TITLE" : "WANT_TO_BUY_LIVES_TITLE");
  if (!_livesProduct) {
    RefillDescription->Text = "Error - no lives product for purchase";
    return;
  }
  BuyButtonCoinCost->Text = std::to_string(_livesProduct->GetCoinCost());
  SetRefillDescription(missing);
}

void OutOfLivesPopup::SetRefillDescription(int livesCanBuyAmount) {
  _livesCanBuyAmount = livesCanBuyAmount;
  RefillDescription->Text = LocalizationManager::Instance->Localize(
      "REFILL{0}LIVES_{1}COINS", {livesCanBuyAmount, _livesProduct->GetCoinCost()});
}

void OutOfLivesPopup::ShowHearts(int missing) {
  if (std::exchange(_shownMissing, missing) == missing || !HeartPanel) return;
  HeartPanel->PopulateWithHearts(LivesModule::GenerationMax - missing, LivesModule::GenerationMax);
}

void OutOfLivesPopup::OnFrame() {
  const int missing = CountMissingLives();
  ShowHearts(missing);
  if (missing < 1) {
    BuyButton->IsInteractable = false;
  } else if (missing != _livesCanBuyAmount && _livesProduct) {
    SetRefillDescription(missing);
  }
}

void OutOfLivesPopup::Buy() {
  const StoreManager::ProductPtr refill = _livesProduct;
  StoreManager& store = *StoreManager::GetInstance();
  if (!refill || !store.CanPlayerPayCoinsForProduct(*refill)) AskAgain();
  if (!refill) return;
  store.PurchaseItem(refill, _source, [self = Handle(this)](const auto&) {
    if (self) self->OnPurchaseSuccess();
  });
}

void OutOfLivesPopup::OnPurchaseSuccess() {
  const Action next = _onObtained;
  Close();
  KQPopupAccessor::ShowLivesFullBanner(next);
}

void OutOfLivesPopup::Back() {
  const Action next = _source == SpendCoinEntryPointOptions::InLevel ? _onFailed : nullptr;
  Close();
  SafeInvoke(next);
}

Popup* KQPopupAccessor::OpenBuyMoreLivesPopup(const std::string& source, Action onObtained, Action onFailed) {
  return Open<OutOfLivesPopup>("OutOfLivesPopup", &OutOfLivesPopup::Populate, source, std::move(onObtained),
                               std::move(onFailed));
}
