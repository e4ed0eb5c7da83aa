#pragma once

class Services;
class StartSteps;

/// Creates the analytics services. Requires the adapters, which receive the events.
void MakeAnalyticsServices(Services& services, StartSteps& steps);
