#pragma once

#include <cstddef>
#include <filesystem>
#include <optional>
#include <string>

/// Like open(2), but for regular files only. A link could lead to a private file, and opening a pipe or a
/// device could block forever; these fail at once, also if they replace the file at the last moment. For
/// files that other users can write. The caller closes the descriptor; -1: see errno.
int OpenRegularFile(const std::string& path, int flags, unsigned int permissions = 0600);

/// Reads a whole file from a folder that other users can write to. Empty if the file is missing; if it isn't
/// a regular file or is longer than maxBytes, that is logged, too.
std::optional<std::string> ReadOutsideFile(const std::filesystem::path& file, size_t maxBytes);
