#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "service/ServiceLink.h"

/// The service in the game's own process, for a player without a server.
namespace EmbeddedService {
/// The name of the database in the folder.
constexpr const char* FileName = "service.sqlite";
/// All connections for a folder use one service, which starts with the first request. A damaged database is
/// renamed and replaced by an empty one; the game then uploads its player again.
ServiceLink::Factory In(const std::string& folder);

// For players who have joined a server, which replaces this service.

using Orders = std::vector<std::pair<std::string, std::string>>;
/// Returns the ids and products of paid orders that weren't delivered. Returns nothing if the folder has no
/// database, or that of a server. Throws OnlineFailure if it can't be read.
std::optional<Orders> FindUndeliveredOrders(const std::string& folder);
/// Deletes the database and the files about people.
void Delete(const std::string& folder);
}  // namespace EmbeddedService
