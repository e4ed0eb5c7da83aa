#pragma once

#include <functional>
#include <memory>
#include <string>

#include "framework/core/AnyValue.h"
#include "service/ServiceProtocol.h"

/// A request to the back end, with its type and data.
class BackEndRequest {
 public:
  explicit BackEndRequest(std::string type) : Type(std::move(type)) {}
  virtual ~BackEndRequest() = default;

  /// Name under which its handler and its simulated faults are registered.
  virtual std::string Name() const { return Type; }

  std::string Type;
  AnyValue::Map Data;
};

/// Logs a user in. The service refuses games with an older `DataVersion` than it requires.
class AuthenticationRequest : public BackEndRequest {
 public:
  explicit AuthenticationRequest(std::string type) : BackEndRequest(std::move(type)) {
    Data.Set("dataVersion", ServiceProtocol::DataVersion);
  }
};

/// An event with its own handler on the server. Identified by its key.
class LogEventRequest : public BackEndRequest {
 public:
  static constexpr const char* EventKey = "eventKey";
  explicit LogEventRequest(const std::string& key) : BackEndRequest("LogEventRequest") {
    Data.Set(EventKey, key);
  }
  std::string Name() const override { return *Data.Find(EventKey)->As<std::string>(); }
};

/// The back end's response to a request.
class BackEndResponse {
 public:
  /// Empty in case of errors. Shared by all copies, because player documents are large. Never null.
  std::shared_ptr<const AnyValue::Map> Data = std::make_shared<const AnyValue::Map>();
  /// For example {"error": text}. Empty on success.
  AnyValue::Map Errors;
  /// The outcome is unknown: the request may have been executed.
  bool MayHaveArrived = false;
  /// The service's time in Unix milliseconds; 0 without a response.
  int64_t Time = 0;

  static BackEndResponse MakeError(const std::string& message) {
    BackEndResponse made;
    made.Errors.Set("error", message);
    return made;
  }
  bool HasErrors() const { return !Errors.empty(); }
  /// As JSON.
  std::string ErrorText() const;
  /// Returns null if there is none.
  const AnyValue* Find(const std::string& key) const { return Data->Find(key); }
  /// Returns an empty text if there is none.
  std::string Text(const std::string& key) const;
};
