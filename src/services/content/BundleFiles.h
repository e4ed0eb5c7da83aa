#pragma once

#include <filesystem>
#include <set>
#include <string>

/// Lists the files of a folder that belong into a bundle, relative to the folder. Skips hidden files and
/// backups, which file managers and editors create.
std::set<std::string> ListBundleFiles(const std::filesystem::path& folder);
