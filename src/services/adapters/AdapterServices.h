#pragma once

class Services;
class StartSteps;

/// Creates the adapters to external services. Must run before the analytics services, which send them events.
void MakeAdapterServices(Services& services, StartSteps& steps);
