#pragma once

#include <filesystem>
#include <optional>
#include <string_view>

/// Whether a name that somebody outside gave a file (an archive, a manifest, a template, an address) stays in
/// the folder that it is meant for: neither "../x" nor "/x".
bool IsNameInside(std::string_view name);

/// Where that file lies. Nothing for a name that leaves the folder, also by following a link.
std::optional<std::filesystem::path> PathInside(const std::filesystem::path& folder, std::string_view name);
