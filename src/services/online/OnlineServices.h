#pragma once

#include <memory>
#include <string>

class BackgroundThreadRunner;
class Services;
class StartSteps;

/// Creates the services for the online service, the back end, log-in and sync. Requires the services of the
/// account and the player.
void MakeOnlineServices(Services& services, StartSteps& steps, const std::string& onlineFolder,
                        std::shared_ptr<BackgroundThreadRunner> asyncThread);

/// Address of the server with which the program starts again after the game has quit. Empty: it just ends.
inline std::string NextServer;
