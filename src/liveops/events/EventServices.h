#pragma once

class ApplicationContext;
class StartSteps;

/// Creates the services for events. Requires the player's and the mission services.
void MakeEventServices(ApplicationContext& context, StartSteps& steps);
