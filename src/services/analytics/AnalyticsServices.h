#pragma once

class Services;
class StartSteps;

/// After the services for the adapters, which receive the events.
void MakeAnalyticsServices(Services& services, StartSteps& steps);
