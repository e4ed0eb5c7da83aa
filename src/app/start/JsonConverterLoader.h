#pragma once

class LiveOpsVariableParser;

/// Registers all class hierarchies that JSON files refer to by class id.
class JsonConverterLoader {
 public:
  /// Further calls have no effect.
  static void Load(const LiveOpsVariableParser& contents);
};
