#pragma once

#include "framework/content/LiveOpsVariableParser.h"

/// Every content key of the game with its class.
class KQLiveOpsVariableParser : public LiveOpsVariableParser {
 public:
  KQLiveOpsVariableParser();
};
