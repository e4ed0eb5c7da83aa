#pragma once

/// Has the back end answer players' requests about their data, and tells it of their consent at each log-in.
/// Nothing without a back end; after its services.
void MakeConsentServices();
