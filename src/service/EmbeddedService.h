#pragma once

#include "service/ServiceLink.h"

/// The service in the game's own process, for a player without a server.
namespace EmbeddedService {
/// Its connections use one service, which starts with the first request and keeps its data in the folder.
ServiceLink::Factory In(const std::string& folder);
}  // namespace EmbeddedService
