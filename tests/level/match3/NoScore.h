#pragma once

#include "level/engine/session/ScoreModule.h"

/// Counts no score, for sessions that don't need one.
class NoScore : public ScoreModule {
 public:
  void AddScore(const std::shared_ptr<RuleObject>&, const std::string&, LevelMechanic*,
                LevelCommunicationAccessor&, LevelSequence*) override {}
};
