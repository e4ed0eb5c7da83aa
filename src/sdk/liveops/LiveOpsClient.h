#pragma once

#include <filesystem>
#include <functional>
#include <limits>
#include <map>
#include <string>
#include <vector>

#include "framework/core/AnyValue.h"
#include "framework/core/Signal.h"
#include "framework/values/Guid.h"
#include "sdk/online/OnlineClient.h"
#include "sdk/recorder/Recorder.h"

/// Client of the live-ops service, which provides variables and messages (`ContentRequests`). Each
/// player receives a message once on a device; a changed text counts as a new message. The last variables are
/// cached for when the service isn't available. All responses arrive later on the main thread.
class LiveOpsClient : public OnlineClient {
 public:
  struct Credentials {
    std::string AppId, Key;
    bool IsDevelopment = false;
  };
  struct Purchase {
    std::string ProductId;
    int64_t PriceInMicros = 0;
    std::string Currency, Data, Signature;
  };

  /// own: this device's folder. May be missing.
  LiveOpsClient(OnlineStore& store, const std::filesystem::path& own);

  // Call these before `Start`.
  void DefineVariable(const std::string& name) { _variables.Add(name, ""); }
  void SetAppVersion(std::string version) { _appVersion = std::move(version); }
  void SetCredentials(Credentials credentials) { _credentials = std::move(credentials); }
  void SetDeviceId(std::string id) { _deviceId = std::move(id); }

  void Start(const std::string& userId, const AnyValue::Map& attributes);
  /// Sent after the start and after every forced update, even if nothing has changed or the service doesn't
  /// answer.
  Signal<> VariablesChangedAndNoDownloadsPending;
  /// Receives each raw message. Return false to receive it again later.
  std::function<bool(const std::string& text)> OnMessage;
  /// Returns the time up to which `OnMessage` has received all messages. Advances without them while the
  /// service can't be reached. In milliseconds.
  int64_t MessagesCompleteUntil() const { return _completeUntil; }

  /// All defined variables. The value is empty if the service has none.
  const OrderedMap<std::string, std::string>& Variables() const { return _variables; }
  void ForceContentUpdate(std::function<void()> done);
  void SetUserId(const std::string& id);
  void SetUserAttributes(const AnyValue::Map& attributes);
  void Track(const std::string& event, double value, const AnyValue::Map& parameters);
  void TrackPurchase(const Purchase& purchase);

 private:
  void OnFrame();
  void UseVariables(const AnyValue::Map& values);
  void PollMessages();
  /// Returns the number of frames until the next message.
  int DeliverMessage();
  void Keep();
  /// The id is hashed, because the memory file outlives the player's data on this device.
  std::string DeliveryOf(const std::string& message) const { return HashToId(_userId) + "/" + message; }

  std::filesystem::path _memoryFile;
  Recorder _records;
  Credentials _credentials;
  std::string _appVersion, _deviceId, _userId;
  OrderedMap<std::string, std::string> _variables;
  /// Texts of the messages that `OnMessage` has accepted, by `DeliveryOf`.
  AnyValue::Map _delivered;
  /// Texts of the others by name.
  std::map<std::string, std::string> _waiting;
  /// The service's version of the messages that were received last.
  std::string _version;
  int _framesUntilPoll = 0;
  /// Before `Start` no messages are expected.
  int64_t _completeUntil = std::numeric_limits<int64_t>::max();
  Subscription _onFrame;
};
