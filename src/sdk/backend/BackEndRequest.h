#pragma once

#include <functional>
#include <memory>
#include <string>

#include "framework/core/AnyValue.h"

/// A request to the back end: its kind and what it says.
class BackEndRequest {
 public:
  explicit BackEndRequest(std::string type) : Type(std::move(type)) {}
  virtual ~BackEndRequest() = default;

  /// What it is called where the service's answers are made and where its faults are scripted.
  virtual std::string Name() const { return Type; }

  std::string Type;
  AnyValue::Map Data;
};

/// Logs somebody in; sent by whoever is not.
class AuthenticationRequest : public BackEndRequest {
 public:
  using BackEndRequest::BackEndRequest;
};

/// An event that scripts of the game's own handle, known by its key.
class LogEventRequest : public BackEndRequest {
 public:
  static constexpr const char* EventKey = "eventKey";
  explicit LogEventRequest(const std::string& key) : BackEndRequest("LogEventRequest") {
    Data.Set(EventKey, key);
  }
  std::string Name() const override { return *Data.Find(EventKey)->As<std::string>(); }
};

/// What the back end says to a request.
class BackEndResponse {
 public:
  /// Empty with errors. Shared by all copies: a player's document is long. Never null.
  std::shared_ptr<const AnyValue::Map> Data = std::make_shared<const AnyValue::Map>();
  /// Such as {"error": text}; empty when all went well.
  AnyValue::Map Errors;
  /// Nobody knows whether the request arrived, so it may have been done all the same.
  bool MayHaveArrived = false;
  /// The service's clock; 0 when it wasn't reached.
  int64_t Time = 0;

  static BackEndResponse MakeError(const std::string& message) {
    BackEndResponse made;
    made.Errors.Set("error", message);
    return made;
  }
  bool HasErrors() const { return !Errors.empty(); }
  /// As JSON.
  std::string ErrorText() const;
  /// Null when there is none.
  const AnyValue* Find(const std::string& key) const { return Data->Find(key); }
  /// Empty when there is none.
  std::string Text(const std::string& key) const;
};
