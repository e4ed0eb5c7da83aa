#pragma once

class ComponentClasses;

/// Registers this module's components, so that templates can contain them.
void AddPresentationComponents(ComponentClasses& classes);
