#pragma once

#include <string>

class SimpleSpineView;

/// Who stands beside a promotion, and does one thing all the time.
struct PromoCharacter {
  /// A rig's own name, or that of one of the characters who share one.
  std::string Rig;
  std::string Skin, Animation;

  void ShowIn(SimpleSpineView& view) const;
};
