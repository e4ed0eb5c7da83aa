#pragma once

#include "framework/profiles/ProfileConverter.h"
#include "guidance/tutorials/TutorialExtension.h"

/// All that a step of a tutorial can do.
struct TutorialExtensionOptions {
  static std::vector<std::shared_ptr<TutorialExtension>> GetAllPossibleExtensions();
  /// For authors.
  static OrderedMap<std::string, std::shared_ptr<TutorialExtension>> GetAllPossibleByDisplayName();
  /// Choose the classes of what is told, chats and tutorials, when data is read.
  static ConverterList MakeConverters();
};
