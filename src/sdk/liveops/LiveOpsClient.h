#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "framework/core/AnyValue.h"
#include "framework/core/Signal.h"
#include "sdk/recorder/Recorder.h"

/// Client of the live-ops service, which provides variables and messages for this player. The service is a
/// folder to which the game's operators write:
///
///     variables.json       {"Store.Front": "Default_summer"}
///     messages/<any name>  one raw message each, as "Default_summer_promo" or "summer; 12-24-2026 18:00 Z"
///
/// Each device receives a message once; a changed text counts as a new message. The last variables are cached
/// for when the folder isn't available. All responses arrive later on the main thread.
class LiveOpsClient {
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

  /// Both folders may be missing. own: this device's folder.
  LiveOpsClient(std::filesystem::path folder, const std::filesystem::path& own);

  // Call these before `Start`.
  void DefineVariable(const std::string& name) { _variables.Add(name, ""); }
  void SetAppVersion(std::string version) { _appVersion = std::move(version); }
  void SetCredentials(Credentials credentials) { _credentials = std::move(credentials); }
  void SetDeviceId(std::string id) { _deviceId = std::move(id); }

  void Start(const std::string& userId, const AnyValue::Map& attributes);
  /// Sent after the start and after every forced update, even if nothing has changed.
  Signal<> VariablesChangedAndNoDownloadsPending;
  /// Receives each raw message. Return false to receive it again later.
  std::function<bool(const std::string& text)> OnMessage;

  /// All defined variables. The value is empty if the service has none.
  const OrderedMap<std::string, std::string>& Variables() const { return _variables; }
  void ForceContentUpdate(std::function<void()> done);
  void SetUserId(const std::string& id);
  void SetUserAttributes(const AnyValue::Map& attributes);
  void Track(const std::string& event, double value, const AnyValue::Map& parameters);
  void TrackPurchase(const Purchase& purchase);

 private:
  void OnFrame();
  void ReadVariables();
  void UseVariables(const AnyValue::Map& values);
  void PollMessages();
  int ReadMessages();
  void Keep();

  std::filesystem::path _folder;
  std::filesystem::path _memoryFile;
  Recorder _records;
  Credentials _credentials;
  std::string _appVersion, _deviceId;
  OrderedMap<std::string, std::string> _variables;
  /// Texts of received messages, by file.
  AnyValue::Map _delivered;
  std::vector<std::function<void()>> _answers;
  int _framesUntilPoll = 0;
  /// Position in the listing of the message folder.
  std::filesystem::directory_iterator _listed;
  /// Modification times by file name: of the files still to be read, and of the files that were read.
  std::map<std::string, std::filesystem::file_time_type> _found, _read;
  Subscription _onFrame;
};
