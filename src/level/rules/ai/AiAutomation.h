#pragma once

#include <functional>
#include <mutex>
#include <optional>
#include <vector>

#include "level/engine/board/CellPosition.h"

/// Connects the automated player, which operates the game's screens on the main thread, with the computer
/// player, which makes the moves in a level. Thread-safe. Tells the computer player whether to wait for a
/// tutorial, and which input the tutorial expects.
class AiAutomation {
 public:
  using Locations = std::vector<PositionProfile>;

  static AiAutomation& Instance();

  /// Also resets the other settings. They have no effect without an automated player.
  void SetAutomatedPlayerExists(bool exists);
  void SetMayPlay(bool mayPlay);
  bool MayPlay() const;

  /// Stores a press of a booster's button for the computer player, which runs it on the main thread.
  void SetSelectBoosterAction(std::function<void()> action);
  bool HasSelectBoosterAction() const;
  std::function<void()> TakeSelectBoosterAction();

  /// Two cells to swap or one to tap; an empty list once the move was made; no value if no move is expected.
  void SetTouchableLocations(std::optional<Locations> locations);
  std::optional<Locations> GetTouchableLocations() const;
  /// Does nothing if the main thread has set other locations meanwhile.
  void MarkTouched(const Locations& locations);

 private:
  mutable std::mutex _mutex;
  bool _automatedPlayerExists = false;
  bool _mayPlay = true;
  std::function<void()> _selectBooster;
  std::optional<Locations> _locations;
};
