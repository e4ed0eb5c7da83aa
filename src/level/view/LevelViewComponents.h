#pragma once

class ComponentClasses;

/// Makes the components of the level's screen known to templates.
void AddLevelViewComponents(ComponentClasses& classes);
