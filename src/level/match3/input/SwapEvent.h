#pragma once

#include <memory>
#include <string>

#include "level/engine/session/BoardEvent.h"
#include "level/match3/elements/MatchableTag.h"

/// A swap of two pieces. Subclasses represent swaps that trigger powerups.
class SwapEvent : public AreaEvent {
 public:
  KIND(SwapEvent, AreaEvent)
  SwapEvent() { AppendId("swap"); }
  void HandleEvent(LevelCommunicationAccessor& accessor, LevelSequence* sequence) override;
  std::string GetRelevantMatchIdentifier() const override;
  virtual bool GeneratesMatches() const { return true; }

  /// The dragged piece and the other one. In a `PowerSwapEvent`, the powerup always comes first. Both are
  /// null in a `ComboSwapEvent`.
  std::shared_ptr<TouchableTag> TouchedElement;
  std::shared_ptr<TouchableTag> SecondaryElement;
};
