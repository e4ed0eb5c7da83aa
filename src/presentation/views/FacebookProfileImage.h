#pragma once

#include <string>

#include "engine/widgets/UiImage.h"

/// The picture of the player or a friend. Until it has arrived, the default is seen.
class FacebookProfileImage : public Component {
 public:
  static constexpr const char* ClassName = "FacebookProfileImage";
  Handle<UiImage> Target, DefaultImage;
  /// Whose picture is wanted.
  std::string FacebookId;

  void Describe(Fields& fields) override;
  /// An empty id: nobody's.
  void Populate(const std::string& facebookId, const std::string& alternateAddress);
  void Clean() { Populate("", ""); }

 private:
  void Show(const std::shared_ptr<Sprite>& picture);
};
