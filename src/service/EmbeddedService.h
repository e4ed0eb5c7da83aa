#pragma once

#include "service/ServiceLink.h"

/// The service in the game's own process, for a player without a server.
namespace EmbeddedService {
/// The name of the database in the folder.
constexpr const char* FileName = "service.sqlite";
/// All connections for a folder use one service, which starts with the first request. A damaged database is
/// renamed and replaced by an empty one; the game then uploads its player again. Only the last damaged one is
/// kept.
ServiceLink::Factory In(const std::string& folder);
/// Deletes the personal data that a request for deletion doesn't reach: the damaged database, and everything
/// from before the game joined a server.
void DeletePersonalFiles(const std::string& folder);
}  // namespace EmbeddedService
