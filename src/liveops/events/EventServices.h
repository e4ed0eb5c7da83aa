#pragma once

class ApplicationContext;
class StartSteps;

/// Creates the services for events. The account, player and store services must exist.
void MakeEventServices(ApplicationContext& context, StartSteps& steps);
