#pragma once

#include "framework/profiles/Dto.h"

/// What the player reached at one node of the map.
class NodeProgressProfile : public ExtendableDto<NodeProgressProfile> {
 protected:
  using ExtendableDto::ExtendableDto;
};
