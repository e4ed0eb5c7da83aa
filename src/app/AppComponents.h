#pragma once

class ComponentClasses;

/// Makes the components of the game, of this folder and all below it, known to templates.
void AddAppComponents(ComponentClasses& classes);
