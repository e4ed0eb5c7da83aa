#pragma once

class Services;
class StartSteps;

/// Creates the mission lifecycle. Must be called before services add their missions to it.
void MakeMissionServices(Services& services, StartSteps& steps);
