#pragma once

/// Registers the handlers for requests about personal data, and adds `GDPRManager::Consent` to the steps
/// after each log-in. Requires the back end's services.
void MakeConsentServices();
