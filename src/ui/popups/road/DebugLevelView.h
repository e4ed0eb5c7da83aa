#pragma once

#include <memory>

#include "engine/core/Component.h"

class NodeProfile;
class WorldProfile;

/// Debug controls in the popups of nodes. Missing in release builds.
class DebugLevelView : public Component {
 public:
  /// Hidden if the debug tools are off. world may be null.
  virtual void PopulateWithLevel(std::shared_ptr<NodeProfile> node, const WorldProfile* world) = 0;
  virtual void Clean() = 0;
  /// Lets the computer play the selected level without a view, if that option is on. Returns false if the
  /// player should play.
  virtual bool RunAutoPlay() = 0;
};
