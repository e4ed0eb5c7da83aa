/*
 * Puts together a shop that a test can buy from: a billing plugin, the processor that reaches it
 * through a provider, and the store on top. The constructor registers these parts as services,
 * starts the device and runs it until the processor is connected. A test then calls Buy, which
 * waits for the outcome of one purchase, or Finish, which lets pending requests run out.
 */
#pragma once

#include <gmock/gmock.h>

#include "TestContent.h"
#include "framework/profiles/ProfileParser.h"
#include "framework/resources/TextResources.h"
#include "liveops/store/AndroidIapProvider.h"
#include "liveops/store/StoreIapProcessor.h"
#include "liveops/store/StoreManager.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/MysteryBoxProfiles.h"
#include "meta/rewards/RewardableItemSettings.h"
#include "sdk/liveops/LiveOpsClient.h"
#include "services/adapters/LeanplumGameService.h"
#include "services/online/OnlineDevice.h"

/// A run of an `OnlineDevice` with the real-money shop. `folder` contains the saved player, and the online
/// folder unless `online` names another one.
class TestShop : public OnlineDevice {
 public:
  explicit TestShop(const std::string& folder, const std::string& online = "",
                    const std::optional<OnlineFault>& faultAtStart = std::nullopt)
      : OnlineDevice(folder, online.empty() ? folder + "/online" : online),
        _plugin(OnlineDevice::Store),
        _rewards(Player),
        _liveOps(std::make_shared<LiveOpsClient>(OnlineDevice::Store, folder)),
        Processor(Account, BackEndService, [this] { return std::make_unique<AndroidIapProvider>(_plugin); }),
        Store(Player, _rewards) {
    // The answer is static and outlives a shop, so a test that wants another one has to set it
    // after constructing the shop.
    BillingPlugin::AutomaticAnswer = BillingPlugin::Answer::Pay;
    _content.Add<StoreProductsProfile>("", StoreProductsProfile::StoreIAPSupplierKey);
    // One slot with a single option leaves nothing to chance, so tests can count on 20 coins.
    _content.Add<StandardRewardsMysteryBoxesProfile>(R"({"MysteryBoxes": {"mystery_gold": {"ItemSlots":
      [{"coin": {"Options": [{"Id": "coin", "Value": 20, "Weight": 1}]}}]}}})");
    Provide(Processor), Provide(Store), Provide(_liveOps), Provide(_locks);
    Provide(static_cast<RewardablesManager&>(_rewards));
    // Has to come before Start, so that the first requests can already meet the fault.
    if (faultAtStart) Online().AddFault(*faultAtStart);
    Start();
    Store.AsyncInitialize(nullptr);
    Await([this](auto done) { Processor.AsyncInitialize(done); });
    // A fault can leave the online store unavailable. Waiting ends then too, without a connection.
    EXPECT_TRUE(RunUntil([this] { return Processor.IsConnectedToIAPProvider() || !Online().IsAvailable(); }));
  }
  // Runs before the members are destroyed, so requests get up to five seconds to end while the
  // shop is still complete.
  ~TestShop() { Online().WaitUntilIdle(std::chrono::seconds(5)); }

  // The member Store hides the one of the base class, hence the qualified name.
  OnlineStore& Online() { return OnlineDevice::Store; }
  /// Waits until no request is pending.
  void Finish() {
    // Handling an answer in a frame may lead to another request, so waiting and running frames
    // take turns.
    for (int i = 0; i < 6; ++i) {
      Online().WaitUntilIdle(std::chrono::seconds(5));
      RunUntil([frames = 0]() mutable { return ++frames > 3; });
    }
  }
  /// Buys the product and returns "bought" or the error.
  std::string Buy(const std::string& sku) {
    // Stays empty until one of the two callbacks has run, which is how the loop below knows that
    // the purchase is over.
    std::string result;
    Store.PurchaseItem(
        Store.GetProduct(sku), "test", [&](const auto&) { result = "bought"; },
        [&](const std::string& error) { result = error; });
    EXPECT_TRUE(RunUntil([&] { return !result.empty(); }));
    return result;
  }
  PurchaseHistoryData& History() { return Account.PlayerData->History.Purchase; }

 private:
  TestContent _content;
  BillingPlugin _plugin;
  KQRewardablesManager _rewards;
  RewardableItemSettings _locks;
  LeanplumGameService _liveOps;

 public:
  // Declared after the plugin and the rewards, so that both are created later and destroyed
  // earlier than what they refer to.
  StoreIapProcessor Processor;
  StoreManager Store;
};
