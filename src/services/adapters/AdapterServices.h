#pragma once

class Services;
class StartSteps;

/// Creates the adapters to the services for crashes, attribution, live ops, analytics and support. Must run
/// before `MakeAnalyticsServices`, which uses some of them.
void MakeAdapterServices(Services& services, StartSteps& steps);
