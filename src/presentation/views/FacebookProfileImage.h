#pragma once

#include <string>

#include "engine/widgets/UiImage.h"

/// The picture of the player or a friend. Until one arrives, and always while the game has no social network,
/// it shows the default.
class FacebookProfileImage : public Component {
 public:
  static constexpr const char* ClassName = "FacebookProfileImage";
  Handle<UiImage> Target, DefaultImage;
  /// Whose picture is wanted.
  std::string FacebookId;

  void Describe(Fields& fields) override;
  void Populate(const std::string& facebookId, const std::string& alternateAddress);
  void SetDefaultImages();
  void Clean() { Populate("", ""); }
};
