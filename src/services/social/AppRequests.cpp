/*
 * Sends requests to friends over the social network and turns the received ones into gifts. A gift
 * travels as JSON in the request's data: MakeData writes it, and ReadRequests parses it on the
 * recipient's side. The request's id is kept in the gift, so that the caller can pass it to
 * DeleteAppRequest later. Without a log-in, the functions that use the network report failure or
 * an empty list through ThreadUtil and send nothing.
 */
#include "services/social/AppRequests.h"

#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/profiles/JsonHelper.h"
#include "framework/threading/ThreadUtil.h"
#include "services/social/FacebookService.h"

namespace {

const Logger logger("AppRequestHelper");

/// Fields of the network's response that are used here.
struct ListRequestsResponse : Describable {
  struct User {
    std::string name, id;
    void Describe(Fields& fields) {
      fields("name", name);
      fields("id", id);
    }
  };
  struct Request {
    std::string id, data;
    // Optional, because a request may come without a sender.
    std::optional<User> from;
    void Describe(Fields& fields) {
      fields("id", id);
      fields("from", from);
      fields("data", data);
    }
  };
  std::vector<Request> data;
  void Describe(Fields& fields) override { fields("data", data); }
};

}  // namespace

std::string AppRequestHelper::MakeData(const AppRequest& request) {
  // ReadRequests skips empty data, so an invitation never appears as a gift.
  if (!request.Gift) return "";
  FacebookGiftData gift;
  gift.type = *request.Gift;
  gift.count = request.Count;
  return JsonHelper::SerializeObject(gift);
}

void AppRequestHelper::SendAppRequest(const AppRequest& request, const ISocialService::Friends& friends,
                                      const std::string& senderName, const std::string& id,
                                      Success callback) {
  if (!_service.SdkIsLoggedIn() || friends.empty()) {
    return ThreadUtil::WaitForCount(1, [callback = std::move(callback)] { SafeInvoke(callback, false); });
  }
  LocalizationManager& texts = *LocalizationManager::Instance;
  SocialAppRequest sent{id,
                        texts.Localize(request.MessageLocKey, {senderName}),
                        texts.Localize(request.TitleLocKey),
                        {},
                        MakeData(request)};
  // Fills the list of recipients that was left empty above.
  for (const FacebookFriend& who : friends) sent.To.push_back(who.facebookId);
  // Made before sending, because `friends` is a reference that may be gone when the answer
  // arrives. With 3 friends the event counts 3.
  const SocialEvent event{request.EventType, static_cast<int>(friends.size())};
  _service.Network().SendAppRequest(sent,
                                    [callback = std::move(callback), event](const SocialResult& result) {
                                      const bool isSent = static_cast<bool>(result);
                                      if (!isSent) logger.Warn("a request wasn't sent: {}", result.Error);
                                      SafeInvoke(callback, isSent);
                                      // A failed request raises no event, so listeners count only
                                      // what was sent.
                                      if (isSent)
                                        Services::Need<ISocialService>().SocialEventListeners(event);
                                    });
}

// Of three requests, one without data, one unreadable and one valid, only the last is returned. An
// answer that can't be parsed gives an empty list.
std::vector<FacebookGiftData> AppRequestHelper::ReadRequests(const std::string& answer) {
  std::vector<FacebookGiftData> gifts;
  const auto list = JsonHelper::DeserializeObject<ListRequestsResponse>(answer);
  if (!list) return gifts;
  for (const auto& request : list->data) {
    if (request.data.empty()) continue;
    std::string problem;
    // The parser can return a gift and still report a problem, so both are checked. A gift that
    // was only partly understood is skipped, too.
    auto gift = JsonHelper::DeserializeObject<FacebookGiftData>(request.data, &problem);
    // Gifts of newer versions stay on the network until the game is updated.
    if (!gift || !problem.empty()) {
      logger.Warn("the request \"{}\" can't be read: {}", request.data, problem);
      continue;
    }
    // Replaces any id in the data with the one by which the network knows the request.
    gift->id = request.id;
    if (request.from) {
      gift->from = request.from->name;
      gift->fromId = request.from->id;
    }
    gifts.push_back(std::move(*gift));
  }
  return gifts;
}

// The callback is called without SafeInvoke, so it must not be empty.
void AppRequestHelper::GetAppRequests(std::function<void(std::vector<FacebookGiftData>)> callback) {
  if (!_service.SdkIsLoggedIn())
    return ThreadUtil::WaitForCount(1, [callback = std::move(callback)] { callback({}); });
  _service.Network().Get("/me/apprequests", [callback = std::move(callback)](const SocialResult& result) {
    // The caller can't tell a failure from an empty inbox. Only the log shows the difference.
    if (!result) logger.Warn("the requests can't be read: {}", result.Error);
    callback(result ? ReadRequests(result.RawResult) : std::vector<FacebookGiftData>());
  });
}

void AppRequestHelper::DeleteAppRequest(const std::string& id, Success callback) {
  if (!_service.SdkIsLoggedIn()) {
    return ThreadUtil::WaitForCount(1, [callback = std::move(callback)] { SafeInvoke(callback, false); });
  }
  // The request's id is the whole path: "77" becomes "/77".
  _service.Network().Delete("/" + id, [callback = std::move(callback)](const SocialResult& result) {
    SafeInvoke(callback, static_cast<bool>(result));
  });
}
