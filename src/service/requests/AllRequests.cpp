#include "service/requests/AllRequests.h"

#include "service/requests/AccountRequests.h"
#include "service/requests/SocialRequests.h"
#include "service/requests/StoreRequests.h"

OnlineRequests AllRequests(const std::string& folder, bool isServer) {
  OnlineRequests requests;
  AccountRequests::Add(requests);
  SocialRequests::Add(requests, folder, isServer);
  StoreRequests::Add(requests);
  return requests;
}
