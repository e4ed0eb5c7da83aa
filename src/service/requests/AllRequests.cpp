#include "service/requests/AllRequests.h"

#include "service/requests/AccountRequests.h"
#include "service/requests/ContentRequests.h"
#include "service/requests/GameRequests.h"
#include "service/requests/PrivacyRequests.h"
#include "service/requests/ReplayRequests.h"
#include "service/requests/SocialRequests.h"
#include "service/requests/StoreRequests.h"
#include "service/requests/SupportRequests.h"

OnlineRequests AllRequests(const std::string& folder, bool isServer, bool isForDevelopers) {
  OnlineRequests requests;
  AccountRequests::Add(requests, !isServer || isForDevelopers);
  ContentRequests::Add(requests, folder);
  GameRequests::Add(requests);
  PrivacyRequests::Add(requests, folder);
  ReplayRequests::Add(requests);
  SocialRequests::Add(requests, folder, isServer);
  StoreRequests::Add(requests);
  SupportRequests::Add(requests, folder);
  return requests;
}
