#pragma once

class Services;
class StartSteps;

/// Creates the mission lifecycle. Providers of missions must be created afterwards.
void MakeMissionServices(Services& services, StartSteps& steps);
