#pragma once

class ComponentClasses;
class Services;
class StartSteps;

/// Creates `TutorialManagerService`.
void MakeTutorialServices(Services& services, StartSteps& steps);
/// Registers the components of this module for templates.
void AddTutorialComponents(ComponentClasses& classes);
