#pragma once

#include <functional>
#include <string>
#include <vector>

#include "framework/core/Fields.h"

/// Finds invalid references in content: unknown rewards, products, pieces and prompts, missing pictures and
/// texts, and contradictory values. All nested objects are checked by class, so a new data class needs rules
/// only for its own members. Main thread, with the game's services running.
class ContentReferences {
 public:
  struct Finding {
    /// The place in the content and the reason.
    std::string Text;
    /// Valid, but possibly unintended.
    bool IsAdvice = false;
  };

  static std::vector<Finding> Check(const Describable& content);
  /// Calls back for the content and all objects nested in it. place: path in the file, such as
  /// "/Extensions/0".
  using Visitor = std::function<void(const Describable& object, const std::string& place)>;
  static void Visit(const Describable& content, const Visitor& visitor);
  /// Returns whether the game has the rewards, products, texts and pictures to which an event refers. Other
  /// versions of the game get events without the other files of their bundle.
  static bool HasAll(const Describable& event);
  /// Logs a warning with the name of the current file for each finding, except advice.
  static void Report(const Describable& content);
};
