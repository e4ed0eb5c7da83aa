#include "service/OnlineRequests.h"

#include <algorithm>

#include "service/Secrets.h"
#include "service/requests/AccountRequests.h"

void OnlineRequests::CheckValues(const std::string& json) {
  constexpr int most = 300'000;
  const auto beginsValue = [](char letter) { return letter == ',' || letter == '[' || letter == '{'; };
  if (std::ranges::count_if(json, beginsValue) > most) throw OnlineRefusal("the request has too many values");
}

AnyValue::Map OnlineRequests::Run(OnlineDatabase& data, const std::string& name,
                                  const ServiceSession& session, const AnyValue::Map& said) const {
  const Request* request = _requests.Find(name);
  if (!request) throw OnlineRefusal("unknown request");
  const std::string problem = AccountRequests::CheckSession(data, session);
  if (problem.empty()) return request->Run(data, session.Account, said);
  if (request->NeedsUser) throw OnlineRefusal(problem);
  return request->Run(data, "", said);
}
