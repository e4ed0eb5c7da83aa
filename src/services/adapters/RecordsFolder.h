#pragma once

#include <filesystem>

#include "engine/core/Engine.h"

/// Where the lines to the services outside keep what they tell them and what they remember.
inline std::filesystem::path RecordsFolder() {
  return std::filesystem::path(Engine::Current().Options().PersistentFolder) / "records";
}

/// What games share.
inline std::filesystem::path OnlineFolder() {
  return Engine::Current().Options().OnlineFolder;
}
