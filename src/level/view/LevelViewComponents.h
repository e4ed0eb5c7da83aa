#pragma once

class ComponentClasses;

/// Registers the level screen's components, so that templates can use them.
void AddLevelViewComponents(ComponentClasses& classes);
