#include "framework/resources/TextResources.h"

#include <filesystem>
#include <fstream>
#include <sstream>

#include "framework/storage/OutsideName.h"

namespace {
std::mutex folderLock;
std::string folder = "data";
std::vector<std::string> extraFolders;

std::string WithinData(const std::string& path) {
  return path.starts_with("Data/") ? path.substr(5) : path;
}
}  // namespace

void TextResources::SetFolder(std::string dataFolder, std::vector<std::string> extra) {
  std::lock_guard lock(folderLock);
  folder = std::move(dataFolder);
  extraFolders = std::move(extra);
}

std::string TextResources::Folder() {
  std::lock_guard lock(folderLock);
  return folder;
}

std::string TextResources::PathOf(const std::string& path) {
  return Folder() + "/" + WithinData(path);
}

std::optional<std::string> TextResources::Load(const std::string& path) {
  std::vector<std::string> folders;
  {
    std::lock_guard lock(folderLock);
    folders = extraFolders;
    folders.push_back(folder);
  }
  return LoadFrom(folders, WithinData(path));
}

std::optional<std::string> TextResources::LoadFrom(const std::vector<std::string>& folders,
                                                   const std::string& path) {
  if (!IsNameInside(path)) return std::nullopt;
  for (const std::string& from : folders) {
    for (const char* extension : {".json", ".txt", ".csv"}) {
      if (auto text = ReadFile(from + "/" + path + extension)) return text;
    }
  }
  return std::nullopt;
}

std::optional<std::string> TextResources::ReadFile(const std::string& path) {
  std::error_code error;
  if (!std::filesystem::is_regular_file(path, error)) return std::nullopt;
  std::ifstream file(path, std::ios::binary);
  std::ostringstream text;
  if (!file || (file.peek() != EOF && !(text << file.rdbuf()))) return std::nullopt;
  return text.str();
}

void TextResources::WriteFile(const std::string& path, std::string_view text) {
  std::ofstream file;
  file.exceptions(std::ios::failbit | std::ios::badbit);
  file.open(path, std::ios::binary);
  file << text << std::flush;
}
