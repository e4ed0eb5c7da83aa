#pragma once

class ComponentClasses;

/// Registers the components of this folder for templates.
void AddUtilityComponents(ComponentClasses& classes);
