/*
 * Buys coin packs for real money in a test shop while the online service loses, refuses or delays
 * chosen requests, then compares the coins, the pending payments and the sent events. A test
 * usually adds a fault, buys, and lets the shop run until the pack arrives or nothing more should
 * happen. Closing one shop and opening another on the same folder plays a restart, so blocks in
 * braces decide when the game ends. The billing answer and the clock are static, so they outlive
 * the shop under which they were set. The fixture holds the folder and the list of events, which
 * therefore span all shops of one test.
 */
#include "SentEvents.h"
#include "TestFolder.h"
#include "TestServer.h"
#include "TestShop.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/values/TimeUtils.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Faults with this name hit the check of the receipt, which comes after the provider has taken the
// money.
constexpr const char* Verification = "GooglePlayBuyGoodsRequest";
constexpr int CoinsOfPack = 500;
// Copied before a test replaces the clock, so that the test can restore it. As a global, it can
// also be used by lambdas without a capture.
int64_t (*const TrueTime)() = TimeUtils::Source;

class IapTest : public testing::Test {
 protected:
  IapTest() {
    ProfileParser::AddConverters(PlayerData::MakeConverters());
    TextResources::SetFolder(GAME_SOURCE_FOLDER "/data");
  }
  // Returns "" for a missing parameter and "?" for one that is neither text nor an integer, so a
  // failed comparison tells the two apart. The integer 500 becomes "500".
  static std::string TextOf(const AnalyticsInput& event, const char* key) {
    const AnyValue* value = event.Parameters.Find(key);
    if (!value) return "";
    if (const auto* text = value->As<std::string>()) return *text;
    const auto* number = value->As<int64_t>();
    return number ? std::to_string(*number) : "?";
  }

  const std::string Folder = MakeTestFolder();
  // The tests compare the whole list in order, so a repeated or unexpected event with one of these
  // names fails them too.
  SentEvents Events{{"purchase_coins-click", "purchase_coins-provider-received",
                     "purchase_coins-provider-completed", "purchase_coins-delivered",
                     "purchase_coins-confirm", "purchase_coins-cancel", "purchase_coins-fail"}};
};

}  // namespace

TEST_F(IapTest, APackIsPaidCheckedAndDelivered) {
  TestShop shop(Folder);
  const int before = shop.Coins();
  // Buying through the shop object doesn't send the click event, as the lists of the other tests
  // show, so it is sent by hand here.
  StoreManager::SendIAPPurchaseClickAnalytics(*shop.Store.GetProduct("coins.499"), "test");
  EXPECT_EQ(shop.Buy("coins.499"), "bought");
  EXPECT_EQ(shop.Coins(), before + CoinsOfPack);
  EXPECT_THAT(Events.Keys(), ElementsAre("purchase_coins-click", "purchase_coins-provider-received",
                                         "purchase_coins-provider-completed", "purchase_coins-delivered",
                                         "purchase_coins-confirm"));
  // The confirmation is the last event. Its two quantities are equal because this is the player's
  // first pack.
  EXPECT_EQ(TextOf(Events.All().back(), "quantity"), "500");
  EXPECT_EQ(TextOf(Events.All().back(), "quantity_cumulative"), "500");
  const PurchaseHistoryData& history = shop.History();
  EXPECT_TRUE(history.PendingTransactions.empty());
  EXPECT_EQ(history.NumberOfCoinIAPPackagesPurchased, 1);
}

TEST_F(IapTest, PricesFollowTheLanguage) {
  TestShop shop(Folder);
  // Looks up both the product and its price at each call, so that the polling below sees the new
  // format once the language has changed.
  const auto price = [&] { return shop.Store.GetPriceForProduct(*shop.Store.GetProduct("coins.499")); };
  EXPECT_EQ(price(), "$4.99");
  LocalizationManager texts("English", std::make_shared<SingleFileJsonLanguageLoader>("Localizations"));
  texts.ChangeCurrentLanguageTo("German");
  EXPECT_TRUE(shop.RunUntil([&] { return price() == "4,99 $"; })) << price();
}

