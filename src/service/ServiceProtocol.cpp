#include "service/ServiceProtocol.h"

bool ServiceProtocol::MustLogIn(const std::string& error) {
  // The account may be missing because a damaged database was replaced.
  return error == SessionEndedError || error == NoAccountError || error == UpdateRequiredError;
}

std::optional<std::string> ServiceProtocol::ReadForgottenError(const std::string& error) {
  const size_t at = error.find(ForgottenError);
  if (at == error.npos) return std::nullopt;
  const std::string code = error.substr(at + std::char_traits<char>::length(ForgottenError));
  return code.substr(0, code.find('"'));
}
