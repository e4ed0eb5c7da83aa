#pragma once

#include "framework/profiles/ProfileConverter.h"
#include "guidance/tutorials/TutorialExtension.h"

/// All extensions available for tutorial steps.
struct TutorialExtensionOptions {
  static std::vector<std::shared_ptr<TutorialExtension>> GetAllPossibleExtensions();
  /// For editors.
  static OrderedMap<std::string, std::shared_ptr<TutorialExtension>> GetAllPossibleByDisplayName();
  /// Returns the JSON converters for the steps and extensions of chats and tutorials.
  static ConverterList MakeConverters();
};
