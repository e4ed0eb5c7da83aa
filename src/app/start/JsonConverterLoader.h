#pragma once

class LiveOpsVariableParser;

/// Tells the profile parser of every family of classes that JSON names by their class ids.
class JsonConverterLoader {
 public:
  /// Once; later calls change nothing.
  static void Load(const LiveOpsVariableParser& contents);
};
