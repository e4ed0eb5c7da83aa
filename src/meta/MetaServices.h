#pragma once

class ApplicationContext;
class StartSteps;

/// Creates the services for the player's data, the level catalogue and rewards.
void MakeMetaServices(ApplicationContext& context, StartSteps& steps);
