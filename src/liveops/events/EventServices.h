#pragma once

class ApplicationContext;
class StartSteps;

/// Makes the services of events, after those of the player and of missions.
void MakeEventServices(ApplicationContext& context, StartSteps& steps);
