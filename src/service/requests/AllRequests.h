#pragma once

#include "service/OnlineRequests.h"

/// Returns all requests of the service.
/// folder: the service's files, such as the pictures of people.
/// isServer: serves players who don't trust each other, see `SocialRequests`.
OnlineRequests AllRequests(const std::string& folder, bool isServer = false);
