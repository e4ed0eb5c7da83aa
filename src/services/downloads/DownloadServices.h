#pragma once

class Services;
class StartSteps;

/// Creates the services that look for new content and other updates. Must run last, since they notify all
/// others.
void MakeDownloadServices(Services& services, StartSteps& steps);
