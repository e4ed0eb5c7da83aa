#pragma once

class ApplicationContext;
class StartSteps;

/// The player, what is kept of him, the catalogue of levels and what there is to win.
void MakeMetaServices(ApplicationContext& context, StartSteps& steps);
