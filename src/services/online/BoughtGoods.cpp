/*
 * Builds the requests about purchases and converts the responses into what the callers expect: no
 * error, an `OnlineError`, or a map of goods. All of them go through
 * `GSTypedRequestExt::SafeSend`, so a request made while nobody is logged in ends in its error
 * handler without being sent. Nothing is stored here: the handlers hold copies of the callbacks.
 */
#include "services/online/BoughtGoods.h"

#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "services/online/Answers.h"

namespace {

const Logger logger("BoughtGoods");

using DataMap = AnyValue::Map;

// Common end of the verification for both stores. The content of a response without errors isn't
// examined: its arrival alone means success, which is passed on as an empty error.
void VerifyReceipt(const BackEndRequest& request, const BoughtGoods::ReceiptAction& callback) {
  GSTypedRequestExt::SafeSend(
      request, [callback](const BackEndResponse&) { SafeInvoke(callback, std::nullopt); },
      PassOnError(callback));
}

}  // namespace

void BoughtGoods::VerifyGoogleReceipt(const std::string& originalJson, const std::string& signature,
                                      ReceiptAction callback) {
  BackEndRequest request("GooglePlayBuyGoodsRequest");
  request.Data.Set("signedData", originalJson);
  request.Data.Set("signature", signature);
  VerifyReceipt(request, callback);
}

void BoughtGoods::VerifyAppleReceipt(const std::string& receipt, bool sandbox, ReceiptAction callback) {
  BackEndRequest request("IOSBuyGoodsRequest");
  request.Data.Set("receipt", receipt);
  request.Data.Set("sandbox", sandbox);
  VerifyReceipt(request, callback);
}

void BoughtGoods::ConsumeVirtualGood(const std::string& shortCode, int quantity, const std::string& orderId,
                                     std::function<void()> callback, ErrorAction errorCallback) {
  BackEndRequest request("ConsumeVirtualGoodRequest");
  request.Data.Set("shortCode", shortCode);
  request.Data.Set("quantity", quantity);
  request.Data.Set("orderId", orderId);
  GSTypedRequestExt::SafeSend(request, PassOn(callback), PassOnError(std::move(errorCallback)));
}

void BoughtGoods::ListVirtualGoods(std::function<void(OrderedMap<std::string, std::string>)> callback) {
  // Handles success and failure alike, so the caller gets a map in both cases and can't tell a
  // failed request from an empty list.
  const auto answer = [callback](const BackEndResponse& response) {
    if (response.HasErrors()) logger.Warn("no list of goods: {}", response.ErrorText());
    OrderedMap<std::string, std::string> goods;
    const AnyValue* listed = response.Find("virtualGoods");
    // Null if the list is missing or is a value of another kind. The map then stays empty.
    if (const auto* list = listed ? listed->As<AnyValue::List>() : nullptr) {
      for (const AnyValue& good : *list) {
        const DataMap* said = good.As<DataMap>();
        // A good with the product id "gems_small" and the short code "GEMS1" adds "gems_small" ->
        // "GEMS1". Entries that aren't maps are skipped.
        if (said) goods.Set(TextIn(*said, "googlePlayProductId"), TextIn(*said, "shortCode"));
      }
    }
    SafeInvoke(callback, goods);
  };
  GSTypedRequestExt::SafeSend(BackEndRequest("ListVirtualGoodsRequest"), answer, answer);
}
