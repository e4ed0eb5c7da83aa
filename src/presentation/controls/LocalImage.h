#pragma once

#include <string>

#include "engine/widgets/UiImage.h"

/// An image whose picture is named while the game runs: a sprite that is shipped, or a picture file among
/// what the game keeps on this device.
class LocalImage : public UiImage {
 public:
  static constexpr const char* ClassName = "LocalImage";
  bool IsInResources = false;
  std::string Path;

  void Set(const std::string& path, bool isInResources);
  /// Keeps the old picture when there is no new one.
  virtual void Refresh();
  void Describe(Fields& fields) override;

 protected:
  void OnFirstFrame() override;

 private:
  bool _isStarted = false;
};
