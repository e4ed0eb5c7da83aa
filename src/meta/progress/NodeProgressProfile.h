#pragma once

#include "framework/profiles/Dto.h"

/// What the player reached at one node of the map.
class NodeProgressProfile : public ExtendableDto<NodeProgressProfile> {
 public:
  /// A result of one of the node's levels, which are counted from 1. True when the node is complete.
  virtual bool RecordProgress(int indexOfLevelInNode, int stars, float score) = 0;
  virtual bool DidComplete() const = 0;
  virtual bool DidPartiallyComplete() const { return DidComplete(); }
  /// For developers.
  virtual void ForceComplete() = 0;

 protected:
  using ExtendableDto::ExtendableDto;
};
