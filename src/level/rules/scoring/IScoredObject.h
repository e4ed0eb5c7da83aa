#pragma once

class KQScoringRulesProfile;

/// A rule object that defines its own score, such as a boss's lost health or a remaining move.
class IScoredObject {
 public:
  virtual ~IScoredObject() = default;
  virtual int CalculateScore(const KQScoringRulesProfile& rules) const = 0;
};
