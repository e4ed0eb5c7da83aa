#pragma once

#include <filesystem>

#include "engine/core/Engine.h"

/// Folder for the records and the state of external services' clients.
inline std::filesystem::path RecordsFolder() {
  return std::filesystem::path(Engine::Current().Options().PersistentFolder) / "records";
}
