#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "level/engine/session/LevelCommunicator.h"
#include "level/engine/session/LevelModule.h"
#include "level/engine/session/RuleObject.h"

class LevelCommunicationAccessor;
class LevelMechanic;
class LevelSequence;

class IScoreModuleReadAccess {
 public:
  virtual ~IScoreModuleReadAccess() = default;
  virtual int GetCurrentScore() const = 0;
  virtual int GetCurrentStars() const = 0;
  virtual float GetPercentageCompleteWithinCurrentStar() const = 0;
  virtual float GetOverallStarPercentageComplete() const = 0;
  virtual bool GetHasWon() const = 0;
};

class IScoreModuleWriteAccess {
 public:
  virtual ~IScoreModuleWriteAccess() = default;
  /// Adds the score of an object, such as a board event, a clear or a booster.
  virtual void AddScore(const std::shared_ptr<RuleObject>& object, const std::string& packageReferenceId,
                        LevelMechanic* mechanic, LevelCommunicationAccessor& communication,
                        LevelSequence* sequence) = 0;
  virtual void AwardOneStar(LevelSequence& sequence) = 0;
  virtual void SetHasWon(bool hasWon) = 0;
};

/// Score of a play, and the scores required for its three stars. Games subclass it for their rules.
class ScoreModule : public LevelModule, public IScoreModuleReadAccess, public IScoreModuleWriteAccess {
 public:
  int GetCurrentScore() const override { return CurrentScore; }
  int GetCurrentStars() const override;
  float GetPercentageCompleteWithinCurrentStar() const override;
  float GetOverallStarPercentageComplete() const override;
  bool GetHasWon() const override { return HasWon; }
  void SetHasWon(bool hasWon) override { HasWon = hasWon; }
  /// Raises the score to that of the first star if it is lower.
  void AwardOneStar(LevelSequence& sequence) override;
  void LoadStars(const std::vector<int>& stars);

  int CurrentScore = 0;
  bool ShoulAutoAwardFirstStarOnCompletionOfAllOtherGoals = true;
  std::array<int, 3> StarGoals{};
  bool HasWon = false;

 private:
  int StarIndex() const;
};

/// Holds the session's score, and whether the level is won.
class ScoreCommunicator : public LevelCommunicator {
 public:
  KIND(ScoreCommunicator, LevelCommunicator)
  void AddModule(std::shared_ptr<ScoreModule> module) { Module = std::move(module); }
  IScoreModuleReadAccess& ReadModule() const { return *Module; }
  IScoreModuleWriteAccess& WriteModule() const { return *Module; }
  int GetCurrentScore() const { return Module->GetCurrentScore(); }
  int GetCurrentStars() const { return Module->GetCurrentStars(); }
  void AllGoalsHaveBeenSuccessfullyCompleted() { Module->SetHasWon(true); }
  bool HaveGoalsBeenCompleted() const { return Module->GetHasWon(); }

  std::shared_ptr<ScoreModule> Module;
};
