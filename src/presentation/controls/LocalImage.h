#pragma once

#include <string>

#include "engine/widgets/UiImage.h"

/// An image whose picture is set at run time: a shipped sprite, or an image file in the persistent folder.
/// Invisible without a picture.
class LocalImage : public UiImage {
 public:
  static constexpr const char* ClassName = "LocalImage";
  bool IsInResources = false;
  std::string Path;

  void Set(const std::string& path, bool isInResources);
  /// Keeps the previous picture if the new one is missing.
  virtual void Refresh();
  void Draw(const UiPaint& paint) override;
  void Describe(Fields& fields) override;

 protected:
  void OnFirstFrame() override;

 private:
  bool _isStarted = false;
};
