#pragma once

#include <string>
#include <utility>

#include "level/match3/powerups/LaunchEvent.h"

class Cell;
class CellElement;
class EffectReport;
class Powerup;

/// Hits the whole board; as a mega match it repaints everything to one colour first.
class DestroyAllEffect : public ILaunchable {
 public:
  explicit DestroyAllEffect(bool megaMatch) : _shouldDoMegaMatch(megaMatch) {}
  void DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                      LevelCommunicationAccessor& comm) override {
    DoLaunchEffect(launchInfo, seq, comm, nullptr);
  }
  /// The element counts when the launch comes from no swap.
  void DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                      LevelCommunicationAccessor& comm, CellElement* callingElement);

  /// The powerup whose effect it is, and what it was swapped with. Either may be none.
  static std::pair<Powerup*, CellElement*> GetControllingElements(const BoardEvent* originEvent,
                                                                  CellElement* callingElement);

 private:
  static void DoMegaMatchEffect(EffectReport& report, Powerup& powerup, CellElement& secondary);

  bool _shouldDoMegaMatch;
};
