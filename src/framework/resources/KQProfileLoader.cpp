/*
 * Tries the downloaded content first and falls back to the shipped texts of `ProfileLoader`, both
 * for direct and for asynchronous loading. Separately, it manages local copies below a "DLC/"
 * folder, which `Load` and `LoadAsync` don't consult. In editor tools mode, saving tries the copy
 * first and goes on to the shipped file unless the copy is enough.
 */
#include "framework/resources/KQProfileLoader.h"

#include "framework/core/Log.h"
#include "framework/resources/DebugLoggingUtil.h"
#include "framework/resources/TextResources.h"

namespace {
const Logger logger("KQProfileLoader");
}

const std::shared_ptr<KQProfileLoader>& KQProfileLoader::Shared() {
  static const auto loader = std::make_shared<KQProfileLoader>();
  return loader;
}

ProfileLoader::Text KQProfileLoader::LoadDlc(const std::string& fileName, const std::string& filePath) const {
  // Reads the atomic once, so that the null check and the call below use the same pointer even if
  // another thread resets it in between.
  IDownloadedContent* downloads = Downloads;
  if (!IsEnabled || !downloads) return std::nullopt;
  // For example, "Data/" + "LiveOps/" + "AnalyticsEventService" + ".json". `PathToResources` isn't
  // part of the key.
  const std::string path = PathWithinResources + filePath + fileName + FileType;
  Text text = downloads->LoadContent(path);
  if (text) logger.Debug("using DLC. path={0}", path);
  return text;
}

ProfileLoader::Text KQProfileLoader::Load(const std::string& fileName, const std::string& filePath) {
  Text text = LoadDlc(fileName, filePath);
  // Tests whether there is a text, not its content, so an empty downloaded file still hides the
  // shipped one.
  return text ? text : ProfileLoader::Load(fileName, filePath);
}

void KQProfileLoader::LoadAsync(const std::string& fileName, const std::string& filePath,
                                std::function<void(Text)> callback) {
  const auto done = [fileName, callback = std::move(callback)](Text text) {
    DebugLoggingUtil::ReportTime(logger, "FILE LOAD: " + fileName);
    callback(std::move(text));
  };
  // Runs the callback before this method returns, so callers must be ready for it when they make
  // the call.
  if (Text text = LoadDlc(fileName, filePath)) return done(std::move(text));
  ProfileLoader::LoadAsync(fileName, filePath, done);
}

void KQProfileLoader::Save(const std::string& fileName, const std::string& filePath,
                           const std::string& data) {
  // The copy may already be overwritten when this is false; then both files get the same data.
  if (IsEditorToolsMode && OverwriteLocalDlcFile(fileName, filePath, data)) return;
  ProfileLoader::Save(fileName, filePath, data);
}

void KQProfileLoader::Delete(const std::string& fileName, const std::string& filePath) {
  ProfileLoader::Delete(fileName, filePath);
  // A missing copy isn't an error, so the result is ignored.
  if (IsEditorToolsMode) DeleteLocalDlcFile(fileName, filePath);
}

std::string KQProfileLoader::MakeLocalDlcPath(const std::string& fileName,
                                              const std::string& filePath) const {
  return TextResources::PathOf("DLC/" + PathWithinResources + filePath + fileName + FileType);
}

ProfileLoader::Text KQProfileLoader::GetLocalDlcFile(const std::string& fileName,
                                                     const std::string& filePath) const {
  return TextResources::ReadFile(MakeLocalDlcPath(fileName, filePath));
}

ProfileLoader::Text KQProfileLoader::LoadUsingEditorMode(const std::string& fileName,
                                                         const std::string& filePath) {
  Text text = GetLocalDlcFile(fileName, filePath);
  return text ? text : GetInBuildFile(fileName, filePath);
}

bool KQProfileLoader::OverwriteLocalDlcFile(const std::string& fileName, const std::string& filePath,
                                            const std::string& data) const {
  // Needed because `CreateLocalDlcFile` would otherwise create a copy for a file that has none.
  if (!std::filesystem::exists(MakeLocalDlcPath(fileName, filePath))) return false;
  CreateLocalDlcFile(fileName, filePath, data);
  // The copy is written by now; the result only decides about the shipped file. Without an
  // `IsDLCMode` function it is false, so `Save` writes that one too.
  return IsDLCMode && IsDLCMode("Levels");
}

void KQProfileLoader::CreateLocalDlcFile(const std::string& fileName, const std::string& filePath,
                                         const std::string& data) const {
  const std::filesystem::path path = MakeLocalDlcPath(fileName, filePath);
  std::filesystem::create_directories(path.parent_path());
  TextResources::WriteFile(path, data);
}

bool KQProfileLoader::DeleteLocalDlcFile(const std::string& fileName, const std::string& filePath) const {
  return std::filesystem::remove(MakeLocalDlcPath(fileName, filePath));
}

ProfileLoader::Text KQProfileLoader::GetInBuildFile(const std::string& fileName,
                                                    const std::string& filePath) {
  // The qualified call bypasses the override in this class, so a downloaded text is never returned
  // here.
  return ProfileLoader::Load(fileName, filePath);
}

void KQProfileLoader::SaveInBuildFile(const std::string& fileName, const std::string& filePath,
                                      const std::string& data) {
  ProfileLoader::Save(fileName, filePath, data);
}
