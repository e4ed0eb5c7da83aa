#pragma once

class ComponentClasses;

/// Registers the components of this module for templates.
void AddPresentationComponents(ComponentClasses& classes);
