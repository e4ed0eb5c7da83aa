/*
 * Builds paths from the loader's folders, the caller's folder, the name and the file type, and
 * loads or saves the texts there. Sets and folders are loaded through the virtual `Load` and
 * `LoadAsync`, so sources added by subclasses apply to them as well. Asynchronous sets start all
 * loads at once and count them down, whereas asynchronous folders load one text after another.
 */
#include "framework/resources/ProfileLoader.h"

#include <algorithm>
#include <atomic>

#include "framework/resources/TextResources.h"
#include "framework/threading/TaskQueue.h"

ProfileLoader::ProfileLoader(std::string pathToRes, std::string pathWithinRes,
                             std::optional<std::string> fileType, bool usesResourcesToLoad)
    : PathToResources(std::move(pathToRes)),
      PathWithinResources(std::move(pathWithinRes)),
      FileType(fileType.value_or(".json")),
      UsesResourcesToLoad(usesResourcesToLoad) {}

std::string ProfileLoader::GetApplicationPath() const {
  return TextResources::PathOf(GetAssetPath());
}

std::string ProfileLoader::PathOf(const std::string& fileName, const std::string& filePath) const {
  return GetApplicationPath() + filePath + fileName + FileType;
}

void ProfileLoader::CreateDirectory(const std::string& dir) {
  std::filesystem::create_directories(GetApplicationPath() + dir);
}

void ProfileLoader::Save(const std::string& fileName, const std::string& filePath, const std::string& data) {
  TextResources::WriteFile(PathOf(fileName, filePath), data);
}

void ProfileLoader::Delete(const std::string& fileName, const std::string& filePath) {
  const std::string path = PathOf(fileName, filePath);
  std::filesystem::remove(path);
  // Removing a file that doesn't exist only returns false, so neither file has to be there.
  std::filesystem::remove(path + ".meta");
}

ProfileLoader::Text ProfileLoader::Load(const std::string& fileName, const std::string& filePath) {
  // The name is passed without `FileType` here, unlike the path of the file read below.
  if (UsesResourcesToLoad) return TextResources::Load(PathWithinResources + filePath + fileName);
  return TextResources::ReadFile(PathOf(fileName, filePath));
}

void ProfileLoader::LoadAsync(const std::string& fileName, const std::string& filePath,
                              std::function<void(Text)> callback) {
  // True only on the main thread with a function that returns false. The order of the tests means
  // that the function isn't called on other threads, and an unset one allows asynchronous loading.
  const bool isImmediate = TaskQueue::IsMainThread() && AllowsAsyncLoading && !AllowsAsyncLoading();
  if (UsesResourcesToLoad && !isImmediate) {
    const std::string path = PathWithinResources + filePath + fileName;
    // Captures the finished path instead of `this`, so this task doesn't need the loader to exist
    // when it runs.
    const bool isQueued = TaskQueue::AddCoroutine([path, callback]() -> std::optional<float> {
      callback(TextResources::Load(path));
      return std::nullopt;
    });
    // If the task wasn't queued, the text is loaded directly below, so that the callback is still
    // called.
    if (isQueued) return;
  }
  // Qualified, so that a subclass which has already tried its own source and then called this
  // method isn't asked again.
  callback(ProfileLoader::Load(fileName, filePath));
}

ProfileLoader::TextSet ProfileLoader::LoadSet(const std::vector<std::string>& fileNames,
                                              const std::string& filePath) {
  TextSet texts;
  for (const std::string& name : fileNames) texts.push_back(Load(name, filePath));
  return texts;
}

void ProfileLoader::LoadSetAsync(const std::vector<std::string>& fileNames, const std::string& filePath,
                                 std::function<void(TextSet)> callback) {
  // Without this case the callback would never run, because it is triggered by the last text that
  // arrives.
  if (fileNames.empty()) {
    callback({});
    return;
  }
  struct Loading {
    TextSet Texts;
    std::atomic<size_t> Missing;
  };
  auto loading = std::make_shared<Loading>();
  loading->Texts.resize(fileNames.size());
  // Must be the full count before the first load starts, since `LoadAsync` can call back
  // immediately. With 3 names it goes 2, 1, 0, and only 0 triggers the callback.
  loading->Missing = fileNames.size();
  for (size_t i = 0; i < fileNames.size(); ++i) {
    LoadAsync(fileNames[i], filePath, [loading, i, callback](Text text) {
      // Each load writes only its own element of the presized vector, so the order of the names is
      // kept whichever text arrives first.
      loading->Texts[i] = std::move(text);
      if (--loading->Missing == 0) callback(std::move(loading->Texts));
    });
  }
}

std::vector<std::filesystem::path> ProfileLoader::GetAllFilesInDirectory(const std::string& path) const {
  std::vector<std::filesystem::path> files;
  for (const auto& entry : std::filesystem::directory_iterator(GetApplicationPath() + path)) {
    if (entry.is_regular_file()) files.push_back(entry.path());
  }
  // The directory iterator has no specified order; sorting makes the result repeatable.
  std::sort(files.begin(), files.end());
  return files;
}

std::vector<std::string> ProfileLoader::NamesInDirectory(const std::string& path) const {
  std::vector<std::string> names;
  for (const std::filesystem::path& file : GetAllFilesInDirectory(path)) {
    // The extension includes the dot. With ".json", "a.json" gives the name "a", while
    // "a.json.meta" has the extension ".meta" and is skipped.
    if (file.extension() == FileType) names.push_back(file.stem().string());
  }
  return names;
}

ProfileLoader::TextMap ProfileLoader::LoadAllInDirectory(const std::string& path) {
  TextMap texts;
  for (const std::string& name : NamesInDirectory(path)) texts.Set(name, Load(name, path));
  return texts;
}

void ProfileLoader::LoadAllInDirectoryAsync(const std::string& path, std::function<void(TextMap)> callback) {
  // The folder is listed during this call, so a missing folder throws here and the callback isn't
  // called.
  RecursiveLoadAsync(NamesInDirectory(path), path, std::move(callback));
}

void ProfileLoader::RecursiveLoadAsync(std::vector<std::string> fileNames, const std::string& filePath,
                                       std::function<void(TextMap)> callback,
                                       std::shared_ptr<TextMap> loaded) {
  // Null only in the first step; the later steps pass on the same map.
  if (!loaded) loaded = std::make_shared<TextMap>();
  if (fileNames.empty()) {
    callback(std::move(*loaded));
    return;
  }
  // Copied before the erase, which would invalidate a reference to the first element.
  const std::string name = fileNames.front();
  fileNames.erase(fileNames.begin());
  // The next text starts only when this one has arrived, so the map is filled in the order of the
  // names and needs no counter.
  LoadAsync(name, filePath, [=, this](Text text) {
    loaded->Set(name, std::move(text));
    RecursiveLoadAsync(fileNames, filePath, callback, loaded);
  });
}
