#pragma once

class ComponentClasses;
class Services;
class StartSteps;

/// Creates the service for deliveries. Requires the mission services.
void MakeStoryServices(Services& services, StartSteps& steps);
/// Registers the components of this module for templates.
void AddStoryComponents(ComponentClasses& classes);
