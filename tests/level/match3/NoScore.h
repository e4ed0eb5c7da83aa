#pragma once

#include "level/engine/session/ScoreModule.h"

/// For sessions in which scores don't matter.
class NoScore : public ScoreModule {
 public:
  void AddScore(const std::shared_ptr<RuleObject>&, const std::string&, LevelMechanic*,
                LevelCommunicationAccessor&, LevelSequence*) override {}
};
