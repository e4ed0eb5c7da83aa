#include "framework/storage/OutsideName.h"

#include <climits>
#include <system_error>

bool IsNameInside(std::string_view name) {
  // Checking a name of some megabytes takes seconds, and no file has one.
  if (name.size() > PATH_MAX) return false;
  // Rejects backslashes, because other systems use them as separators.
  if (name.empty() || name.front() == '/' || name.find_first_of(std::string_view("\0\\", 2)) != name.npos)
    return false;
  for (size_t at = name.find(".."); at != name.npos; at = name.find("..", at + 1)) {
    const bool startsPart = at == 0 || name[at - 1] == '/';
    if (startsPart && (at + 2 == name.size() || name[at + 2] == '/')) return false;
  }
  return true;
}

std::optional<std::filesystem::path> PathInside(const std::filesystem::path& folder, std::string_view name) {
  if (!IsNameInside(name)) return std::nullopt;
  // Removes each "./", because weakly_canonical takes 80 ms for 2,000 of them.
  const auto relative = std::filesystem::path(name).lexically_normal();

  // Resolves links, because the file or a parent folder may be one.
  std::error_code failed;
  const auto root = std::filesystem::weakly_canonical(folder / ".", failed);
  if (failed) return std::nullopt;
  const auto real = std::filesystem::weakly_canonical(folder / relative, failed);
  if (failed) return std::nullopt;
  const auto inside = real.lexically_relative(root);
  if (inside.empty() || *inside.begin() == "..") return std::nullopt;
  return folder / relative;
}
