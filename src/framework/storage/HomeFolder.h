#pragma once

#include <filesystem>

/// Returns the program's folder in the directory named by the environment variable; by default in `inHome`
/// below the user's home. Also finds the home of services, which may start without HOME. Empty if neither is
/// known.
std::filesystem::path HomeFolder(const char* variable, const char* inHome, const char* program);
