#pragma once

class Services;
class StartSteps;

/// Before the analytics service, whose events they receive.
void MakeAdapterServices(Services& services, StartSteps& steps);
