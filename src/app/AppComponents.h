#pragma once

class ComponentClasses;

/// Registers the game's components, so that templates can use them.
void AddAppComponents(ComponentClasses& classes);
