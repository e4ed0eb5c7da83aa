#pragma once

#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string>

/// Creates an empty folder for a test. It is removed after the end of the test program, because threads and
/// other processes may write there until then.
inline std::string MakeTestFolder() {
  std::string folder = std::filesystem::temp_directory_path() / "XXXXXX";
  if (!mkdtemp(folder.data())) throw std::runtime_error("no folder can be made: " + folder);
  return folder;
}
