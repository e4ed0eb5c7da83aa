#pragma once

#include <string>

#include "engine/widgets/UiImage.h"
#include "framework/core/Signal.h"

/// Picture of the player or a friend. Shows a default picture until it is loaded.
class FacebookProfileImage : public Component {
 public:
  static constexpr const char* ClassName = "FacebookProfileImage";
  Handle<UiImage> Target, DefaultImage;
  /// Id of the displayed player. Empty: default picture.
  std::string FacebookId;

  void Describe(Fields& fields) override;
  /// An empty id shows the default picture.
  void Populate(const std::string& facebookId, const std::string& alternateAddress);
  void Clean() { Populate("", ""); }

 private:
  void Load(const std::string& alternateAddress);
  void Show(const std::shared_ptr<Sprite>& picture);

  Subscription _serverReturned;
};
