#pragma once

#include "level/match3/input/SwapAiResponder.h"

/// A computer player that plays towards the level's goal, about as well as an attentive player. Used to test
/// levels.
class AttentivePlayer : public SwapAiResponder {
 public:
  std::shared_ptr<IAiMoveScorer> GetMoveScorer(const std::string& level) override;
};