TEST_F(IapTest, UnpaidPacksAreNotDelivered) {
  TestShop shop(Folder);
  const int before = shop.Coins();
  // The answer stays in force for later purchases. It has to return to Pay before the third one,
  // which would otherwise end at the provider and never reach the verification.
  BillingPlugin::AutomaticAnswer = BillingPlugin::Answer::Cancel;
  EXPECT_THAT(shop.Buy("coins.499"), HasSubstr("canceled"));
  BillingPlugin::AutomaticAnswer = BillingPlugin::Answer::Fail;
  shop.Buy("coins.499");
  BillingPlugin::AutomaticAnswer = BillingPlugin::Answer::Pay;
  shop.Online().AddFault({.Kind = OnlineFault::Kinds::Refused,
                          .Request = Verification,
                          .Text = R"({"verificationError":"1"})",
                          .Count = 1});
  EXPECT_THAT(shop.Buy("coins.499"), HasSubstr("Verification Failed"));
  EXPECT_EQ(shop.Coins(), before);
  // The first two purchases end at the provider and leave one event each. The third is paid, so it
  // is received and completed before the verification makes it fail.
  EXPECT_THAT(Events.Keys(),
              ElementsAre("purchase_coins-cancel", "purchase_coins-fail", "purchase_coins-provider-received",
                          "purchase_coins-provider-completed", "purchase_coins-fail"));
}

TEST_F(IapTest, APaymentWhoseAnswerWasLostIsNotAskedForTwice) {
  TestShop shop(Folder);
  const int before = shop.Coins();
  // The payment goes through and only its answer disappears. Of the three purchases below, the
  // first and the third are paid, hence two packs or 1000 coins at the end.
  shop.Online().AddFault({.Kind = OnlineFault::Kinds::AnswerLost, .Request = "BillingPurchase", .Count = 1});
  EXPECT_TRUE(StoreManager::IsPending(shop.Buy("coins.499")));
  EXPECT_THAT(shop.Buy("coins.499"), HasSubstr(BillingPlugin::AlreadyOwned));
  // The first pack has to arrive before the next purchase, because until then the provider refuses
  // the product as already owned.
  EXPECT_TRUE(shop.RunUntil([&] { return shop.Coins() == before + CoinsOfPack; }));
  EXPECT_EQ(shop.Buy("coins.499"), "bought");
  EXPECT_EQ(shop.Coins(), before + 2 * CoinsOfPack);
}

TEST_F(IapTest, APaymentThatWaitsComesWhileTheGameRuns) {
  TestShop shop(Folder);
  const int before = shop.Coins();
  BillingPlugin::AutomaticAnswer = BillingPlugin::Answer::Pending;
  EXPECT_TRUE(StoreManager::IsPending(shop.Buy("coins.499")));
  EXPECT_EQ(shop.Coins(), before);
  // Runs one frame more than SecondsToWait, so the waiting time has passed before the delivery is
  // expected.
  for (int i = 0; i <= BillingPlugin::SecondsToWait; ++i) shop.Frame(1);
  EXPECT_TRUE(shop.RunUntil([&] { return shop.Coins() == before + CoinsOfPack; }));
}

