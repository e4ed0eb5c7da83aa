#pragma once

class Services;
class StartSteps;

/// Makes what knows all missions. Those who offer some come after it.
void MakeMissionServices(Services& services, StartSteps& steps);
