#pragma once

#include <memory>
#include <string>

class BackgroundThreadRunner;
class Services;
class StartSteps;

/// Makes the way to the online folder, the back end, and what logs in to it and keeps the player the same
/// everywhere. Needs the account.
void MakeOnlineServices(Services& services, StartSteps& steps, const std::string& onlineFolder,
                        std::shared_ptr<BackgroundThreadRunner> asyncThread);
