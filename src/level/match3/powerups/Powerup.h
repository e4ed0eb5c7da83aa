#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/match3/elements/MatchThreeElement.h"
#include "level/match3/input/SwapEvent.h"
#include "level/match3/powerups/LaunchEvent.h"

class ComboSwapEvent;

/// An element with an effect that is triggered by a hit or by certain swaps. Subclasses define the effect.
class Powerup : public MatchThreeElement, public ILaunchable {
 public:
  KIND(Powerup, MatchThreeElement)
  Powerup();

  /// Restores the initial state: all launches left, not blocked, nothing queued.
  virtual void Reset();
  virtual bool ShouldBeMatchable() const { return true; }
  virtual void LoadPowerupMatchEffects(const std::string& matchId);
  virtual void LoadPowerupDirectionalEffects(int directionToUse) {}
  virtual void HandleComboLaunchWithOtherPowerup(LevelCommunicationAccessor& comm, LevelSequence* seq,
                                                 const std::shared_ptr<ComboSwapEvent>& combo,
                                                 Powerup& powerup, bool isControlling);
  virtual void Launch(LevelCommunicationAccessor& comm, LevelSequence* seq,
                      const std::shared_ptr<AreaEvent>& areaEvent);
  using MatchThreeElement::LoadTags;
  void LoadTags(const std::string& matchId, int directionToUse);

  std::shared_ptr<CellElement> Copy() const override;
  std::vector<CellElementPtr> BuildAllPossibleVariants() const override;
  void LoadAllData() override;
  bool CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                               LevelSequence* seq) override;
  void ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm,
                            LevelSequence* seq) override;
  std::shared_ptr<SwapEvent> DoesControlSwapEffectWithElement(Cell* cellOfOtherElement,
                                                              CellElement* element) override;
  bool AllowElementsToQueueForClear() const override { return !ToBeFormedOnClear; }

  /// If set, the powerup is triggered as soon as a match has formed it. Must be set after `Reset`, which
  /// clears it.
  bool LaunchOnFormation = false;

 private:
  void ComboLaunch(LevelCommunicationAccessor& comm, LevelSequence* seq,
                   const std::shared_ptr<ComboSwapEvent>& combo);
};

/// A swap of two powerups.
class ComboSwapEvent : public SwapEvent {
 public:
  KIND(ComboSwapEvent, SwapEvent)
  ComboSwapEvent() { AppendId("combo"); }
  void HandleEvent(LevelCommunicationAccessor& accessor, LevelSequence* sequence) override;
  bool GeneratesMatches() const override { return false; }

  /// The dragged powerup.
  std::shared_ptr<Powerup> ControllingPowerup;
  std::shared_ptr<Powerup> SecondaryPowerup;
};

/// A swap with an ordinary element, for powerups that such a swap triggers.
class PowerSwapEvent : public SwapEvent {
 public:
  KIND(PowerSwapEvent, SwapEvent)
  PowerSwapEvent() { AppendId("power"); }
  bool GeneratesMatches() const override { return false; }
};
