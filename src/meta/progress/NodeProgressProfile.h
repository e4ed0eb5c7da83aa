#pragma once

#include "framework/profiles/Dto.h"

/// The player's progress at a node.
class NodeProgressProfile : public ExtendableDto<NodeProgressProfile> {
 public:
  /// Records a win. indexOfLevelInNode starts at 1. Returns true if the node is complete.
  virtual bool RecordProgress(int indexOfLevelInNode, int stars, float score) = 0;
  virtual bool DidComplete() const = 0;
  virtual bool DidPartiallyComplete() const { return DidComplete(); }
  virtual void ForceComplete() = 0;

 protected:
  using ExtendableDto::ExtendableDto;
};
