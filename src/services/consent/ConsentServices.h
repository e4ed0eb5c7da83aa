#pragma once

/// Registers the handlers for requests about personal data, and sends the player's consent at each log-in.
/// Requires the back end's services.
void MakeConsentServices();
