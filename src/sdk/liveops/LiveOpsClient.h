#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "framework/core/AnyValue.h"
#include "framework/core/Signal.h"
#include "sdk/recorder/Recorder.h"

/// The line to the live-ops service: which variables this player gets, and messages for him. The service's
/// side is a folder that those who run the game write to:
///
///     variables.json       {"Store.Front": "Default_summer"}
///     messages/<any name>  one raw message each, as "Default_summer_promo" or "summer; 12-24-2026 18:00 Z"
///
/// A device gets each message once; one whose text changed is a new one. What was read last is kept on the
/// device, for when the folder can't be reached. All answers come later, on the main thread.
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

  /// Both folders may be missing; `own` is the device's.
  LiveOpsClient(std::filesystem::path folder, const std::filesystem::path& own);

  // Before the start.
  void DefineVariable(const std::string& name) { _variables.Add(name, ""); }
  void SetAppVersion(std::string version) { _appVersion = std::move(version); }
  void SetCredentials(Credentials credentials) { _credentials = std::move(credentials); }
  void SetDeviceId(std::string id) { _deviceId = std::move(id); }

  void Start(const std::string& userId, const AnyValue::Map& attributes);
  /// After the start and after every forced update, whether anything changed or not.
  Signal<> VariablesChangedAndNoDownloadsPending;
  /// Gets each raw message. False: not now; the message comes again a little later, also after a new start.
  std::function<bool(const std::string& text)> OnMessage;

  /// All that were defined; empty where the service sends nothing.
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
  void LookForMessages();
  int ReadMessages();
  void Keep();

  std::filesystem::path _folder;
  std::filesystem::path _memoryFile;
  Recorder _records;
  Credentials _credentials;
  std::string _appVersion, _deviceId;
  OrderedMap<std::string, std::string> _variables;
  /// The texts of the messages that arrived, by file.
  AnyValue::Map _delivered;
  std::vector<std::function<void()>> _answers;
  int _framesUntilLook = 0;
  /// How far the folder of messages is listed.
  std::filesystem::directory_iterator _listed;
  /// Files to read, in the order of their names, and the files as they were when they were last read.
  std::map<std::string, std::filesystem::file_time_type> _found, _read;
  Subscription _onFrame;
};
