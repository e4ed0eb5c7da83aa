#include "framework/network/ServerAddress.h"

#include <curl/curl.h>

#include <algorithm>

ServerAddress ServerAddress::Parse(const std::string& text) {
  const size_t fragment = std::min(text.find('#'), text.size());
  ServerAddress made{text.substr(0, fragment)};
  while (made.Url.ends_with('/')) made.Url.pop_back();
  const std::string rest = text.substr(std::min(fragment + 1, text.size()));
  const size_t point = std::min(rest.find('.'), rest.size());
  // Only encrypted connections prove that the server has this key.
  if (made.Url.starts_with("https://")) made.Key = rest.substr(0, point);
  made.Circle = rest.substr(std::min(point + 1, rest.size()));
  return made;
}

std::string ServerAddress::ToText() const {
  const std::string fragment = Key + (Circle.empty() ? "" : "." + Circle);
  return Url + "/" + (fragment.empty() ? "" : "#" + fragment);
}

bool ServerAddress::IsAllowed(const std::string& url) {
  if (url.starts_with("https://")) return true;
  if (url.find('@') != url.npos) return false;  // The apparent host may be a user name.
  for (const char* host : {"http://127.0.0.1", "http://localhost"}) {
    if (!url.starts_with(host)) continue;
    const char next = url.c_str()[std::string_view(host).size()];
    if (next == ':' || next == '/' || next == '\0') return true;
  }
  return false;
}

void ServerAddress::Verify(void* curl) const {
  if (Key.empty()) return;
  std::string base64 = Key;
  std::ranges::replace(base64, '-', '+');
  std::ranges::replace(base64, '_', '/');
  // The key alone decides, so the certificate may be self-signed.
  curl_easy_setopt(curl, CURLOPT_PINNEDPUBLICKEY, ("sha256//" + base64 + "=").c_str());
  curl_easy_setopt(curl, CURLOPT_SSL_VERIFYPEER, 0L);
  curl_easy_setopt(curl, CURLOPT_SSL_VERIFYHOST, 0L);
}
