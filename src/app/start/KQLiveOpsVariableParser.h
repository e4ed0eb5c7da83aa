#pragma once

#include "framework/content/LiveOpsVariableParser.h"

/// All content keys of the game with their classes.
class KQLiveOpsVariableParser : public LiveOpsVariableParser {
 public:
  KQLiveOpsVariableParser();
};
