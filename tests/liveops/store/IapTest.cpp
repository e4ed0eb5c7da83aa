#include "KilledProgram.h"
#include "PaidOrders.h"
#include "SentEvents.h"
#include "TestShop.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

constexpr const char* folderVariable = "GAME_SHOP_FOLDER";
constexpr const char* verification = "GooglePlayBuyGoodsRequest";
constexpr int coinsOfPack = 500;

class IapTest : public testing::Test {
 protected:
  IapTest() {
    ProfileParser::AddConverters(PlayerData::MakeConverters());
    TextResources::SetFolder(GAME_SOURCE_FOLDER "/data");
    Folder = std::filesystem::temp_directory_path() / "iap-test-XXXXXX";
    EXPECT_TRUE(mkdtemp(Folder.data()));
  }
  ~IapTest() override { std::filesystem::remove_all(Folder); }
  static std::string TextOf(const AnalyticsInput& event, const char* key) {
    const AnyValue* value = event.Parameters.Find(key);
    if (!value) return "";
    if (const auto* text = value->As<std::string>()) return *text;
    const auto* number = value->As<int64_t>();
    return number ? std::to_string(*number) : "?";
  }

  std::string Folder;
  SentEvents Events{{"purchase_coins-click", "purchase_coins-provider-received",
                     "purchase_coins-provider-completed", "purchase_coins-delivered",
                     "purchase_coins-confirm", "purchase_coins-cancel", "purchase_coins-fail"}};
};

}  // namespace

TEST_F(IapTest, APackIsPaidCheckedAndDelivered) {
  TestShop shop(Folder);
  const int before = shop.Coins();
  StoreManager::SendIAPPurchaseClickAnalytics(*shop.Store.GetProduct("coins.499"), "test");
  EXPECT_EQ(shop.Buy("coins.499"), "bought");
  EXPECT_EQ(shop.Coins(), before + coinsOfPack);
  EXPECT_THAT(Events.Keys(), ElementsAre("purchase_coins-click", "purchase_coins-provider-received",
                                         "purchase_coins-provider-completed", "purchase_coins-delivered",
                                         "purchase_coins-confirm"));
  EXPECT_EQ(TextOf(Events.All().back(), "quantity"), "500");
  EXPECT_EQ(TextOf(Events.All().back(), "quantity_cumulative"), "500");
  const PurchaseHistoryData& history = shop.History();
  EXPECT_TRUE(history.PendingTransactions.empty());
  EXPECT_EQ(history.NumberOfCoinIAPPackagesPurchased, 1);
}

TEST_F(IapTest, WhatIsNotPaidIsNotDelivered) {
  TestShop shop(Folder);
  const int before = shop.Coins();
  BillingPlugin::AutomaticAnswer = BillingPlugin::Answer::Cancel;
  EXPECT_THAT(shop.Buy("coins.499"), HasSubstr("canceled"));
  BillingPlugin::AutomaticAnswer = BillingPlugin::Answer::Fail;
  shop.Buy("coins.499");
  BillingPlugin::AutomaticAnswer = BillingPlugin::Answer::Pay;
  shop.Online().AddFault({.Kind = OnlineFault::Kinds::Refused,
                          .Request = verification,
                          .Text = R"({"verificationError":"1"})",
                          .Count = 1});
  EXPECT_THAT(shop.Buy("coins.499"), HasSubstr("Verification Failed"));
  EXPECT_EQ(shop.Coins(), before);
  EXPECT_THAT(Events.Keys(),
              ElementsAre("purchase_coins-cancel", "purchase_coins-fail", "purchase_coins-provider-received",
                          "purchase_coins-provider-completed", "purchase_coins-fail"));
}

TEST_F(IapTest, APaymentWhoseAnswerWasLostIsNotAskedForTwice) {
  TestShop shop(Folder);
  const int before = shop.Coins();
  shop.Online().AddFault({.Kind = OnlineFault::Kinds::AnswerLost, .Request = "BillingPurchase", .Count = 1});
  EXPECT_TRUE(StoreManager::IsPending(shop.Buy("coins.499")));
  EXPECT_THAT(shop.Buy("coins.499"), HasSubstr(BillingPlugin::AlreadyOwned));
  EXPECT_TRUE(shop.RunUntil([&] { return shop.Coins() == before + coinsOfPack; }));
  EXPECT_EQ(shop.Buy("coins.499"), "bought");
  EXPECT_EQ(shop.Coins(), before + 2 * coinsOfPack);
}

TEST_F(IapTest, APaymentThatWaitsComesWhileTheGameRuns) {
  TestShop shop(Folder);
  const int before = shop.Coins();
  BillingPlugin::AutomaticAnswer = BillingPlugin::Answer::Pending;
  EXPECT_TRUE(StoreManager::IsPending(shop.Buy("coins.499")));
  EXPECT_EQ(shop.Coins(), before);
  for (int i = 0; i <= BillingPlugin::SecondsToWait; ++i) shop.Frame(1);
  EXPECT_TRUE(shop.RunUntil([&] { return shop.Coins() == before + coinsOfPack; }));
}

