#pragma once

class LiveOpsEventProfile;
class ReferenceReporter;

/// Checks whether an event can start, and whether its prompts, actions and extensions fit together.
struct EventReferences {
  static void Check(const LiveOpsEventProfile& event, ReferenceReporter& report);
};
