/*
 * Checks the prices and sales of the store, first with small made-up content and then with the
 * content shipped with the game. The fixture fills the content, initializes the store from it, and
 * collects purchase results and openings of the coin store in one list, so a test can compare
 * their order. Sales for coins work completely, while those for real money end with an error
 * because there is no log-in. The last test uses neither the fixture's products nor its list, but
 * builds its own store.
 */
#include <gmock/gmock.h>

#include <filesystem>

#include "SentEvents.h"
#include "TestContent.h"
#include "TestFolder.h"
#include "framework/core/Services.h"
#include "liveops/store/IStoreUIController.h"
#include "liveops/store/StoreIapProcessor.h"
#include "liveops/store/StoreManager.h"
#include "meta/PlayerWithMap.h"
#include "meta/account/AccountManager.h"
#include "meta/account/KQDataStore.h"
#include "meta/player/BoosterOptions.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "meta/rewards/RewardableItemSettings.h"
#include "meta/rewards/TimedReward.h"
#include "meta/rewards/TimedRewardId.h"
#include "sdk/backend/BackEnd.h"
#include "services/online/GameSparksService.h"

using testing::ElementsAre;

namespace {

/// Shop services without a log-in, so that real-money purchases are not available.
struct NoRealMoney {
  // The order of the members matters, as each one is built from those above it.
  KQDataStore File;
  AccountManager Account{File};
  OnlineStore Online{MakeTestFolder()};
  BackEnd Server{Online};
  GameSparksService BackEndService{Account, Server};
  Provided<StoreIapProcessor> Processor{Account, BackEndService, nullptr};
};

class StoreTest : public PlayerWithMap {
 protected:
  StoreTest() {
    // Contains odd entries on purpose: two gate skips with the same id, of which the first counts,
    // a product without a price, and one whose amount of 5 differs from the price in its SKU.
    _content.Add<StoreProductsProfile>(R"({"AvailableProducts": [
      {"UniqueId": "default_gate_skip", "Identifier": "gate_skip", "CostType": 0, "CostAmount": 99.9},
      {"UniqueId": "default_gate_skip", "Identifier": "gate_skip", "CostType": 0, "CostAmount": 1},
      {"UniqueId": "pops", "Identifier": "booster_tile-pop", "CostType": 0, "CostAmount": 10,
       "Rewards": [{"Id": "booster_tile-pop", "Amount": 3}]},
      {"UniqueId": "forgotten", "Identifier": "booster_tile-pop", "CostType": 0,
       "Rewards": [{"Id": "booster_tile-pop", "Amount": 99}]},
      {"UniqueId": "tub", "Sku": "coins.2099", "CostType": 1, "CostAmount": 5,
       "Rewards": [{"Id": "coin", "Amount": 500}]}]})",
                                       StoreProductsProfile::StoreSoftSupplierKey);
    // The first offer names a scheme that doesn't exist, so its price is fixed. The second costs
    // 900 times the multiplier of the highest bound reached.
    _content.Add<DynamicExtraMovesStoreProfile>(R"({"Products": [
        {"Identifier": "extra_moves", "CostType": 0, "CostAmount": 600, "OptionalPricingSchemeId": "none"},
        {"Identifier": "extra_moves", "CostType": 0, "CostAmount": 900, "OptionalPricingSchemeId": "near"}],
      "PricingSchemes": {"near": {"AffectedBy": "GoalProgress", "Prices": [{"LowerBound": 0, "Multiplier": 1},
        {"LowerBound": 0.5, "Multiplier": 1.5}, {"LowerBound": 0.9, "Multiplier": 2}]}}})");
    // Comes after the content, from which the store takes its products.
    Store.AsyncInitialize(nullptr);
    _services.Set<IStoreUIController>(std::make_shared<Screens>(Results));
  }
  /// Records the entry point each time the coin store opens.
  struct Screens : IStoreUIController {
    explicit Screens(std::vector<std::string>& opened) : Opened(opened) {}
    void InitiatePurchase(const ProductPtr&, const std::string&, Answer) override {}
    void OpenCoinStore(const std::string& entryPoint) override { Opened.push_back(entryPoint); }
    std::vector<std::string>& Opened;
  };
  // A purchase that fails for lack of coins calls neither callback. It shows up in the list only
  // through the entry point of the coin store.
  void Buy(const StoreManager::ProductPtr& product) {
    Store.PurchaseItem(
        product, "source", [this](const auto& bought) { Results.push_back("bought " + bought->Identifier); },
        [this](const std::string& error) { Results.push_back("failed: " + error); });
  }
  // Returns a reference, so that tests can also set the balance.
  int32_t& Coins() { return Player().PlayerData().CoinBalance; }

  TestContent _content;
  KQRewardablesManager Rewards{Player()};
  NoRealMoney _noRealMoney;
  Provided<StoreManager> Store{Player(), Rewards};
  std::vector<std::string> Results;
  Services _services;
};

}  // namespace

