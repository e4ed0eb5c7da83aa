#pragma once

#include <filesystem>
#include <functional>

#include "engine/core/Engine.h"

class BoardView;
class CellContainer;
class Component;
class LevelSceneController;
enum class TouchPhase;
struct CellPosition;

/// Plays the shipped game by touches, without a display. SIZE ("360x640") and LANGUAGE ("German") change the
/// size and language of screenshots.
class GamePlayer {
 public:
  /// Without `waitsForThreads`, frames don't wait for other threads; needed to measure frame times.
  explicit GamePlayer(EngineOptions options = MakeOptions(), bool waitsForThreads = true);

  static EngineOptions MakeOptions();
  /// Call after the texts have been loaded.
  static void ChooseLanguage();

  /// share: the tapped point as a share of the target's rectangle, from its lower left corner.
  void Tap(const Component& target, Vec2 share = {0.5f, 0.5f});
  /// Runs frames until the condition is true. Returns false after at least 20000 frames and 60 seconds.
  /// Pauses between frames give other threads processor time.
  bool RunUntil(const std::function<bool()>& isDone);
  /// Marks all tutorials as seen.
  static void LearnTutorials();
  /// Goes from the title to the first level and waits until a move is possible.
  bool StartFirstLevel();
  /// Declines the offer of more moves.
  static void Decline();
  LevelSceneController* Scene() const;
  bool MayPlayerMove() const;

  /// True when the map is open, without a transition or a UI block. A popup may cover it.
  bool IsOnMap() const;

  static std::string ColorAt(const BoardView& board, CellPosition position);
  /// Whether the piece of `from` would be part of a line of three at `to`.
  static bool Matches(const BoardView& board, CellPosition from, CellPosition to);
  /// Selects the next level on the player's road.
  static void SelectNextLevel();
  /// Selects the level for the next plays, independent of its place on the map.
  static void SelectLevel(const std::string& id);
  /// Starts a new play of the selected level and waits until a move is possible.
  bool StartLevel();
  /// Starts a new play of the selected level and makes the first move.
  bool PlayAgain() { return StartLevel() && MakeMove(); }
  /// Swipes two pieces whose swap makes a match. Returns false if there are none.
  bool MakeMove();
  void Swipe(const CellContainer& from, const CellContainer& to);
  void Touch(TouchPhase phase, const CellContainer& cell);

  std::filesystem::path Folder;
  std::unique_ptr<Engine> Game;
  bool DeclinesMoreMoves = true;
  /// Tutorials are marked as seen, so that they don't interrupt the play.
  bool KnowsTutorials = true;

 private:
  size_t _moves = 0;
};
