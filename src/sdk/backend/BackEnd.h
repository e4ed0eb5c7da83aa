#pragma once

#include <atomic>
#include <mutex>
#include <optional>

#include "sdk/backend/BackEndRequest.h"
#include "sdk/online/OnlineClient.h"

/// The game's hosted back end: accounts, their player documents, and the game's own events. Other modules
/// register handlers for their own requests:
///
///     backEnd.OnRequest("ScoreEvent", [](OnlineDatabase& data, const std::string& user,
///                                        const AnyValue::Map& said) {
///       if (said.empty()) throw OnlineRefusal("no score");
///       return AnyValue::Map{{"best", best}};
///     });
///
/// Documents are sent as JSON text. Each change names the document's next revision. If another device has
/// already changed the document, the request is refused with `OutdatedError`, unless it is a forced update.
class BackEnd : public OnlineClient {
 public:
  static constexpr const char* OutdatedError = "outdated";
  static constexpr const char* UnknownCredentialsError = "UNRECOGNISED";
  /// A newer version of the game has used the database, and this one doesn't know its format.
  static constexpr const char* UpdateRequiredError = "client update required";
  /// Version of the database's format and of the players' documents. Increase it when previous versions of
  /// the game would damage the new data. They then ask for an update instead of syncing.
  static constexpr int DataVersion = 1;
  /// The account or the player was deleted on request. Followed by the claim code of that request.
  static constexpr const char* ForgottenError = "forgotten ";
  // Sent to the running games of a player, which then request the changes: `OnlineStore::Listen`.
  static constexpr const char* PlayerUpdatedMessage = "PlayerUpdatedMessage";
  static constexpr const char* InboxUpdatedMessage = "InboxUpdatedMessage";

  /// Handles a user's request in a transaction on the service's thread.
  using Handler =
      std::function<AnyValue::Map(OnlineDatabase&, const std::string& user, const AnyValue::Map& said)>;

  explicit BackEnd(OnlineStore& store);

  bool IsAvailable() const { return Store().IsAvailable(); }
  bool IsAuthenticated() const { return !User().empty(); }
  /// Id of the logged-in user, or empty.
  std::string User() const;
  void LogOut() { SetUser(""); }

  /// Logs requests and responses, but no passwords.
  std::atomic<bool> IsDebug = false;

  /// Prevents other devices from uploading deleted players again. Call this in the transaction that deletes
  /// them, before their accounts are gone. Stores no complete ids.
  static void Forget(OnlineDatabase& data, const std::vector<std::string>& accounts,
                     const std::string& claimCode);
  /// The claim code from an error text with `ForgottenError`; none for other errors.
  static std::optional<std::string> ReadForgottenError(const std::string& error);
  /// The revision after this one. Starts again at 1 after the highest, or after a damaged one.
  static int32_t NextRevision(int64_t revision);

  /// name: the request's type, or the key of an event.
  void OnRequest(const std::string& name, Handler handler);
  /// Any thread. The response arrives later on the main thread.
  void Send(const BackEndRequest& request, std::function<void(const BackEndResponse&)> answer);

 private:
  void SetUser(const std::string& user);

  mutable std::mutex _lock;
  std::string _user;
  OrderedMap<std::string, Handler> _handlers;
};
