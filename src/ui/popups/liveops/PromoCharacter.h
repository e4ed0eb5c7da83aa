#pragma once

#include <string>

class SimpleSpineView;

/// A character beside an offer, with a looped animation.
struct PromoCharacter {
  /// Name of the rig, or of a character that shares a rig.
  std::string Rig;
  std::string Skin, Animation;
  bool operator==(const PromoCharacter&) const = default;

  void ShowIn(SimpleSpineView& view) const;
};
