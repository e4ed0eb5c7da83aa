#pragma once

class Services;
class StartSteps;

/// What the game looks for while it runs: new content and what else may have changed. After all others, since
/// it tells them.
void MakeDownloadServices(Services& services, StartSteps& steps);
