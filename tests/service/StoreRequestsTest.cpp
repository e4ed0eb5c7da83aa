/*
 * Tests the shop's payments through the requests of separate accounts: buying, verifying a
 * receipt, listing and consuming. Pay returns the receipt and its signature, and Verify presents
 * them for the same account or another one. StorePlayer ties an account to a player, on which it
 * depends whether a payment may move between accounts. Some tests change tables directly through
 * Data to bring the server into a special state.
 */
#include "RequestsTest.h"
#include "service/requests/StoreRequests.h"

class StoreRequestsTest : public RequestsTest {
 protected:
  // ReceiptsAreSigned searches the receipt for the end of this id, so change both together.
  static constexpr const char* Pack = "com.corvane.qbay.coins.499";

  DataMap Pay(const std::string& user) { return Ask(user, "BillingPurchase", {{"productId", Pack}}); }
  /// Returns the error, or an empty text.
  std::string Verify(const std::string& user, const DataMap& payment) {
    return ErrorOf(user, "GooglePlayBuyGoodsRequest",
                   {{"signedData", TextIn(payment, "receipt")}, {"signature", TextIn(payment, "signature")}});
  }
  void StorePlayer(const std::string& user, const std::string& player) {
    // Doubled braces are literal ones in fmt. The names are inserted without escaping, so they
    // mustn't contain double quotes.
    const std::string document =
        fmt::format(R"({{"gameSparksId":"{}","QuillbayId":"{}","RunShares":{{"run of {}":{{}}}}}})", user,
                    player, player);
    EXPECT_EQ(ErrorOf(user, "UpdatePlayerEvent", {{"playerData", DataMap{{"object", document}}}}), "");
  }
  /// Number of entries in a list of the user.
  size_t Count(const std::string& user, const std::string& request, const std::string& list) {
    const DataMap answer = Ask(user, request);
    return FindIn<AnyValue::List>(answer, list)->size();
  }

  // These hold the ids of the accounts, not the names.
  const std::string Ann = AddAccount("ann"), Bob = AddAccount("bob");
};

TEST_F(StoreRequestsTest, PaymentsBelongToTheAccountThatPaid) {
  const DataMap payment = Pay(Ann);
  EXPECT_EQ(ErrorOf(Ann, "BillingPurchase", {{"productId", Pack}}), StoreRequests::AlreadyOwned);
  EXPECT_EQ(Count(Bob, "BillingInventory", "payments"), 0u);
  StorePlayer(Bob, "Bob's player");
  // Bob's refused attempt mustn't use up the receipt: Ann's succeeds afterwards, and only her
  // second one is refused.
  EXPECT_EQ(Verify(Bob, payment), R"({"verificationError":"4"})");
  EXPECT_EQ(Verify(Ann, payment), "");
  EXPECT_EQ(Verify(Ann, payment), R"({"verificationError":"3"})");

  const DataMap order{{"orderId", TextIn(payment, "orderId")}};
  // Bob goes first. The counts at the start of Ann's pass prove that his attempt consumed nothing,
  // and those after the loop that hers did.
  for (const std::string& user : {Bob, Ann}) {
    EXPECT_EQ(Count(Ann, "BillingInventory", "payments"), 1u);
    EXPECT_EQ(Count(Ann, "ListBoughtGoodsRequest", "orders"), 1u);
    Ask(user, "BillingConsume", order);
    Ask(user, "ConsumeVirtualGoodRequest", order);
  }
  EXPECT_EQ(Count(Ann, "BillingInventory", "payments"), 0u);
  EXPECT_EQ(Count(Ann, "ListBoughtGoodsRequest", "orders"), 0u);
}

// After a change of the server's address, the device gets a new account.
TEST_F(StoreRequestsTest, PaymentsFollowThePlayerToANewAccount) {
  StorePlayer(Ann, "Ann's player");
  const DataMap payment = Pay(Ann);
  const std::string next = AddAccount("next");
  StorePlayer(Bob, "Bob's player");
  EXPECT_EQ(Count(Bob, "BillingInventory", "payments"), 0u);
  EXPECT_THAT(Verify(next, payment), testing::Not(testing::HasSubstr("verificationError")))
      << "a verdict before the player is known";
  // The same player's name, now stored for the new account, lets the payment move. The counts
  // below show that it leaves the old account.
  StorePlayer(next, "Ann's player");
  EXPECT_EQ(Verify(next, payment), "");
  EXPECT_EQ(Count(next, "BillingInventory", "payments"), 1u);
  EXPECT_EQ(Count(Ann, "BillingInventory", "payments"), 0u);
}

// An error with a verdict would make the game drop the payment.
TEST_F(StoreRequestsTest, ReceiptsOfOtherServicesAreNotJudged) {
  const DataMap payment = Pay(Ann);
  Data.Run("UPDATE AccountSecret SET Secret = 'another service'");
  EXPECT_THAT(Verify(Ann, payment),
              testing::AllOf(testing::Ne(""), testing::Not(testing::HasSubstr("verificationError"))));
}

TEST_F(StoreRequestsTest, ReceiptsAreSigned) {
  const DataMap payment = Pay(Ann);
  std::string receipt = TextIn(payment, "receipt");
  // The signature still belongs to the unchanged text. If the id weren't found, replace would
  // throw instead of testing an unchanged receipt.
  receipt.replace(receipt.find("coins.499"), 9, "coins.999");
  EXPECT_EQ(Verify(Ann, {{"receipt", receipt}, {"signature", TextIn(payment, "signature")}}),
            R"({"verificationError":"1"})");
  EXPECT_NE(ErrorOf(Ann, "BillingPurchase", {{"productId", "com.corvane.qbay.coins.1"}}), "");
}

// A restored database lacks the latest payments and accounts.
TEST_F(StoreRequestsTest, ReceiptsOutliveTheDatabase) {
  const DataMap payment = Pay(Ann);
  Data.Run("DELETE FROM ShopPayments");
  Data.Run("DELETE FROM Accounts WHERE Id = ?", Ann);
  // Neither the payment nor its account is left, so the signed receipt alone must be enough.
  EXPECT_EQ(Verify(AddAccount("ann again"), payment), "");
}
