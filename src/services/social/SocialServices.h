#pragma once

class Services;
class StartSteps;

/// Friends, gifts between them, achievements and reminders. After the player's services and the online ones.
void MakeSocialServices(Services& services, StartSteps& steps);
