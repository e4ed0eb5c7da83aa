#pragma once

#include <memory>

#include "engine/core/Component.h"

class NodeProfile;
class WorldProfile;

/// What developers see and do where a node is entered. The popups fill it; in the game that players get there
/// is none.
class DebugLevelView : public Component {
 public:
  /// Hides it where the tools are off. The world may be null.
  virtual void PopulateWithLevel(std::shared_ptr<NodeProfile> node, const WorldProfile* world) = 0;
  virtual void Clean() = 0;
  /// Has the computer play the selected level unseen, if that is how levels are to be played now. False: the
  /// player goes there.
  virtual bool RunAutoPlay() = 0;
};