TEST_F(StoreTest, ExtraMovesCostWhatTheOfferAndTheGoalSay) {
  struct Case {
    int Offer;
    float Progress, Price;
  };
  // Offers count from 1, and numbers out of range get the nearest offer: 0 the first, 7 the last.
  // A progress of 0.5 already reaches its bound, which gives 900 * 1.5 = 1350, and 0.95 gives 900
  // * 2 = 1800. Values below the lowest bound leave the base price.
  for (const auto& [offer, progress, price] :
       {Case{1, 0.5, 600}, {0, 1, 600}, {2, -1, 900}, {2, 0.2, 900}, {2, 0.5, 1350}, {7, 0.95, 1800}}) {
    EXPECT_EQ(Store.GetExtraMoves(offer, {{"GoalProgress", progress}})->GetCost(), price)
        << offer << progress;
  }
  EXPECT_EQ(Store.GetExtraMoves(2, {})->GetCost(), 900);

  SentEvents events({"spend_extra-moves", "spend_all", "spend_soft-bundle"});
  // Exactly the price at half the progress, which has to be enough and leave nothing.
  Coins() = 1350;
  Buy(Store.GetExtraMoves(2, {{"GoalProgress", 0.5f}}));
  EXPECT_EQ(Coins(), 0);
  // The soft bundle event is recorded as well, so its absence from this list is part of the check.
  EXPECT_THAT(events.Keys(), ElementsAre("spend_extra-moves", "spend_all"));
}

TEST_F(StoreTest, SellsForWholeCoinsAndRefusesTheRest) {
  // The boosters cost 10 and leave 99. The gate skip costs 99.9, of which only the 99 whole coins
  // are charged, so the balance ends at 0.
  Coins() = 109;
  Buy(Store.GetProduct("pops"));
  EXPECT_EQ(Player().PlayerData().BoosterInventory.Get("booster_tile-pop"), 3);
  Buy(Store.GetProduct("gate_skip"));
  EXPECT_EQ(Coins(), 0);
  Buy(Store.GetProduct("pops"));
  Buy(Store.GetProduct("coins.2099"));
  // A missing product is reported as a failure with an empty text.
  Buy(nullptr);
  EXPECT_FALSE(Store.GetProduct("forgotten")) << "what has no price isn't free";
  EXPECT_EQ(Coins(), 0);
  EXPECT_THAT(Results, ElementsAre("bought booster_tile-pop", "bought gate_skip", "not_enough_coins_to_spend",
                                   "failed: Services are not available.", "failed: "));
  // The three refused purchases must not enter the history.
  EXPECT_THAT(Player().PlayerData().History.Purchase.PurchaseList,
              ElementsAre("booster_tile-pop", "gate_skip"));
  // The price comes from the SKU, not from the amount of 5 in the content.
  EXPECT_FLOAT_EQ(Store.GetProduct("tub")->GetCost(), 20.99f);
}

TEST_F(StoreTest, KeepsItsProductsIfNewContentHasDuplicates) {
  struct : ILiveOpsVariableDatabase {
    std::optional<std::shared_ptr<LiveOpsVariableProfile>> GetVariableProfileForKey(
        const LiveOpsEventIdentifier&) override {
      return std::nullopt;
    }
  } noEvents;
  auto& variables = Services::Need<LiveOpsVariableService>();
  // The service keeps a pointer to this local object, which therefore has to exist while the
  // content is applied.
  variables.VariableDatabase = &noEvents;
  // In the first round both new products are called "pops", so the store keeps its old ones and
  // the price of 10. In the second the ids differ, and the new price of 20 applies.
  for (const auto& [second, price] : {std::pair("pops", 10), {"other", 20}}) {
    _content.Add<StoreProductsProfile>(fmt::format(R"({{"AvailableProducts": [
        {{"UniqueId": "pops", "Identifier": "booster_tile-pop", "CostType": 0, "CostAmount": 20}},
        {{"UniqueId": "{}", "Identifier": "booster_row", "CostType": 0, "CostAmount": 30}}]}})",
                                                   second),
                                       StoreProductsProfile::StoreSoftSupplierKey);
    variables.ApplyDownloadedContent(true);
    EXPECT_EQ(Store.GetProduct("pops")->GetCoinCost(), price) << second;
  }
}

