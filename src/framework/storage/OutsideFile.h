#pragma once

#include <cstddef>
#include <filesystem>
#include <optional>
#include <string>

/// Like open(2), but fails immediately for anything except regular files. Use it for files that other users
/// can replace: a link could lead to a private file, and opening a pipe or a device could block forever. The
/// caller closes the descriptor. Returns -1 and sets errno on failure.
int OpenRegularFile(const std::string& path, int flags, unsigned int permissions = 0600);

/// Reads a whole file from a folder that other users can write to. Returns nothing if the file is missing,
/// can't be read, isn't a regular file or is longer than maxBytes. All reasons except a missing file are
/// logged.
std::optional<std::string> ReadOutsideFile(const std::filesystem::path& file, size_t maxBytes);
