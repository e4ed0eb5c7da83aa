#pragma once

class ComponentClasses;

/// Makes the components of this folder known to templates.
void AddPresentationComponents(ComponentClasses& classes);
