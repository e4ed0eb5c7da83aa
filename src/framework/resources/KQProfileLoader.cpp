#include "framework/resources/KQProfileLoader.h"

#include "framework/core/Log.h"

namespace {
const Logger logger("KQProfileLoader");
}

const std::shared_ptr<KQProfileLoader>& KQProfileLoader::Shared() {
  static const auto loader = std::make_shared<KQProfileLoader>();
  return loader;
}

ProfileLoader::Text KQProfileLoader::LoadDlc(const std::string& fileName, const std::string& filePath) const {
  IDownloadedContent* downloads = Downloads;
  if (!IsEnabled || !downloads) return std::nullopt;
  const std::string path = PathWithinResources + filePath + fileName + FileType;
  Text text = downloads->LoadContent(path);
  if (text) logger.Debug("using DLC. path={0}", path);
  return text;
}

ProfileLoader::Text KQProfileLoader::Load(const std::string& fileName, const std::string& filePath) {
  Text text = LoadDlc(fileName, filePath);
  return text ? text : ProfileLoader::Load(fileName, filePath);
}

void KQProfileLoader::LoadAsync(const std::string& fileName, const std::string& filePath,
                                std::function<void(Text)> callback) {
  if (Text text = LoadDlc(fileName, filePath)) return callback(std::move(text));
  ProfileLoader::LoadAsync(fileName, filePath, std::move(callback));
}
