#pragma once

#include <string>
#include <vector>

#include "framework/core/Fields.h"

/// Finds references in content that lead nowhere: unknown rewards, products, pieces, prompts, missing
/// pictures and texts, and values that make no sense together. All objects within the content are checked by
/// class, wherever they are, so a new data class needs a rule only for what is new in it. Main thread, with
/// the game's services running.
class ContentReferences {
 public:
  struct Finding {
    /// The place in the content and the reason.
    std::string Text;
    /// Works as specified, but perhaps not as intended.
    bool IsAdvice = false;
  };

  static std::vector<Finding> Check(const Describable& content);
  /// Logs a warning for each finding that is no advice, with the name of the file being read.
  static void Report(const Describable& content);
};
