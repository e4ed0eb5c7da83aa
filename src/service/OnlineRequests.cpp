#include "service/OnlineRequests.h"

#include "service/Secrets.h"
#include "service/requests/AccountRequests.h"

AnyValue::Map OnlineRequests::Run(OnlineDatabase& data, const std::string& name,
                                  const ServiceSession& session, const AnyValue::Map& said) const {
  const Request* request = _requests.Find(name);
  if (!request) throw OnlineRefusal("unknown request");
  const std::string problem = AccountRequests::CheckSession(data, session);
  if (problem.empty()) return request->Run(data, session.Account, said);
  if (request->NeedsUser) throw OnlineRefusal(problem);
  return request->Run(data, "", said);
}
