#pragma once

#include <string>
#include <utility>

#include "level/match3/powerups/LaunchEvent.h"

class Cell;
class CellElement;
class EffectReport;
class Powerup;

/// Hits the whole board. The mega match variant instead changes all pieces to one colour, and hits them and
/// their neighbours.
class DestroyAllEffect : public ILaunchable {
 public:
  explicit DestroyAllEffect(bool megaMatch) : _shouldDoMegaMatch(megaMatch) {}
  void DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                      LevelCommunicationAccessor& comm) override {
    DoLaunchEffect(launchInfo, seq, comm, nullptr);
  }
  /// callingElement is only used if the launch wasn't caused by a swap.
  void DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                      LevelCommunicationAccessor& comm, CellElement* callingElement);

  /// Returns the powerup that causes the effect and its partner in the swap. Both may be null.
  static std::pair<Powerup*, CellElement*> GetControllingElements(const BoardEvent* originEvent,
                                                                  CellElement* callingElement);

 private:
  static void DoMegaMatchEffect(EffectReport& report, Powerup& powerup, CellElement& secondary);

  bool _shouldDoMegaMatch;
};
