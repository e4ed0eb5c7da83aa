#include "service/ServiceProtocol.h"

std::optional<std::string> ServiceProtocol::ReadForgottenError(const std::string& error) {
  const size_t at = error.find(ForgottenError);
  if (at == error.npos) return std::nullopt;
  const std::string code = error.substr(at + std::char_traits<char>::length(ForgottenError));
  return code.substr(0, code.find('"'));
}

int32_t ServiceProtocol::NextRevision(int64_t revision) {
  return revision >= 0 && revision < INT32_MAX ? static_cast<int32_t>(revision) + 1 : 1;
}
