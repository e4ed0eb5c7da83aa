#pragma once

class ComponentClasses;

/// Makes the game's popups known to templates.
void AddUiComponents(ComponentClasses& classes);
