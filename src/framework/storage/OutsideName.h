#pragma once

#include <filesystem>
#include <optional>
#include <string_view>

/// Returns whether an external file name (from an archive, a manifest, a template or a URL) stays within its
/// folder. Rejects names such as "../x" and "/x".
bool IsNameInside(std::string_view name);

/// Returns the location of the file, or nothing if the name or a link leads outside the folder.
std::optional<std::filesystem::path> PathInside(const std::filesystem::path& folder, std::string_view name);
