#pragma once

#include "service/OnlineRequests.h"

/// Returns all requests of the service.
/// folder: the service's files, such as the pictures of people.
OnlineRequests AllRequests(const std::string& folder);
