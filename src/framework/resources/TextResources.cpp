/*
 * Finds shipped texts by a path without extension and reads them into strings. Load copies the
 * folder list under the mutex and passes it to LoadFrom, which offers each combination of folder
 * and extension to ReadFile until one yields a text. The files are read without the lock, so a
 * SetFolder call during a load affects later loads but not the running one.
 */
#include "framework/resources/TextResources.h"

#include <filesystem>
#include <fstream>
#include <mutex>

#include "framework/storage/OutsideName.h"

namespace {
std::mutex folderLock;
std::string folder = "data";
std::vector<std::string> extraFolders;

// Removes one leading "Data/": "Data/Localizations/English" becomes "Localizations/English". The
// comparison is case-sensitive, so "data/x" stays as it is.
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
    // Added last, so that the same text in an extra folder is found first.
    folders.push_back(folder);
  }
  return LoadFrom(folders, WithinData(path));
}

std::optional<std::string> TextResources::LoadFrom(const std::vector<std::string>& folders,
                                                   const std::string& path) {
  if (!IsNameInside(path)) return std::nullopt;
  for (const std::string& from : folders) {
    // Folder order outweighs extension order: a .csv in the first folder wins over a .json in the
    // second.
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
  if (!file) return std::nullopt;
  // The extra byte lets the first read reach the end of the file. Files in /proc report size 0 and need more
  // reads.
  const uintmax_t size = std::filesystem::file_size(path, error);
  // For a 10-byte file, the first read asks for 11 bytes, gets 10 and hits the end, which ends the
  // loop.
  std::string text(error ? 4096 : size + 1, '\0');
  size_t length = 0;
  while (true) {
    file.read(&text[length], static_cast<std::streamsize>(text.size() - length));
    length += static_cast<size_t>(file.gcount());
    if (!file) break;
    text.resize(text.size() + 4096);
  }
  // Reaching the end also sets failbit, so only badbit indicates a real read error here.
  if (file.bad()) return std::nullopt;
  text.resize(length);
  return text;
}

void TextResources::WriteFile(const std::string& path, std::string_view text) {
  std::ofstream file;
  file.exceptions(std::ios::failbit | std::ios::badbit);
  file.open(path, std::ios::binary);
  file << text << std::flush;
}
