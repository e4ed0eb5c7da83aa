/*
 * Shows an image given by path, taken from the resources if allowed and otherwise decoded from a
 * file in the persistent folder. A path set before the first frame is only stored and loaded then.
 */
#include "presentation/controls/LocalImage.h"

#include "engine/core/Engine.h"
#include "engine/graphics/Graphics.h"
#include "engine/resources/Resources.h"
#include "framework/resources/TextResources.h"
#include "framework/storage/OutsideName.h"

void LocalImage::Set(const std::string& path, bool isInResources) {
  Path = path;
  IsInResources = isInResources;
  if (_isStarted) Refresh();
}

void LocalImage::OnFirstFrame() {
  _isStarted = true;
  Refresh();
}

void LocalImage::Refresh() {
  if (Path.empty()) return;
  std::shared_ptr<::Sprite> found;
  if (IsInResources) found = GetEngine().GetResources().Find<::Sprite>(Path);
  if (!found && Graphics::Exists()) {
    // The path may come from downloaded content, so it must not lead out of the persistent folder.
    const std::filesystem::path kept = GetEngine().Options().PersistentFolder;
    // An absolute path is made relative first: with the folder "/data", "/data/a.png" becomes
    // "a.png".
    const auto file = PathInside(
        kept, Path.starts_with('/') ? std::filesystem::path(Path).lexically_relative(kept).string() : Path);
    const auto bytes = file ? TextResources::ReadFile(*file) : std::nullopt;
    if (bytes) found = Graphics::Current().DecodeSprite(*bytes);
  }
  // If nothing is found, the previous image stays.
  if (found) Sprite = found;
}

void LocalImage::Draw(const UiPaint& paint) {
  if (Sprite) UiImage::Draw(paint);
}

void LocalImage::Describe(Fields& fields) {
  UiImage::Describe(fields);
  fields("IsInResources", IsInResources);
  fields("Path", Path);
}
