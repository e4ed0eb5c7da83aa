#include "framework/network/RestServiceClient.h"

#include <algorithm>
#include <stdexcept>

#include "framework/core/Log.h"
#include "framework/core/Text.h"
#include "framework/network/Base64.h"
#include "framework/values/Guid.h"

namespace {

const Logger logger("RestServiceClient");
constexpr const char* JsonContent = "application/json";

std::string Encoded(const RestServiceClient::Parameters& parameters) {
  std::string text;
  for (const auto& [name, value] : parameters) {
    text += (text.empty() ? "" : "&") + RestServiceClient::UrlEncode(name) + "=" +
            RestServiceClient::UrlEncode(value);
  }
  return text;
}

std::string FillPath(const RestServiceClient::Call& call) {
  std::string path = call.Path;
  for (const auto& [name, parameter] : call.PathParams) {
    const std::string segment = "{" + name + "}", value = RestServiceClient::UrlEncode(parameter);
    for (size_t at = 0; (at = path.find(segment, at)) != path.npos; at += value.size()) {
      path.replace(at, segment.size(), value);
    }
  }
  return path;
}

/// Quotes a value for the headers of a multipart body. Removes quotation marks and line breaks.
std::string Quoted(std::string text) {
  std::erase_if(text, [](char c) { return c == '"' || c == '\r' || c == '\n'; });
  return "\"" + text + "\"";
}

void AddParts(const RestServiceClient::Call& call, HttpRequest& request) {
  const std::string border = "part-" + MakeGuid();
  const auto add = [&](const std::string& header, std::string_view content) {
    request.Body += "--" + border + "\r\nContent-Disposition: form-data; name=" + header + "\r\n\r\n";
    request.Body.append(content);
    request.Body += "\r\n";
  };
  for (const auto& [name, value] : call.FormParams) add(Quoted(name), value);
  for (const auto& file : call.FileParams) {
    add(Quoted(file.Name) + "; filename=" + Quoted(file.FileName) + "\r\nContent-Type: " + file.ContentType,
        std::string_view(reinterpret_cast<const char*>(file.Content.data()), file.Content.size()));
  }
  request.Body += "--" + border + "--\r\n";
  request.Headers.Set("Content-Type", "multipart/form-data; boundary=" + border);
}

bool IsJson(const std::string& type) {
  return std::ranges::equal(type, std::string_view(JsonContent),
                            [](char a, char b) { return std::tolower(static_cast<unsigned char>(a)) == b; });
}

}  // namespace

RestServiceClient::RestServiceClient(std::string basePath, int timeOut, std::string userAgent)
    : _basePath(std::move(basePath)), _timeOut(timeOut), _userAgent(std::move(userAgent)) {
  if (_basePath.empty()) throw std::invalid_argument("basePath cannot be empty");
  if (_basePath.ends_with('/')) _basePath.pop_back();
}

HttpRequest RestServiceClient::PrepareRequest(const Call& call) const {
  const std::string path = FillPath(call);
  HttpRequest request;
  request.Url = _basePath + (path.starts_with('/') || path.empty() ? "" : "/") + path;
  if (!call.QueryParams.empty()) {
    request.Url += (path.find('?') == path.npos ? "?" : "&") + Encoded(call.QueryParams);
  }
  request.Method = call.Method;
  request.Timeout = _timeOut;
  request.FollowsRedirects = false;
  request.Headers = call.HeaderParams;
  request.Headers.Set("User-Agent", _userAgent);
  if (const auto* text = std::get_if<std::string>(&call.PostBody)) {
    request.Body = *text;
    request.Headers.Set("Content-Type", JsonContent);
  } else if (const auto* bytes = std::get_if<Bytes>(&call.PostBody)) {
    request.Body.assign(bytes->begin(), bytes->end());
    request.Headers.Set("Content-Type", call.ContentType);
  } else if (!call.FileParams.empty()) {
    AddParts(call, request);
  } else if (!call.FormParams.empty()) {
    request.Body = Encoded(call.FormParams);
    request.Headers.Set("Content-Type", "application/x-www-form-urlencoded");
  }
  return request;
}

HttpResponse RestServiceClient::CallService(const Call& call) const {
  HttpRequest request = PrepareRequest(call);
  // Queries, headers and bodies aren't logged, since they may contain keys and personal data.
  const std::string place = HttpClient::WithoutQuery(request.Url);
  logger.Info("Http Request Made: {0} {1}, {2} bytes", request.Method, place, request.Body.size());
  HttpResponse response = _restClient.SendAndWait(std::move(request));
  logger.Info("Http Response Recieved: {0}, {1} bytes", response.Status, response.Body.size());
  return response;
}

std::string RestServiceClient::UrlEncode(const std::string& input) {
  std::string encoded;
  for (const char c : input) {
    const bool isPlain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') ||
                         c == '-' || c == '.' || c == '_' || c == '~';
    encoded += isPlain ? std::string(1, c) : fmt::format("%{:02X}", static_cast<uint8_t>(c));
  }
  return encoded;
}

RestServiceClient::FileParameter RestServiceClient::ParameterToFile(const std::string& name,
                                                                    std::istream& stream,
                                                                    const std::string& fileName) {
  return {name, ReadAsBytes(stream), std::filesystem::path(fileName).filename()};
}

Bytes RestServiceClient::ReadAsBytes(std::istream& input) {
  return Bytes(std::istreambuf_iterator<char>(input), {});
}

std::string RestServiceClient::Base64Encode(const std::string& text) {
  return ToBase64(Bytes(text.begin(), text.end()));
}

std::optional<std::string> RestServiceClient::SelectHeaderContentType(const std::vector<std::string>& types) {
  if (types.empty()) return std::nullopt;
  return std::ranges::any_of(types, IsJson) ? JsonContent : types.front();
}

std::optional<std::string> RestServiceClient::SelectHeaderAccept(const std::vector<std::string>& types) {
  if (types.empty()) return std::nullopt;
  return std::ranges::any_of(types, IsJson) ? JsonContent : ParameterToString(types);
}

std::string RestServiceClient::ParameterToString(const AnyValue& value) {
  return TextOf(value);
}
