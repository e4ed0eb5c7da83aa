#pragma once

#include <functional>
#include <mutex>
#include <optional>
#include <vector>

#include "level/engine/board/CellPosition.h"

/// What an automated player on the main thread tells the computer player of the running level: whether to
/// wait for a tutorial, and which input that wants.
class AiAutomation {
 public:
  using Locations = std::vector<PositionProfile>;

  static AiAutomation& Instance();

  /// While it is there, the rest counts.
  void SetAutomatedPlayerExists(bool exists);
  void SetMayPlay(bool mayPlay);
  bool MayPlay() const;

  /// Presses a booster's button. The computer player runs it on the main thread at its next turn.
  void SetSelectBoosterAction(std::function<void()> action);
  bool HasSelectBoosterAction() const;
  std::function<void()> TakeSelectBoosterAction();

  /// Two cells to swap, else one to tap; empty once the move was made, none while no move is asked for.
  void SetTouchableLocations(std::optional<Locations> locations);
  std::optional<Locations> GetTouchableLocations() const;
  /// Only when they are still these: the main thread may have asked for others meanwhile.
  void MarkTouched(const Locations& locations);

 private:
  mutable std::mutex _mutex;
  bool _automatedPlayerExists = false;
  bool _mayPlay = true;
  std::function<void()> _selectBooster;
  std::optional<Locations> _locations;
};
