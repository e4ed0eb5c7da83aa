#pragma once

#include <vector>

#include "engine/core/Component.h"

class SpriteRenderer;

/// Continues the picture beside it to both sides, mirrored, so that no shape of the window shows where it
/// ends.
class MirroredScenery : public Component {
 public:
  static constexpr const char* ClassName = "MirroredScenery";
  bool IsAboveToo = false, IsBelowToo = false;

  void Describe(Fields& fields) override;

 protected:
  void OnFirstFrame() override;
  /// The picture may be exchanged.
  void OnFrame() override;

 private:
  struct Copy {
    Handle<SpriteRenderer> Picture;
    int Column = 0, Row = 0;
  };
  Handle<SpriteRenderer> _original;
  std::vector<Copy> _copies;
};
