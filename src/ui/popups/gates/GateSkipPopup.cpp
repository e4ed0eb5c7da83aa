/*
 * Offers the skip of a gate's next boss for coins or for a video. Both ways end in RewardSkip,
 * which records the skip, reports it, requests the truck's drive and closes the popup. Populate
 * has to run first, since it sets the gate whose progress the other methods look up. The purchase
 * and video callbacks can arrive after the popup is gone, so they hold a handle and check it.
 */
#include "ui/popups/gates/GateSkipPopup.h"

#include "context/KQAnalyticsOptions.h"
#include "engine/resources/ObjectLink.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "level/view/content/ContentAccessor.h"
#include "liveops/store/IStoreUIController.h"
#include "liveops/store/StoreManager.h"
#include "meta/catalogue/NodeProfile.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/GateProgressProfile.h"
#include "meta/progress/KQStandardLevelAnalytics.h"
#include "meta/progress/UniverseProgressModule.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/popups/MapPopups.h"
#include "presentation/views/RewardablesContent.h"
#include "services/ads/RewardedRewardedVideoAdDisplayer.h"
#include "ui/map/MainPathNodeButton.h"

void GateSkipPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("SkipWithVideoBtn", SkipWithVideoBtn, FieldRule::Required);
  fields("SkipWithCoinsBtn", SkipWithCoinsBtn, FieldRule::Required);
  fields("SkipCoinsPriceLbl", SkipCoinsPriceLbl, FieldRule::Required);
  fields("MysteryBoxEffectLbl", MysteryBoxEffectLbl, FieldRule::Required);
  fields("FromMysteryBox", FromMysteryBox, FieldRule::Required);
  fields("ToMysteryBox", ToMysteryBox, FieldRule::Required);
}

std::shared_ptr<GateProgressProfile> GateSkipPopup::GetProgress() const {
  // Looked up anew on each call. Populate and RewardSkip use the result unchecked and rely on
  // OpenGateSkipPopup, which opens the popup only for a gate with progress.
  return Services::Need<PlayerManager>().UniverseProgressModule.GetGateProgress(_nodeProfile.get());
}

void GateSkipPopup::Populate(std::shared_ptr<GateNodeProfile> node, GateNodeButton* button,
                             VideoAdRewardsModule* video) {
  _nodeProfile = std::move(node);
  _gateNodeButton = button;
  _videoModule = video;
  const auto product = Services::Need<StoreManager>().GetGateSkipProdut();
  SkipCoinsPriceLbl->Text = product ? product->GetCoinCostText() : "N/A";
  RefreshVideoAdButton();

  // The reward depends on the number of skips. With none so far, the icons show the box for 0
  // skips and the box for 1, and the text belongs to the first of them.
  const int skips = GetProgress()->NumberOfSkippedLevels;
  const std::string from = MysteryBoxModule::GetMysteryBoxTypeForNumberOfSkips(skips);
  const std::string to = MysteryBoxModule::GetMysteryBoxTypeForNumberOfSkips(skips + 1);
  MysteryBoxEffectLbl->Text = LocalizationManager::Instance->Localize("boss_skip_" + from);
  const ContentAccessor* accessor = ContentAccessor::Instance();
  // Without loaded content both icons stay as they are.
  if (const auto* content = accessor ? accessor->GetContent<RewardablesContent>() : nullptr) {
    FromMysteryBox->Sprite = content->GetIconForRewardable(from);
    ToMysteryBox->Sprite = content->GetIconForRewardable(to);
  }
  BaseAudioManager::PlayAudio("sfx_mysterybox_move");
}

void GateSkipPopup::OnStart() {
  OnAnswer(SkipWithCoinsBtn, [this] { BuySkipWithCoins(); });
  OnAnswer(SkipWithVideoBtn, [this] { BuySkipWithVideo(); });
}

void GateSkipPopup::RefreshVideoAdButton() {
  // Runs every frame through OnFrame, so the button follows changes in availability while the
  // popup is open. Without a video module it is hidden.
  SkipWithVideoBtn->Object().SetActive(_videoModule && _videoModule->AreVideoAdsAllowed(false));
}

void GateSkipPopup::BuySkipWithCoins() {
  const auto product = Services::Need<StoreManager>().GetGateSkipProdut();
  // The callback keeps the product, because RewardSkip reads its cost after the purchase.
  IStoreUIController::Buy(product, SpendCoinEntryPointOptions::GateSkip,
                          [self = Handle(this), product](PurchaseOutcome outcome) {
                            if (!self) return;
                            // Any outcome other than a purchase leaves the popup open for another
                            // answer.
                            if (outcome != PurchaseOutcome::Bought) return self->AskAgain();
                            self->RewardSkip("coin", product.get());
                          });
}

void GateSkipPopup::BuySkipWithVideo() {
  const char* entryPoint = V4VCEntryPointOptions::GateSkip;
  RewardedRewardedVideoAdDisplayer::ViewVideo(
      entryPoint, {{Product::GateSkip, 1}},
      [self = Handle(this)] {
        if (self) self->AskAgain();
      },
      [self = Handle(this), entryPoint] {
        if (!self) return;
        // No product means that the skip is reported with 0 coins.
        self->RewardSkip("v4vc", nullptr);
        AnalyticsEventService::Send(KQAnalyticsEventOptions::V4VCSkip,
                                    {{BaseAnalytics::Parameters::EntryPoint, entryPoint}});
      });
}

void GateSkipPopup::RewardSkip(const std::string& skipType, const Product* product) {
  using Parameters = KQAnalyticsParameterOptions;
  const MiniLevelList levels = _nodeProfile->GetConnectedLevelIds();
  const auto progress = GetProgress();
  // Read before Skip changes the progress, so that it is the index of the boss being skipped: with
  // 1 defeated, levels[1].
  const size_t skipped = static_cast<size_t>(progress->NumberOfDefeatedLevels);
  // An index past the end gives no setup, and the level mode is then looked up with an empty id.
  const auto setup = skipped < levels.size() ? levels[skipped]->Setup : nullptr;
  progress->Skip();
  AnalyticsEventService::Send(
      KQAnalyticsEventOptions::LevelBossSkip,
      {{Parameters::LevelMode, KQStandardLevelAnalytics::GetLevelMode(setup ? setup->Id : "")},
       {Parameters::LevelGateSkipType, skipType},
       {Parameters::SpendCoinsAmount, product ? product->GetCoinCost() : 0}});
  // Set before Close, so that the request is in place when the gate's popup appears again.
  Services::Need<ClientSessionData>().NeedToAnimateGateTruckMovingToNextLevel = true;
  if (_gateNodeButton) _gateNodeButton->RefreshProgress();
  Close();
}

Popup* MapPopups::OpenGateSkipPopup(std::shared_ptr<GateNodeProfile> gate, GateNodeButton* button) {
  // Callers have to expect null: a gate without progress opens no popup.
  if (!Services::Need<PlayerManager>().UniverseProgressModule.GetGateProgress(gate.get())) return nullptr;
  // The popup keeps a plain pointer to VideoAds, which belongs to the manager and must outlive the
  // popup.
  return Open<GateSkipPopup>("GateSkipPopup", &GateSkipPopup::Populate, gate, button,
                             &Services::Need<KQRewardablesManager>().VideoAds);
}