// These files can be changed without compiling the game.
TEST_F(PlayerWithMap, ShippedContentFitsTogether) {
  // Has to be registered before the content that is parsed with it.
  ProfileParser::AddConverter(MakePrerequisiteConverter());
  TestContent content;
  content.Add<StandardRewardsMysteryBoxesProfile>().Add<CustomRewardsMysteryBoxesProfile>();
  content.Add<RewardsMysteryBoxTriggerPointsProfile>().Add<RewardableItemSettingsProfile>();
  content.Add<StoreProductsProfile>("", StoreProductsProfile::StoreSoftSupplierKey);
  content.Add<DynamicExtraMovesStoreProfile>();
  KQRewardablesManager rewards(Player());
  const NoRealMoney noRealMoney;
  Provided<StoreManager> store(Player(), rewards);
  store.AsyncInitialize(nullptr);

  const RewardableItemSettings items;
  for (const std::string& booster : BoosterOptions::Available()) {
    EXPECT_GT(items.GetLevelUnlockForBooster(booster), 0) << booster;
    EXPECT_TRUE(store.GetDefaultProduct(booster)) << booster;
  }
  // The boosters' slots are ordered by the level that unlocks them.
  const auto unlock = [&](const std::string& booster) { return items.GetLevelUnlockForBooster(booster); };
  // Boosters unlocked at the same level may stand in any order.
  EXPECT_TRUE(std::ranges::is_sorted(BoosterOptions::PreGame(), {}, unlock));
  EXPECT_TRUE(std::ranges::is_sorted(BoosterOptions::MidGame(), {}, unlock));
  EXPECT_TRUE(store.GetLivesProdut());
  EXPECT_TRUE(store.GetGateSkipProdut());
  EXPECT_LT(store.GetExtraMoves(1, {{"GoalProgress", 0}})->GetCost(),
            store.GetExtraMoves(1, {{"GoalProgress", 1}})->GetCost());

  // Every reward has to be one that the game can grant, in a positive amount. The id of a timed
  // reward is first reduced to the reward it is based on, and one that can't be parsed throws,
  // which fails the test.
  const auto expectRewards = [&](const std::vector<RewardGrant>& grants) {
    for (const RewardGrant& grant : grants) {
      const bool isTimed = grant.Id.starts_with(TimedReward::REWARD_ID_PREFIX);
      const std::string id = isTimed ? TimedRewardId::Parse(grant.Id).value().BaseRewardId : grant.Id;
      EXPECT_TRUE(std::ranges::count(rewards.GetAllPossibleRewardables(), id)) << grant.Id;
      EXPECT_GT(grant.Amount, 0) << grant.Id;
    }
  };
  for (const auto& product : store.GetCurrentStore().GetAllProducts()) expectRewards(product->Rewards);
  auto& boxes = *rewards.GetModule<MysteryBoxModule>();
  // Collects the boxes from three sources: the tiers, the diamond box, and the groups tied to
  // places on the map. Each of those places has to exist as a node.
  std::vector<std::string> ids = MysteryBoxModule::GetMysteryBoxTiers();
  ids.push_back(boxes.GetDiamondMysteryBox(false));
  const Content<RewardsMysteryBoxTriggerPointsProfile> triggers;
  for (const auto& [location, group] : triggers->MysteryBoxIdentifierGroupsByNodeLocation) {
    EXPECT_TRUE(Node(location)) << location;
    for (const std::string& id : group.Values()) ids.push_back(id);
  }
  for (const std::string& id : ids) {
    const auto box = boxes.Open(id, "");
    // Stops the test here, because the lines below use the box.
    ASSERT_TRUE(box) << id;
    EXPECT_FALSE(box->Rewards.empty()) << id;
    expectRewards(box->Rewards);
  }
}
