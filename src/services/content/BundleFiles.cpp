/*
 * Walks through a folder and collects its regular files with forward slashes in their paths; the
 * set sorts them, so equal folders give equal lists.
 */
#include "services/content/BundleFiles.h"

#include <algorithm>
#include <array>

namespace fs = std::filesystem;

namespace {

bool IsLeftover(const std::string& name) {
  constexpr std::array ends = {"~", ".bak", ".orig", ".swp", ".tmp"};
  return name.starts_with('.') || name.starts_with('#') || name == "Thumbs.db" || name == "desktop.ini" ||
         std::ranges::any_of(ends, [&](const char* end) { return name.ends_with(end); });
}

}  // namespace

std::set<std::string> ListBundleFiles(const fs::path& folder) {
  std::set<std::string> paths;
  for (auto entry = fs::recursive_directory_iterator(folder); entry != fs::end(entry); ++entry) {
    if (IsLeftover(entry->path().filename())) {
      // Skips a folder such as ".git" with all its content, which would otherwise be listed under
      // names that look ordinary.
      entry.disable_recursion_pending();
    } else if (entry->is_regular_file()) {
      paths.insert(entry->path().lexically_relative(folder).generic_string());
    }
  }
  return paths;
}
