#pragma once

class LiveOpsVariableParser;

/// Registers the game's converters for `ProfileParser`.
class JsonConverterLoader {
 public:
  /// Further calls have no effect.
  static void Load(const LiveOpsVariableParser& contents);
};
