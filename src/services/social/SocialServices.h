#pragma once

class Services;
class StartSteps;

/// Creates the services for the social network, gifts, achievements and reminders. Requires the player's and
/// the online services.
void MakeSocialServices(Services& services, StartSteps& steps);