// An order that the back end knows already is delivered, but counts nowhere.
TEST_F(IapTest, AKnownReceiptIsDeliveredUnconfirmed) {
  TestShop shop(Folder);
  shop.Online().AddFault({.Kind = OnlineFault::Kinds::Refused,
                          .Request = verification,
                          .Text = R"({"verificationError":"3"})",
                          .Count = 1});
  const int before = shop.Coins();
  EXPECT_EQ(shop.Buy("coins.499"), "bought");
  EXPECT_EQ(shop.Coins(), before + coinsOfPack);
  EXPECT_EQ(Events.Keys().back(), "purchase_coins-delivered");
}

TEST_F(IapTest, WhatWasPaidComesAfterTheNextStartWhicheverAnswerWasLost) {
  int expected = 0;
  for (const char* lost : {"BillingPurchase", "BillingConsume", verification, "ConsumeVirtualGoodRequest"}) {
    for (const auto kind : {OnlineFault::Kinds::AnswerLost, OnlineFault::Kinds::Away}) {
      // A payment that never arrived is none.
      const bool isPaid = lost != std::string("BillingPurchase") || kind == OnlineFault::Kinds::AnswerLost;
      {
        TestShop shop(Folder);
        if (expected == 0) expected = shop.Coins();
        EXPECT_EQ(shop.Coins(), expected);
        shop.Online().AddFault({.Kind = kind, .Request = lost, .Count = 1});
        const std::string result = shop.Buy("coins.499");
        EXPECT_TRUE(result == "bought" || StoreManager::IsPending(result)) << result;
      }
      if (isPaid) expected += coinsOfPack;
      TestShop shop(Folder);
      shop.Finish();
      EXPECT_EQ(shop.Coins(), expected) << lost;
    }
  }
}

// Otherwise an offer that stands once could be bought again, and would bring something else.
TEST_F(IapTest, APaymentKnowsAfterTheNextStartWhatItWasFor) {
  int before = 0;
  {
    TestShop shop(Folder);
    before = shop.Coins();
    shop.Online().AddFault(
        {.Kind = OnlineFault::Kinds::AnswerLost, .Request = "BillingPurchase", .Count = 1});
    shop.Online().AddFault({.Kind = OnlineFault::Kinds::Away, .Request = verification, .Count = 1});
    const auto offer = shop.Store.GetProduct("coins.499")->Copy();
    offer->Rewards = {{"coin", 7}};
    offer->SoldOnceBy = "this run";
    std::string result;
    shop.Store.PurchaseItem(offer, "test", nullptr, [&](const std::string& error) { result = error; });
    ASSERT_TRUE(shop.RunUntil([&] { return !result.empty(); }));
  }
  {
    TestShop shop(Folder);
    shop.Finish();
    ASSERT_EQ(shop.History().PendingTransactions.size(), 1u);
    const IapTransaction& paid = *shop.History().PendingTransactions.front();
    EXPECT_TRUE(paid.Receipt);
    EXPECT_EQ(paid.Product->SoldOnceBy, "this run");
  }
  TestShop shop(Folder);
  shop.Finish();
  EXPECT_EQ(shop.Coins(), before + 7);
  EXPECT_EQ(Events.Keys().back(), "purchase_coins-confirm");
  EXPECT_EQ(TextOf(Events.All().back(), BaseAnalytics::Parameters::Source), "store_purchase");
}

// Runs only as the child of the test below.
TEST(KilledShop, DISABLED_BuysUntilKilled) {
  const char* folder = getenv(folderVariable);
  ASSERT_TRUE(folder);
  ProfileParser::AddConverters(PlayerData::MakeConverters());
  TextResources::SetFolder(GAME_SOURCE_FOLDER "/data");
  TestShop shop(folder);
  int bought = 0;
  do {
    shop.Buy("coins.499");
  } while (KilledProgram::Tell(++bought));
}

TEST_F(IapTest, EachPaidPackIsDeliveredOnceHoweverOftenTheGameIsKilled) {
  setenv(folderVariable, Folder.c_str(), 1);
  int start = 0;
  {
    TestShop shop(Folder);
    start = shop.Coins();
    shop.Account.SaveNow();
  }
  for (int round = KilledProgram::Rounds(3); round > 0; --round) {
    ASSERT_TRUE(KilledProgram::Run("KilledShop.DISABLED_BuysUntilKilled", 60000))
        << "the shop ended by itself";
  }
  TestShop shop(Folder);
  shop.Finish();
  PaidOrders paid(shop.Online());
  paid.Ask();
  ASSERT_TRUE(shop.RunUntil([&] { return paid.Products.has_value(); }));
  const int packs = static_cast<int>(paid.Products->size());
  EXPECT_GT(packs, 0);
  EXPECT_EQ(shop.Coins(), start + coinsOfPack * packs);
}
