#pragma once

#include "service/OnlineRequests.h"

/// Returns all requests of the service.
/// folder: the service's files, such as the pictures of people.
/// isServer: serves players who don't trust each other, see `SocialRequests`.
/// isForDevelopers: also accepts the developers' requests from them, see `AccountRequests`.
OnlineRequests AllRequests(const std::string& folder, bool isServer = false, bool isForDevelopers = false);
