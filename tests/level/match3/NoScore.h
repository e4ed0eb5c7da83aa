#pragma once

#include "level/engine/session/ScoreModule.h"

/// For sessions that don't need scores.
class NoScore : public ScoreModule {
 public:
  void AddScore(const std::shared_ptr<RuleObject>&, const std::string&, LevelMechanic*,
                LevelCommunicationAccessor&, LevelSequence*) override {}
};
