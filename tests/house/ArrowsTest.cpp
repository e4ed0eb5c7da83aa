#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "framework/core/Text.h"

namespace {

constexpr const char* Sources = GAME_SOURCE_FOLDER "/src";

/// A folder below src with a CMakeLists.txt, and the libraries whose headers it may include.
struct Library {
  std::string Folder;
  std::vector<std::string> Links, PrivateLinks;
};
using House = std::map<std::string, Library>;

std::vector<std::string> LinesOf(const std::filesystem::path& file) {
  std::ifstream stream(file);
  std::vector<std::string> lines;
  for (std::string line; std::getline(stream, line);) lines.push_back(line);
  return lines;
}

House ReadHouse() {
  House house;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(Sources)) {
    if (entry.path().filename() != "CMakeLists.txt") continue;
    for (const std::string& line : LinesOf(entry.path())) {
      constexpr std::string_view call = "game_library(";
      if (!line.starts_with(call)) continue;
      const auto words = Split(line.substr(call.size(), line.find(')') - call.size()), ' ');
      Library& library = house[words[0]];
      library.Folder = entry.path().parent_path().lexically_relative(Sources).string();
      auto* links = &library.Links;
      for (size_t i = 2; i < words.size(); ++i) {
        if (words[i] == "PRIVATE_LINKS") {
          links = &library.PrivateLinks;
        } else {
          links->push_back(words[i]);
        }
      }
    }
  }
  return house;
}

/// Adds the folders of a library and, recursively, of its public links.
void AddFolders(const House& house, const std::string& name, std::set<std::string>& folders) {
  const auto found = house.find(name);
  if (found == house.end() || !folders.insert(found->second.Folder).second) return;
  for (const std::string& link : found->second.Links) AddFolders(house, link, folders);
}

/// The library folder that contains the file or include; empty if there is none.
std::string FolderOf(const std::set<std::string>& folders, std::filesystem::path file) {
  do {
    file = file.parent_path();
  } while (!file.empty() && !folders.contains(file.string()));
  return file.string();
}

}  // namespace

// Inline code in headers compiles without linking its library, so the linker alone doesn't find every
// forbidden dependency.
TEST(Arrows, EachFolderIncludesOnlyWhatItLinks) {
  const House house = ReadHouse();
  std::set<std::string> all;
  std::map<std::string, std::set<std::string>> allowed;
  for (const auto& [name, library] : house) {
    all.insert(library.Folder);
    auto& folders = allowed[library.Folder];
    AddFolders(house, name, folders);
    for (const std::string& link : library.PrivateLinks) AddFolders(house, link, folders);
  }
  ASSERT_TRUE(allowed["app"].contains("framework"));

  for (const auto& entry : std::filesystem::recursive_directory_iterator(Sources)) {
    const std::string file = entry.path().lexically_relative(Sources).string();
    // Main.cpp belongs to a program, which may link more libraries.
    if (!(file.ends_with(".h") || file.ends_with(".cpp")) || entry.path().filename() == "Main.cpp") continue;
    const std::string from = FolderOf(all, file);
    for (const std::string& line : LinesOf(entry.path())) {
      constexpr std::string_view include = "#include \"";
      if (!line.starts_with(include)) continue;
      const std::string to = FolderOf(all, Split(line.substr(include.size()), '"')[0]);
      EXPECT_TRUE(to.empty() || allowed[from].contains(to))
          << file << " includes " << to << "/, which src/" << from << "/CMakeLists.txt doesn't link";
    }
  }
}

TEST(Arrows, MatchTheArchitectureOverview) {
  const House house = ReadHouse();
  std::map<std::string, std::string> onMap;
  for (const std::string& line : LinesOf(GAME_SOURCE_FOLDER "/ARCHITECTURE.md")) {
    const auto cells = Split(line, '|');
    if (cells.size() == 5) onMap[cells[1]] = cells[3];
  }
  for (const auto& [name, library] : house) {
    // The libraries in `sdk` share one row of the overview.
    if (library.Folder.starts_with("sdk/")) continue;
    std::string links;
    for (const auto* some : {&library.Links, &library.PrivateLinks}) {
      for (const std::string& link : *some) {
        const auto found = house.find(link);
        if (found != house.end()) links += (links.empty() ? " `" : ", `") + found->second.Folder + "`";
      }
    }
    EXPECT_EQ(onMap[" `" + library.Folder + "/` "], links + " ") << library.Folder;
  }
}
