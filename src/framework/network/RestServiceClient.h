#pragma once

#include <istream>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "framework/core/Json.h"
#include "framework/core/OrderedMap.h"
#include "framework/network/HttpClient.h"
#include "framework/storage/IDataStore.h"
#include "framework/values/DateTime.h"

/// Calls REST services with arguments in the path, the query, headers, a form or JSON. Blocks during the
/// request, so don't use it on the main thread.
class RestServiceClient {
 public:
  using Parameters = OrderedMap<std::string, std::string>;
  struct FileParameter {
    std::string Name;
    Bytes Content;
    std::string FileName;
    std::string ContentType = "application/octet-stream";
  };
  /// Text is sent as JSON, bytes with the content type of the call.
  using RequestBody = std::variant<std::monostate, std::string, Bytes>;
  struct Call {
    std::string Path = {};
    std::string Method = "GET";
    Parameters QueryParams = {};
    RequestBody PostBody = {};
    Parameters HeaderParams = {};
    Parameters FormParams = {};
    std::vector<FileParameter> FileParams = {};
    /// Values for "{name}" in the path.
    Parameters PathParams = {};
    std::string ContentType = {};
  };

  /// Throws without a base path. timeOut is in milliseconds.
  RestServiceClient(std::string basePath, int timeOut, std::string userAgent);

  HttpRequest PrepareRequest(const Call& call) const;
  /// Returns responses of any status. Doesn't follow redirects.
  HttpResponse CallService(const Call& call) const;

  static std::string EscapeString(const std::string& text) { return UrlEncode(text); }
  static std::string UrlEncode(const std::string& input);
  static FileParameter ParameterToFile(const std::string& name, std::istream& stream,
                                       const std::string& fileName = "no_file_name_provided");
  static Bytes ReadAsBytes(std::istream& input);
  static std::string Base64Encode(const std::string& text);
  /// Returns JSON if it is in the list, or else the first type. Returns nothing for an empty list.
  static std::optional<std::string> SelectHeaderContentType(const std::vector<std::string>& types);
  /// Returns JSON if it is in the list, or else all types. Returns nothing for an empty list.
  static std::optional<std::string> SelectHeaderAccept(const std::vector<std::string>& types);

  static std::string ParameterToString(const DateTime& value) { return value.ToIso8601(); }
  static std::string ParameterToString(const AnyValue& value);
  template <class T>
  static std::string ParameterToString(const std::vector<T>& list) {
    std::string text;
    for (size_t i = 0; i < list.size(); ++i) text += (i > 0 ? "," : "") + ParameterToString(list[i]);
    return text;
  }

  template <class T>
  static std::string Serialize(const T& value) {
    return WriteJson(value);
  }
  /// Reads the body as bytes, text, a date or any JSON type. Throws if a date or JSON value is invalid.
  template <class T>
  static T Deserialize(const HttpResponse& response) {
    if constexpr (std::is_same_v<T, Bytes>) {
      return Bytes(response.Body.begin(), response.Body.end());
    } else if constexpr (std::is_same_v<T, std::string>) {
      return response.Body;
    } else if constexpr (std::is_same_v<T, DateTime>) {
      return DateTime::FromIso8601(response.Body);
    } else {
      const AnyValue data = ParseJson(response.Body);
      T value{};
      JsonReader(data).Visit(value);
      return value;
    }
  }

 private:
  std::string _basePath;
  std::chrono::milliseconds _timeOut;
  std::string _userAgent;
  HttpClient _restClient;
};
