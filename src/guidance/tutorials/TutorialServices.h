#pragma once

class ComponentClasses;
class Services;
class StartSteps;

/// Makes the catalogue of the tutorials.
void MakeTutorialServices(Services& services, StartSteps& steps);
/// Makes the components of this folder known to templates.
void AddTutorialComponents(ComponentClasses& classes);
