#pragma once

class ComponentClasses;
class Services;
class StartSteps;

/// Makes the deliveries. After the missions.
void MakeStoryServices(Services& services, StartSteps& steps);
/// Makes the components of this folder known to templates.
void AddStoryComponents(ComponentClasses& classes);