// The game ends before the answer to the payment arrives. Some payments are made while the device's clock is
// wrong.
TEST_F(IapTest, OnlyAPaymentThatWaitsIsWaitedForAfterTheNextStart) {
  using Answer = BillingPlugin::Answer;
  int expected = 0;
  // The shop lives only inside this lambda, so the game is over when it returns. It sets the
  // expected balance to one pack more than the shop had at its start, whether or not the pack will
  // arrive.
  const auto pay = [&](Answer answer) {
    TestShop shop(Folder);
    expected = shop.Coins() + CoinsOfPack;
    BillingPlugin::AutomaticAnswer = answer;
    shop.Online().AddFault(
        {.Kind = OnlineFault::Kinds::AnswerLost, .Request = "BillingPurchase", .Count = 1});
    shop.Buy("coins.499");
  };
  struct Payment {
    int64_t (*Clock)();
    Answer How;
  };
  // The plus sign turns the lambda into a plain function pointer, as the clock requires. Times are
  // in milliseconds, so this clock is ten seconds fast and the next one 400 days.
  const auto nearly = +[] { return TrueTime() + 10'000; };
  const auto nextYear = +[] { return TrueTime() + 400 * TimeUtils::MILLISECONDS_IN_A_DAY; };
  for (const Payment& payment :
       {Payment{nearly, Answer::Pay}, {nextYear, Answer::Pay}, {nextYear, Answer::Pending}}) {
    TimeUtils::Source = payment.Clock;
    pay(payment.How);
    // The clock is right again before the next start, so the saved payment seems to come from the
    // future. That must not hold up its delivery, not even for the payment left pending in the
    // third round.
    TimeUtils::Source = TrueTime;
    TestShop shop(Folder);
    shop.Finish();
    EXPECT_EQ(shop.Coins(), expected);
  }
  pay(Answer::Pending);
  TestShop shop(Folder);
  shop.Finish();
  // With a correct clock, a pending payment is still waited for after the restart, so the pack is
  // missing at first.
  EXPECT_EQ(shop.Coins(), expected - CoinsOfPack);
  // Buying again joins the waiting payment instead of starting another. The balance must then
  // reach exactly one pack more, as two packs would skip the expected value.
  EXPECT_TRUE(StoreManager::IsPending(shop.Buy("coins.499"))) << "he has been charged already";
  for (int i = 0; i <= BillingPlugin::SecondsToWait; ++i) shop.Frame(1);
  EXPECT_TRUE(shop.RunUntil([&] { return shop.Coins() == expected; }));
}

// The shop repeats the request without notifying the player again.
TEST_F(IapTest, APaymentWithoutAnAnswerFailsOnce) {
  TestShop shop(Folder);
  // Has no count, so the repeated requests in the loop below fail as well. Still, only one failure
  // event may appear.
  shop.Online().AddFault({.Kind = OnlineFault::Kinds::Away, .Request = Verification});
  EXPECT_TRUE(StoreManager::IsPending(shop.Buy("coins.499")));
  for (int i = 0; i < 5; ++i) {
    shop.Frame(20);
    shop.Finish();
  }
  EXPECT_THAT(Events.Keys(), ElementsAre("purchase_coins-provider-received",
                                         "purchase_coins-provider-completed", "purchase_coins-fail"));
}

// An order that the back end already knows is delivered but not counted as a new payment.
TEST_F(IapTest, AKnownReceiptIsDeliveredUnconfirmed) {
  TestShop shop(Folder);
  // Error 3 leads to delivery, while error 1 in the test of unpaid packs prevents it.
  shop.Online().AddFault({.Kind = OnlineFault::Kinds::Refused,
                          .Request = Verification,
                          .Text = R"({"verificationError":"3"})",
                          .Count = 1});
  const int before = shop.Coins();
  EXPECT_EQ(shop.Buy("coins.499"), "bought");
  EXPECT_EQ(shop.Coins(), before + CoinsOfPack);
  // A normal purchase would end with the confirmation, which is left out here.
  EXPECT_EQ(Events.Keys().back(), "purchase_coins-delivered");
}

TEST_F(IapTest, PaidPacksArriveAfterARestartWhicheverAnswerWasLost) {
  int expected = 0;
  // Eight rounds share one folder, and the balance carries over. All but the round in which the
  // payment request never arrived add a pack, so the last balance is 7 * 500 = 3500 above the
  // first.
  for (const char* lost : {"BillingPurchase", "BillingConsume", Verification, "ConsumeVirtualGoodRequest"}) {
    for (const auto kind : {OnlineFault::Kinds::AnswerLost, OnlineFault::Kinds::Away}) {
      // If the request never arrived, nothing was paid.
      const bool isPaid = lost != std::string("BillingPurchase") || kind == OnlineFault::Kinds::AnswerLost;
      {
        TestShop shop(Folder);
        if (expected == 0) expected = shop.Coins();
        // From the second round on, this also shows that one more start doesn't deliver an earlier
        // pack again.
        EXPECT_EQ(shop.Coins(), expected);
        shop.Online().AddFault({.Kind = kind, .Request = lost, .Count = 1});
        const std::string result = shop.Buy("coins.499");
        // Some lost answers delay the purchase and others come too late to matter to the buyer, so
        // both results are fine. A definite failure is not.
        EXPECT_TRUE(result == "bought" || StoreManager::IsPending(result)) << result;
      }
      if (isPaid) expected += CoinsOfPack;
      TestShop shop(Folder);
      shop.Finish();
      EXPECT_EQ(shop.Coins(), expected) << lost;
    }
  }
}

TEST_F(IapTest, PaidPacksArriveWithoutARestartWhicheverAnswerWasLost) {
  TestShop shop(Folder);
  int expected = shop.Coins();
  const auto deliveries = [&] { return std::ranges::count(Events.Keys(), "purchase_coins-delivered"); };
  for (const char* lost : {"BillingPurchase", "BillingConsume", Verification}) {
    const auto before = deliveries();
    shop.Online().AddFault({.Kind = OnlineFault::Kinds::AnswerLost, .Request = lost, .Count = 1});
    EXPECT_TRUE(StoreManager::IsPending(shop.Buy("coins.499"))) << lost;
    expected += CoinsOfPack;
    // Lets time pass so that the shop tries again by itself.
    shop.Frame(20);
    EXPECT_TRUE(shop.RunUntil([&] { return deliveries() > before; })) << lost;
    // Finishes all open work before comparing the coins, so that a second delivery of the same
    // payment would show up.
    shop.Finish();
    EXPECT_EQ(shop.Coins(), expected) << lost;
  }
}

// The phone's store keeps the payment and identifies the next player on this device as the same buyer.
TEST_F(IapTest, PacksStayWithTheirAccount) {
  const std::string online = Folder + "/shared", device = Folder + "/device";
  // Creates the player's account on another device. This device starts with a different account, and switches
  // to the player's when it connects.
  { ASSERT_TRUE(TestShop(Folder, online).Connect()); }
  // Expected balances of the player's account and of the device's own. The latter has to be read
  // before connecting, since afterwards the shop shows the player's coins.
  int paid = 0, own = 0;
  {
    TestShop shop(device, online);
    own = shop.Coins();
    ASSERT_TRUE(shop.Connect());
    paid = shop.Coins() + CoinsOfPack;
    // The pack is delivered, but the provider isn't told that it was used up, so it still holds
    // the payment at the next start.
    shop.Online().AddFault({.Kind = OnlineFault::Kinds::Away, .Request = "BillingConsume"});
    shop.Buy("coins.499");
    EXPECT_THAT(shop.Buy("coins.499"), HasSubstr(BillingPlugin::AlreadyOwned));
    EXPECT_TRUE(shop.RunUntil([&] { return shop.Coins() == paid; }));
    EXPECT_TRUE(shop.Settle());
    shop.Online().ClearFaults();
    shop.Disconnect();
    shop.Account.SaveNow();
  }
  TestShop shop(device, online);
  // The device's own account is active now. The payment still held by the provider must not add
  // coins to it.
  shop.Finish();
  EXPECT_EQ(shop.Coins(), own);
  ASSERT_TRUE(shop.Connect());
  shop.Finish();
  // The same amount as before the restart: the pack was already delivered to this account and must
  // not arrive twice.
  EXPECT_EQ(shop.Coins(), paid);
}

// Between the log-in to the player's account and the arrival of the player's document, the device still has
// its own player.
TEST_F(IapTest, APackThatWaitsForThePlayerIsNotDeliveredToTheDevicesOwnPlayer) {
  const std::string online = Folder + "/shared";
  for (const bool startsOnline : {false, true}) {
    SCOPED_TRACE(startsOnline);
    int paid = 0;
    {
      TestShop shop(Folder, online);
      ASSERT_TRUE(shop.Connect());
      EXPECT_TRUE(shop.Settle());
      paid = shop.Coins() + CoinsOfPack;
      shop.Online().AddFault(
          {.Kind = OnlineFault::Kinds::AnswerLost, .Request = "BillingPurchase", .Count = 1});
      EXPECT_TRUE(StoreManager::IsPending(shop.Buy("coins.499")));
    }
    // In the first round the service is away while the shop starts and returns right after, so the
    // log-in comes later than the start.
    const auto fault = startsOnline ? std::nullopt : std::optional(OnlineFault{OnlineFault::Kinds::Away});
    TestShop shop(fmt::format("{}/device {}", Folder, startsOnline), online, fault);
    shop.Online().ClearFaults();
    // Waits for the billing connection, so that the provider's open payment could already be
    // delivered at the moment of the log-in.
    EXPECT_TRUE(shop.RunUntil([&] {
      shop.Frame(1);
      return shop.Processor.IsConnectedToIAPProvider();
    }));
    const int own = shop.Coins();
    // Stretches the time between the log-in and the arrival of the player's document, in which a
    // delivery would go to the wrong player.
    shop.Online().AddFault(
        {.Kind = OnlineFault::Kinds::Slow, .Request = "AccountDetailsRequest", .Seconds = 0.2});
    ASSERT_TRUE(shop.Connect());
    shop.Online().ClearFaults();
    EXPECT_TRUE(shop.RunUntil([&] { return shop.Coins() == paid; }, 10'000)) << shop.Coins();
    EXPECT_TRUE(shop.Settle());
    shop.Disconnect();
    EXPECT_EQ(shop.Coins(), own);
  }
}

TEST_F(IapTest, StartsWithoutTheServiceKeepAllPaidPacks) {
  constexpr int packs = 7;
  int before = 0;
  {
    TestShop shop(Folder);
    before = shop.Coins();
    shop.Online().AddFault({.Kind = OnlineFault::Kinds::Away, .Request = Verification});
    // The same pack can be bought again and again here, because the payments get past the provider
    // and only their verification is missing. If the provider's answer were lost, the second
    // attempt would be refused as already owned.
    for (int i = 0; i < packs; ++i) EXPECT_TRUE(StoreManager::IsPending(shop.Buy("coins.499")));
  }
  {
    TestShop shop(Folder, "http://127.0.0.1:9");
    for (int i = 0; i < 3; ++i) {
      shop.Frame(20);
      shop.Finish();
    }
    EXPECT_EQ(shop.Coins(), before);
    // The payments have to survive on the device through repeated attempts without a service. The
    // next start with the service then delivers 7 * 500 = 3500 coins.
    EXPECT_EQ(shop.History().PendingTransactions.size(), packs);
  }
  TestShop shop(Folder);
  shop.Finish();
  EXPECT_EQ(shop.Coins(), before + packs * CoinsOfPack);
}

TEST_F(IapTest, PacksPaidBeforeJoiningAServerAreDelivered) {
  int before = 0;
  {
    TestShop shop(Folder);
    before = shop.Coins();
    // This payment is known to the device, which saves it as pending until it can be verified.
    shop.Online().AddFault({.Kind = OnlineFault::Kinds::Away, .Request = Verification});
    EXPECT_TRUE(StoreManager::IsPending(shop.Buy("coins.499")));
    // Only the service knows of the second payment.
    shop.Online().AddFault(
        {.Kind = OnlineFault::Kinds::AnswerLost, .Request = "BillingPurchase", .Text = "", .Count = 1});
    shop.Buy("coins.499");
  }
  TestServer server(Folder + "/server", GAME_SERVER);
  // The first start on the server delivers both packs. The second checks that they aren't
  // delivered again.
  for (const bool isFirst : {true, false}) {
    TestShop shop(Folder, server.Start());
    shop.Finish();
    EXPECT_EQ(shop.Coins(), before + 2 * CoinsOfPack) << isFirst;
    EXPECT_TRUE(shop.History().PendingTransactions.empty());
    EXPECT_FALSE(std::filesystem::exists(Folder + "/online/service.sqlite"));
  }
}

// After the log-out, the device has a new account, to which it hasn't sent anything yet. Then the server gets
// another address, for which the device has no credentials.
TEST_F(IapTest, PaidPacksFollowThePlayerToANewAddressOfTheServer) {
  // Both server processes of a round use this folder, so the second knows the accounts of the
  // first. The first ends with its block, before the second starts.
  const std::vector<std::string> options{"--folder", Folder + "/server", "--limits", "1000"};
  for (const char* lost : {"BillingPurchase", Verification}) {
    SCOPED_TRACE(lost);
    const std::string device = Folder + "/" + lost;
    int expected = 0;
    {
      ServerProcess server(GAME_SERVER, options);
      TestShop shop(device, server.Start());
      // Each round logs in as another person from a fresh device folder, so no balance carries
      // over from the round before.
      shop.Person = lost;
      ASSERT_TRUE(shop.Connect());
      shop.Disconnect();
      expected = shop.Coins() + CoinsOfPack;
      shop.Online().AddFault({.Kind = OnlineFault::Kinds::AnswerLost, .Request = lost, .Count = 1});
      EXPECT_TRUE(StoreManager::IsPending(shop.Buy("coins.499")));
    }
    ServerProcess server(GAME_SERVER, options);
    { EXPECT_TRUE(TestShop(device, server.Start()).Settle()); }
    TestShop shop(device, server.Start());
    shop.Finish();
    EXPECT_EQ(shop.Coins(), expected);
  }
}

// If a saved payment lost its product, a one-time offer could be bought again, and the payment would deliver
// a different item.
TEST_F(IapTest, PaymentsKeepTheirPurposeAfterARestart) {
  int before = 0;
  {
    TestShop shop(Folder);
    before = shop.Coins();
    shop.Online().AddFault(
        {.Kind = OnlineFault::Kinds::AnswerLost, .Request = "BillingPurchase", .Count = 1});
    // Changes a copy, so that the shop's own product keeps its rewards. After the restart, the
    // altered rewards can only come from the saved payment.
    const auto offer = shop.Store.GetProduct("coins.499")->Copy();
    offer->Rewards = {{"coin", 7}, {"mystery_gold", 1}};
    offer->SoldOnceBy = "this run";
    std::string result;
    shop.Store.PurchaseItem(offer, "test", nullptr, [&](const std::string& error) { result = error; });
    ASSERT_TRUE(shop.RunUntil([&] { return !result.empty(); }));
  }
  {
    // Without the verification the payment stays pending, which allows a look at what was restored
    // before it is delivered.
    TestShop shop(Folder, "", OnlineFault{.Kind = OnlineFault::Kinds::Away, .Request = Verification});
    shop.Finish();
    ASSERT_EQ(shop.History().PendingTransactions.size(), 1u);
    const IapTransaction& paid = *shop.History().PendingTransactions.front();
    EXPECT_TRUE(paid.Receipt);
    EXPECT_EQ(paid.Product->SoldOnceBy, "this run");
  }
  TestShop shop(Folder);
  shop.Finish();
  // The offer itself holds 7 coins, which leaves 20 for the content of the box.
  EXPECT_EQ(shop.Coins(), before + 27);
  // Another device would deliver the same box.
  EXPECT_EQ(shop.Account.PlayerData->ClaimedBoxes.Keys(), shop.History().Deliveries.Keys());
  EXPECT_EQ(Events.Keys().back(), "purchase_coins-confirm");
  EXPECT_EQ(TextOf(Events.All().back(), BaseAnalytics::Parameters::Source), "store_purchase");
}

// Saving fails, as on a full or read-only disk.
TEST_F(IapTest, UnsavedPacksAreDeliveredAtTheNextStart) {
  // A directory at the path of the temporary file makes saving fail. It is created only after a
  // successful save, so the next start finds the state from before the purchase.
  const std::string inTheWay = KQDataStore::GetTempPath(Folder);
  for (const bool isVerified : {true, false}) {
    SCOPED_TRACE(isVerified ? "verified" : "the verification is unavailable");
    int expected = 0;
    {
      TestShop shop(Folder);
      shop.Account.SaveNow();
      expected = shop.Coins() + CoinsOfPack;
      std::filesystem::create_directory(inTheWay);
      if (!isVerified) shop.Online().AddFault({.Kind = OnlineFault::Kinds::Away, .Request = Verification});
      const std::string result = shop.Buy("coins.499");
      // With verification, the purchase succeeds and the coins are there at once although they
      // can't be saved. Without it, neither happens.
      EXPECT_EQ(result == "bought", isVerified) << result;
      EXPECT_EQ(shop.Coins() == expected, isVerified) << "the player has it at once";
      shop.Finish();
      shop.Online().ClearFaults();
    }
    std::filesystem::remove(inTheWay);
    // The first start has to bring the lost pack. The second shows that the pack isn't delivered
    // again and that a purchase made after the trouble was saved normally.
    for (int start = 0; start < 2; ++start) {
      TestShop shop(Folder);
      shop.Finish();
      EXPECT_EQ(shop.Coins(), expected) << "start " << start;
      EXPECT_EQ(shop.Buy("coins.999"), "bought");
      expected = shop.Coins();
    }
  }
}
