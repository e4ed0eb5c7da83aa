#pragma once

class KQScoringRulesProfile;

/// A rule object that knows its own worth: the boss's lost health, a move left over.
class IScoredObject {
 public:
  virtual ~IScoredObject() = default;
  virtual int CalculateScore(const KQScoringRulesProfile& rules) const = 0;
};
