#pragma once

#include <string>
#include <utility>
#include <vector>

#include "service/ServiceLink.h"

/// The service in the game's own process, for a player without a server.
namespace EmbeddedService {
/// The name of the database in the folder.
constexpr const char* FileName = "service.sqlite";
/// Servers create this file in their folder. A game with the same folder then deletes only the player's own
/// data there, and only at the player's request.
constexpr const char* ServerMark = "used-by-server";
/// All connections for a folder use one service, which starts with the first request. A damaged database is
/// renamed and replaced by an empty one; the game then uploads its player again. Only the last damaged one is
/// kept.
ServiceLink::Factory In(const std::string& folder);

// After the game has joined a server, the games of this device's people wait here until they connect there.
// These functions throw if the database can't be read, for example because the game was killed before it had
// tables. player: `PlayerData::QuillbayId`.

/// Returns the document of this person's game, or of the device's own game for an empty name. Empty if there
/// is none.
std::string ReadGame(const std::string& folder, const std::string& person);
/// Returns the documents of the player's game.
std::vector<std::string> ReadCopies(const std::string& folder, const std::string& player);
/// Removes the player's game from its person and from the device, so that `ReadGame` doesn't return it any
/// more.
void ReleaseGame(const std::string& folder, const std::string& player);
/// Returns the ids and products of the player's orders that were paid, but not delivered.
std::vector<std::pair<std::string, std::string>> FindUndeliveredOrders(const std::string& folder,
                                                                       const std::string& player);
/// Deletes the player's game, which continues on the server. Does nothing if a server has used the folder.
void DeleteEarlierGame(const std::string& folder, const std::string& player);
/// Deletes the player's data that a request for deletion doesn't reach: from before the game joined a server,
/// and the damaged database.
/// person: also deletes the game of the person with this name. Empty: nobody's.
void DeletePersonalFiles(const std::string& folder, const std::string& player, const std::string& person);
}  // namespace EmbeddedService
