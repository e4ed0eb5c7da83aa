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

/// A play of a level of this game. Builds the tree of sequences for the start of the game, each turn and the
/// end. Modes subclass it and replace the steps that differ.
class KQLevelSession : public LevelSession {
 public:
  // Ids of the sequences.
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

  /// Debug: sequences that are built while this is true log their start, end and duration.
  static inline std::atomic<bool> ShouldDebugSequences = false;

  using LevelSession::LevelSession;

  void ForcePlayerInputEnded() override { CommandSequenceToExit(SequencePlayerInput); }
  void ForceEndGameDeterminationSequenceEnd() { CommandSequenceToExit(SequenceEndGameDetermination); }
  void ForceGameTurnSequenceEnd() override { CommandSequenceToExit(SequencePlayerTurn); }
  void ForcePostGameCleanupEnded() override { CommandSequenceToExit(SequencePostGameCleanup); }

  /// Returns false if the level belongs to another game.
  bool PopulateWithLevelProfile(std::shared_ptr<const NodeProfile> node,
                                std::shared_ptr<const LevelProfile> profile,
                                std::shared_ptr<const RequiredLevelDataProfile> data) override;
  /// Fills the board and sends the packages from which the view creates the level.
  void BuildSession(const LevelProfile& profile, const RequiredLevelDataProfile& global) override;
  void CreateValidBoard();

  /// Set by the creator of the session, who knows the level's position on the map.
  bool IsLastLevelInShop = false;

 protected:
  void SetupInputReceivers() override;
  void SetupCommunicators() override;
  void SetupSequences() override;
  void LoadCommunicators() override;
  void LoadCommunicatorsWithLevelProfile(const LevelProfile& profile,
                                         const RequiredLevelDataProfile& data) override;

  // Implemented by KQGeneralLevelSession for levels with swaps.
  virtual void MakeBaseMatchAndPowerupPatterns(ICellRelationships& board) = 0;
  virtual std::shared_ptr<LevelMechanic> MakeInputMechanic() = 0;
  virtual std::shared_ptr<LevelMechanic> MakeCascadeMechanic() = 0;
  virtual std::shared_ptr<LevelMechanic> MakeInputValidationMechanic() = 0;
  virtual LevelMoveValidationWorker* GetLevelValidationWorker() = 0;

  // Steps of the game. Each call creates new sequences, so a step can be used in several places.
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
  /// Null: the level has no goal.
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
