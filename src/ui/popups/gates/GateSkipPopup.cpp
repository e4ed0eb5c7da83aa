#include "ui/popups/gates/GateSkipPopup.h"

#include "context/ApplicationContext.h"
#include "context/KQAnalyticsOptions.h"
#include "engine/resources/ObjectLink.h"
#include "engine/utilities/RewardablesContent.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/localization/LocalizationManager.h"
#include "level/view/content/ContentAccessor.h"
#include "liveops/store/StoreManager.h"
#include "meta/catalogue/NodeProfile.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/GateProgressProfile.h"
#include "meta/progress/KQStandardLevelAnalytics.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/popups/KQPopupAccessor.h"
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

void GateSkipPopup::Populate(std::shared_ptr<GateNodeProfile> node,
                             std::shared_ptr<GateProgressProfile> progress, GateNodeButton* button,
                             VideoAdRewardsModule* video) {
  _nodeProfile = std::move(node);
  _gateProgress = std::move(progress);
  _gateNodeButton = button;
  _videoModule = video;
  const auto product = ApplicationContext::Instance()->StoreManager->GetGateSkipProdut();
  SkipCoinsPriceLbl->Text = product ? product->GetCoinCostText() : "N/A";
  RefreshVideoAdButton();

  const int skips = _gateProgress->NumberOfSkippedLevels;
  const std::string from = MysteryBoxModule::GetMysteryBoxTypeForNumberOfSkips(skips);
  const std::string to = MysteryBoxModule::GetMysteryBoxTypeForNumberOfSkips(skips + 1);
  MysteryBoxEffectLbl->Text = LocalizationManager::Instance->Localize("boss_skip_" + from);
  const ContentAccessor* accessor = ContentAccessor::Instance();
  if (const auto* content = accessor ? accessor->GetContent<RewardablesContent>() : nullptr) {
    FromMysteryBox->Sprite = content->GetIconForRewardable(from);
    ToMysteryBox->Sprite = content->GetIconForRewardable(to);
  }
  BaseAudioManager::PlayAudio("sfx_mysterybox_move");
}

void GateSkipPopup::OnStart() {
  OnAnswer(SkipWithCoinsBtn, [this] { BuySkipWithCoins(); });
}

void GateSkipPopup::RefreshVideoAdButton() {
  // Nobody shows videos yet, so the module allows none.
  SkipWithVideoBtn->Object().SetActive(_videoModule && _videoModule->AreVideoAdsAllowed(false));
}

void GateSkipPopup::BuySkipWithCoins() {
  // Without enough coins neither callback comes, and the popup waits behind the store.
  AskAgain();
  StoreManager& store = *ApplicationContext::Instance()->StoreManager;
  store.PurchaseItem(store.GetGateSkipProdut(), SpendCoinEntryPointOptions::GateSkip,
                     [this](const StoreManager::ProductPtr& bought) { RewardSkip("coin", bought.get()); });
}

void GateSkipPopup::RewardSkip(const std::string& skipType, const Product* product) {
  using Parameters = KQAnalyticsParameterOptions;
  const MiniLevelList levels = _nodeProfile->GetConnectedLevelIds();
  const size_t skipped = static_cast<size_t>(_gateProgress->NumberOfDefeatedLevels);
  const auto setup = skipped < levels.size() ? levels[skipped]->Setup : nullptr;
  _gateProgress->Skip();
  AnalyticsEventService::Send(
      KQAnalyticsEventOptions::LevelBossSkip,
      {{Parameters::LevelMode, KQStandardLevelAnalytics::GetLevelMode(setup ? setup->Id : "")},
       {Parameters::LevelGateSkipType, skipType},
       {Parameters::SpendCoinsAmount, product ? product->GetCoinCost() : 0}});
  ClientSessionData::NeedToAnimateGateTruckMovingToNextLevel = true;
  if (_gateNodeButton) _gateNodeButton->RefreshProgress();
  Close();
}

Popup* KQPopupAccessor::OpenGateSkipPopup(std::shared_ptr<GateNodeProfile> gate,
                                          std::shared_ptr<SagaMapProgressProfile> progress,
                                          GateNodeButton* button) {
  const auto gateProgress = progress ? progress->GetGateProgress(gate.get(), true) : nullptr;
  if (!gateProgress) return nullptr;
  return Open<GateSkipPopup>("GateSkipPopup", &GateSkipPopup::Populate, gate, gateProgress, button,
                             &ApplicationContext::Instance()->RewardablesManager->VideoAds);
}
