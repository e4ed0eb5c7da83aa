#pragma once

class Services;
class StartSteps;

/// Creates the services that look for new content and other updates. Requires the online services.
void MakeDownloadServices(Services& services, StartSteps& steps);
