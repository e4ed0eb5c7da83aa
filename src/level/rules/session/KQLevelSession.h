#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <string>

#include "level/engine/session/LevelSession.h"

class ContinueGameMechanic;
class GoalCheckMechanic;
class ICellRelationships;
class KQGameStartMechanic;
class LevelMoveValidationWorker;

/// One play of one level of this game. Builds the tree of sequences that runs the start of the game, every
/// turn and the end; modes derive it and replace the steps in which they differ.
class KQLevelSession : public LevelSession {
 public:
  // The ids of the sequences, by which everybody else refers to them.
  static constexpr const char* SequenceGameStart = "GAME_START";
  static constexpr const char* SequenceGameDelay = "GAME_DELAY";
  static constexpr const char* SequencePostGame = "POST_GAME";
  static constexpr const char* SequencePostGameCleanup = "POST_GAME_CLEANUP";
  static constexpr const char* SequencePostGameScore = "POST_GAME_SCORE";
  static constexpr const char* SequenceComplete = "COMPLETE";
  static constexpr const char* SequencePlayerTurn = "PLAYER_TURN_CYCLE";
  static constexpr const char* SequenceBlockInput = "BLOCK_INPUT";
  static constexpr const char* SequencePrePlayerInput = "PRE_PLAYER_INPUT";
  static constexpr const char* SequencePlayerInput = "PLAYER_INPUT";
  static constexpr const char* SequenceGameCalculation = "GAME_CALCULATION";
  static constexpr const char* SequencePreMatchResponse = "PRE_MATCH_RESPONSE";
  static constexpr const char* SequenceMatchResponseLoop = "MATCH_RESPONSE_LOOP";
  static constexpr const char* SequenceEndGameDetermination = "END_GAME_DETERMINATION";
  static constexpr const char* SequenceInsertCoinOrLose = "INSERT_COIN_OR_LOSE";
  static constexpr const char* SequenceLeftOverMoves = "LEFT_OVER_MOVES";
  static constexpr const char* SequenceLaunchAndCascade = "LAUNCH_AND_CASCADE";
  static constexpr const char* SequenceValidMoves = "VALID_MOVES";
  static constexpr const char* SequenceAutoMatchClear = "AUTO_MATCH_CLEAR";
  static constexpr const char* SequenceOther = "OTHER_SEQUENCE";
  static constexpr const char* SequenceAfterCascadeSettle = "AFTER-CASCADE-SETTLE";
  static constexpr const char* SequenceCascade = "CASCADE";
  static constexpr const char* SequencePostResponse = "SequencePostResponse";

  /// Debug: sequences built while this is true log their start, end and duration.
  static inline std::atomic<bool> ShouldDebugSequences = false;

  using LevelSession::LevelSession;

  void ForcePlayerInputEnded() override { CommandSequenceToExit(SequencePlayerInput); }
  void ForceEndGameDeterminationSequenceEnd() { CommandSequenceToExit(SequenceEndGameDetermination); }
  void ForceGameTurnSequenceEnd() override { CommandSequenceToExit(SequencePlayerTurn); }
  void ForcePostGameCleanupEnded() override { CommandSequenceToExit(SequencePostGameCleanup); }

  /// False for a level of another game.
  bool PopulateWithLevelProfile(std::shared_ptr<const NodeProfile> node,
                                std::shared_ptr<const LevelProfile> profile,
                                std::shared_ptr<const RequiredLevelDataProfile> data) override;
  /// Fills the board and sends what the presentation builds the level from.
  void BuildSession(const LevelProfile& profile, const RequiredLevelDataProfile& global) override;
  void CreateValidBoard();

  /// Set by whoever makes the session and knows the level's place on the map.
  bool IsLastLevelInShop = false;

 protected:
  void SetupInputReceivers() override;
  void SetupCommunicators() override;
  void SetupSequences() override;
  void LoadCommunicators() override;
  void LoadCommunicatorsWithLevelProfile(const LevelProfile& profile,
                                         const RequiredLevelDataProfile& data) override;

  // What the kind of level supplies.
  virtual void MakeBaseMatchAndPowerupPatterns(ICellRelationships& board) = 0;
  virtual std::shared_ptr<LevelMechanic> MakeInputMechanic() = 0;
  virtual std::shared_ptr<LevelMechanic> MakeCascadeMechanic() = 0;
  virtual std::shared_ptr<LevelMechanic> MakeInputValidationMechanic() = 0;
  virtual LevelMoveValidationWorker* GetLevelValidationWorker() = 0;

  // The steps of the game. Each call makes new sequences, so a step may stand in several places.
  using Container = std::shared_ptr<LevelSequenceContainer>;
  using Steps = std::shared_ptr<LevelMechanicSequence>;
  using Sequence = std::shared_ptr<LevelSequence>;
  virtual Container GameStartSequence();
  virtual Steps StartingGameFlowSequence();
  virtual Container PostGameSequence();
  virtual Container GetPreGameDeterminationSequence();
  virtual Sequence GetBeginningOfTurnSequence();
  virtual Sequence GetInputSequence();
  virtual Sequence BlockInputSequence();
  virtual Sequence PreInputSequence();
  virtual Sequence PlayerInputSequence();
  virtual Container GetEndOfGameDeterminationSequence();
  /// None: the level has no goal but to play on.
  virtual std::shared_ptr<GoalCheckMechanic> GetGoalCompletedCheckMechanic() { return nullptr; }
  virtual std::shared_ptr<ContinueGameMechanic> GetContinueGameMechanic();
  virtual Container EndOfTurnSequence();
  virtual Container SpecialMovePlayerResponseSequence();
  virtual Container PlayerResponseSequence();
  virtual Container FullCascadeSequence();
  virtual Container RespondToCascadeAndMatchEventsSequence();
  virtual Steps MatchEventLoopingResponseSequence();
  virtual Steps PostResponseEventOptionsSequence(const std::string& endFullSequence);

  Container GameTurnSequence();
  Sequence GetValidateMovesCheckSequence();
  Container PostResponseSequence();
  Steps FinalEndTurnSequence();
  Container HandleLeftoverMovesSequence();
  Container AutoMatchSequence();
  Sequence CascadeSequence();
  Steps MakeGoalCheckSequence(std::function<void()> onGoalMet);

  /// Owned by its sequence.
  KQGameStartMechanic* _gameStartMechanic = nullptr;
};
