/*
 * Offers the missing lives for coins, for a video or through friends, and keeps the offer current
 * while the popup is open. Populate prepares the refill and the texts, and OnFrame counts the
 * lives again and updates whatever depends on them. A purchase, a video or a connected account
 * that has lives leads on to _onObtained, while _onFailed runs only from Back and only inside a
 * level. The store, the video and the login answer later, so their callbacks hold a Handle and
 * check whether the popup still exists.
 */
#include "ui/popups/road/OutOfLivesPopup.h"

#include "context/KQAnalyticsOptions.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "liveops/store/IStoreUIController.h"
#include "liveops/store/StoreManager.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerManager.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/RewardIds.h"
#include "meta/social/SocialService.h"
#include "presentation/popups/FriendsPopups.h"
#include "presentation/popups/LivesPopups.h"
#include "presentation/popups/SocialPopups.h"
#include "presentation/views/LocalizedRichUiText.h"
#include "services/ads/RewardedRewardedVideoAdDisplayer.h"
#include "ui/popups/lives/HeartDisplayPopupComponentView.h"
#include "ui/social/FacebookButtonRig.h"

namespace {

const Logger logger("OutOfLivesPopup");

int CountMissingLives() {
  const int lives = Services::Need<PlayerManager>().LivesModule.GetLives();
  // Lives can exceed GenerationMax. If the maximum were 5, a player with 7 lives would miss 0, not
  // -2, and count as full.
  return std::max(0, LivesModule::GenerationMax - lives);
}

std::shared_ptr<const Product> MakeRefill(const StoreManager& store, int lives) {
  const auto sold = store.GetLivesProdut();
  if (!sold) return nullptr;
  // Changes a copy, so the store's own product keeps its amount. With 3 lives missing, the
  // LivesRegeneratable reward becomes 3, while other rewards stay as sold.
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
  fields("FacebookButton", FacebookButton, FieldRule::Required);
  fields("BuyButtonCoinContainer", BuyButtonCoinContainer, FieldRule::Required);
  fields("BuyButtonCoinCost", BuyButtonCoinCost, FieldRule::Required);
  fields("RefillDescription", RefillDescription, FieldRule::Required);
  fields("RefillTitle", RefillTitle, FieldRule::Required);
  fields("HeartPanel", HeartPanel);
  fields("VideoButton", VideoButton);
}

void OutOfLivesPopup::OnStart() {
  OnAnswer(BuyButton, [this] { Buy(); });
  OnAnswer(VideoButton, [this] { AttemptVideoForLives(); });
  // AskOrConnect can leave the popup open without calling AskAgain, so it isn't registered through
  // OnAnswer like the other two buttons.
  FacebookButton->AddOnClickAction([this] { AskOrConnect(); });
}

void OutOfLivesPopup::Populate(const std::string& source, Action onObtained, Action onFailed) {
  _source = source;
  _onObtained = std::move(onObtained);
  _onFailed = std::move(onFailed);
  const int missing = CountMissingLives();
  ShowHearts(missing);
  RefreshVideoAdButton();
  ShowVideoReward();
  // Must be set before ShowOffer, which takes the price from it and shows an error text if it is
  // null.
  _livesProduct = MakeRefill(Services::Need<StoreManager>(), missing);
  BuyButtonCoinContainer->SetActive(_livesProduct != nullptr);
  if (_livesProduct) BuyButtonCoinCost->Text = _livesProduct->GetCoinCostText();
  ShowOffer(missing);
}

void OutOfLivesPopup::ShowOffer(int missing) {
  // Remembered so that OnFrame sets the texts again only after the count has changed.
  _livesCanBuyAmount = missing;
  // With a maximum of 5, the first title needs 5 missing lives, the second 1 to 4, and the third
  // 0.
  const char* title = missing == LivesModule::GenerationMax ? "OUT_OF_LIVES_TITLE"
                      : missing > 0                         ? "WANT_TO_BUY_LIVES_TITLE"
                                                            : "LIVES_FULL_TITLE";
  LocalizedRichUiText::Show(RefillTitle, title);
  LocalizationManager* texts = LocalizationManager::Instance;
  RefillDescription->Text =
      !_livesProduct ? "Error - no lives product for purchase"
      : missing > 0  ? texts->Localize("REFILL{0}LIVES_{1}COINS", {missing, _livesProduct->GetCoinCost()})
                     : texts->Localize("LIVES_FULL_MESSAGE");
}

void OutOfLivesPopup::ShowHearts(int missing) {
  // Stores the new count and compares it with the old one in one step. OnFrame calls this all the
  // time, and the hearts are filled again only after a change.
  if (std::exchange(_shownMissing, missing) == missing || !HeartPanel) return;
  HeartPanel->PopulateWithHearts(LivesModule::GenerationMax - missing, LivesModule::GenerationMax);
}

void OutOfLivesPopup::OnFrame() {
  const int missing = CountMissingLives();
  ShowHearts(missing);
  RefreshVideoAdButton();
  // Lives may regenerate or arrive from another device while the popup is open.
  if (missing != _livesCanBuyAmount) ShowOffer(missing);
  // Full lives block buying, asking friends and the video, so the player doesn't pay for a refill
  // of nothing. Leaving the popup stays possible.
  if (missing < 1) {
    BuyButton->IsInteractable = FacebookButton->Button->IsInteractable = false;
    if (VideoButton) VideoButton->IsInteractable = false;
  }
}

void OutOfLivesPopup::Buy() {
  // Without a product there is nothing to buy, so the popup has to accept another answer. The same
  // goes for a purchase that ends with anything but Bought.
  if (!_livesProduct) return AskAgain();
  IStoreUIController::Buy(_livesProduct, _source, [self = Handle(this)](PurchaseOutcome outcome) {
    if (!self) return;
    outcome == PurchaseOutcome::Bought ? self->OnPurchaseSuccess() : self->AskAgain();
  });
}

void OutOfLivesPopup::AttemptVideoForLives() {
  // An event that changes the rewards may end during the video.
  const std::vector<RewardGrant> promised = Services::Need<KQRewardablesManager>().VideoAds.GenerateRewards();
  // The displayer gets _onObtained as well, because the second callback only grants the rewards
  // and closes the popup.
  RewardedRewardedVideoAdDisplayer::ViewVideo(
      V4VCEntryPointOptions::OutOfLivesPopup, promised,
      [self = Handle(this)] {
        if (self) self->AskAgain();
      },
      [self = Handle(this), promised] {
        // Granted before the popup is checked, so the player gets the promised rewards even if the
        // popup is gone by then.
        Services::Need<KQRewardablesManager>().RewardAll(promised, CollectionSourceOptions::V4VC);
        if (self) self->Close();
      },
      _onObtained);
}

void OutOfLivesPopup::RefreshVideoAdButton() {
  if (!VideoButton) return;
  // OnFrame repeats this, so the button appears and disappears as videos become available or run
  // out.
  VideoButton->Object().SetActive(Services::Need<KQRewardablesManager>().VideoAds.AreVideoAdsAllowed(true));
}

void OutOfLivesPopup::ShowVideoReward() {
  if (!VideoButton) return;
  const auto& rewards = Services::Need<KQRewardablesManager>().VideoAds.GenerateRewards();
  // The text about a life fits only a single reward of exactly one life. Two lives, or a life
  // together with something else, get the general text.
  const bool isOneLife =
      rewards.size() == 1 && rewards[0].Id == RewardIds::LivesRegeneratable && rewards[0].Amount == 1;
  LocalizedRichUiText::Show(VideoButton->Object().GetComponentInChildren<Label>(true),
                            isOneLife ? "WATCH_VIDEO_FOR_LIFE_BUTTON" : "WATCH_VIDEO_BUTTON");
}

void OutOfLivesPopup::OnPurchaseSuccess() {
  // Copied first, because closing may clean up or destroy the popup together with its members.
  // Running it after Close also lets it open the next popup without this one in the way.
  // AfterConnecting and Back keep the same order.
  const Action next = _onObtained;
  Close();
  LivesPopups::ShowLivesFullBanner(next);
}

void OutOfLivesPopup::AskOrConnect() {
  if (Services::Need<ISocialService>().IsLoggedIntoFacebookSdk()) {
    FriendsPopups::OpenAskForLivesPopup();
    return;
  }
  // Friends can be asked only after logging in, so this connects first, and AfterConnecting
  // decides how to go on.
  SocialPopups::DoConnectToFacebookPopupFlow(FacebookConnectEntryPointOptions::OutOfLivesPopupAskFriends,
                                             [self = Handle(this)] {
                                               if (self) self->AfterConnecting();
                                             });
}

// One life is enough to continue: with a maximum of 5, 4 missing lives run the action, but 5
// don't. If the login didn't succeed and there are still no lives, the popup simply stays open.
void OutOfLivesPopup::AfterConnecting() {
  FacebookButton->Refresh();
  // The new account may have lives.
  if (CountMissingLives() < LivesModule::GenerationMax) {
    const Action next = _onObtained;
    Close();
    SafeInvoke(next);
  } else if (Services::Need<ISocialService>().IsLoggedIntoFacebookSdk()) {
    FriendsPopups::OpenAskForLivesPopup();
  }
}

void OutOfLivesPopup::Back() {
  const bool isInLevel = _source == SpendCoinEntryPointOptions::InLevel;
  if (isInLevel) logger.Debug("Need To Exit the level");
  // Inside a level, giving up must run the failure action, which takes the player out of it.
  // Elsewhere closing is enough, so the action stays empty.
  const Action next = isInLevel ? _onFailed : nullptr;
  Close();
  SafeInvoke(next);
}

Popup* LivesPopups::OpenBuyMoreLivesPopup(const std::string& source, Action onObtained, Action onFailed) {
  // The returned popup tells the caller whether an offer opened. LostALifePopup uses this to
  // decide who handles the exit.
  return Open<OutOfLivesPopup>("OutOfLivesPopup", &OutOfLivesPopup::Populate, source, std::move(onObtained),
                               std::move(onFailed));
}
