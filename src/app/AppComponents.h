#pragma once

class ComponentClasses;

/// Registers the components of the game and all its modules for templates.
void AddAppComponents(ComponentClasses& classes);
