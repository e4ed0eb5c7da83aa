#include "service/OnlineRequests.h"

#include "service/ServiceProtocol.h"

AnyValue::Map OnlineRequests::Run(OnlineDatabase& data, const std::string& name, const std::string& user,
                                  const AnyValue::Map& said) const {
  const Request* request = _requests.Find(name);
  if (!request) throw OnlineRefusal("unknown request");
  if (request->NeedsUser && user.empty()) throw OnlineRefusal(ServiceProtocol::SessionEndedError);
  // A session outlives the deletion of its account.
  if (request->NeedsUser && data.Run("SELECT 1 FROM Accounts WHERE Id = ?", user).empty()) {
    throw OnlineRefusal(ServiceProtocol::NoAccountError);
  }
  return request->Run(data, user, said);
}
