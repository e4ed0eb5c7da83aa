#pragma once

#include <atomic>
#include <mutex>
#include <optional>

#include "sdk/backend/BackEndRequest.h"
#include "sdk/online/OnlineClient.h"

/// The game's hosted back end: accounts, the player's document in each, and the events that scripts handle.
/// What is not about accounts is added by those who know it:
///
///     backEnd.OnRequest("ScoreEvent", [](OnlineDatabase& data, const std::string& user, const AnyValue::Map&
///     said) {
///       ...                                      // throw OnlineRefusal(text) to refuse
///       return AnyValue::Map{{"best", best}};
///     });
///
/// Documents travel as JSON text. A document is only replaced by one that was made from it: each names the
/// revision that it leads to, and whoever comes second is refused with `OutdatedError`.
class BackEnd : public OnlineClient {
 public:
  static constexpr const char* OutdatedError = "outdated";
  static constexpr const char* UnknownCredentialsError = "UNRECOGNISED";
  /// The account or the player was deleted on request. Followed by the claim code of that request.
  static constexpr const char* ForgottenError = "forgotten ";
  // Told to the other games of the player, who then ask what is new: `OnlineStore::Listen`.
  static constexpr const char* PlayerUpdatedMessage = "PlayerUpdatedMessage";
  static constexpr const char* InboxUpdatedMessage = "InboxUpdatedMessage";

  /// Does a request of that user within one transaction, on the service's thread.
  using Handler =
      std::function<AnyValue::Map(OnlineDatabase&, const std::string& user, const AnyValue::Map& said)>;

  explicit BackEnd(OnlineStore& store);

  bool IsAvailable() const { return Store().IsAvailable(); }
  bool IsAuthenticated() const { return !User().empty(); }
  /// Who is logged in on this device; empty for nobody.
  std::string User() const;
  void LogOut() { SetUser(""); }

  /// Logs each request and its answer, but no passwords.
  std::atomic<bool> IsDebug = false;

  /// Keeps other devices from bringing deleted players back. Call this in the transaction that deletes them,
  /// before their accounts are gone. Stores only hashes and parts of random ids.
  static void Forget(OnlineDatabase& data, const std::vector<std::string>& accounts,
                     const std::string& claimCode);
  /// The claim code from an error text with `ForgottenError`; none for other errors.
  static std::optional<std::string> ReadForgottenError(const std::string& error);
  /// The revision after this one. Starts again at 1 after the highest, or after a damaged one.
  static int32_t NextRevision(int64_t revision);

  /// By the request's name: its type, or the key of an event.
  void OnRequest(const std::string& name, Handler handler);
  /// From any thread; answered later on the main thread.
  void Send(const BackEndRequest& request, std::function<void(const BackEndResponse&)> answer);

 private:
  void SetUser(const std::string& user);

  mutable std::mutex _lock;
  std::string _user;
  OrderedMap<std::string, Handler> _handlers;
};
