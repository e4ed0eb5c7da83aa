#pragma once

#include <filesystem>
#include <optional>
#include <string_view>

/// Checks a file name from an external source, such as an archive. Returns false if it could lead out of its
/// folder, as "../x" and "/x" do.
bool IsNameInside(std::string_view name);

/// Returns the location of the file, or nothing if the name or a link could lead out of the folder.
std::optional<std::filesystem::path> PathInside(const std::filesystem::path& folder, std::string_view name);
