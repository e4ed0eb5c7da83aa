/*
 * Declares the event, communicator, receiver, update and mechanic that let a player pick a booster
 * and then use it on a cell. The id in an event passes through the receiver into the communicator,
 * and the mechanic takes it on its next Act. Between calls the mechanic remembers the selected id
 * and the last touched cell.
 */
#pragma once

#include <memory>
#include <string>

#include "level/engine/session/LevelCommunicator.h"
#include "level/engine/session/LevelInputReceiver.h"
#include "level/engine/session/LevelMechanic.h"
#include "level/engine/session/UpdatePackage.h"

class Cell;

/// The player selected a booster beside the board.
class MidGameBoosterSelectionEvent : public InputEvent {
 public:
  KIND(MidGameBoosterSelectionEvent, InputEvent)
  static constexpr const char* CLASS_ID = "input_mid-booster-selection";
  // ClassId has to match the entry that the receiver adds to AllowedInputTypes, so both are taken
  // from CLASS_ID.
  explicit MidGameBoosterSelectionEvent(std::string boosterId = "") : BoosterId(std::move(boosterId)) {
    ClassId = CLASS_ID;
  }
  void Describe(Fields& fields) override;

  std::string BoosterId;
};

/// The latest selection request, until the mechanic handles it.
class MidGameBoosterSelectionCommunicator : public LevelCommunicator {
 public:
  KIND(MidGameBoosterSelectionCommunicator, LevelCommunicator)
  /// Booster id that cancels the selection.
  static constexpr const char* Invalid = "_invalid_";
  // Reads and clears in one step, so that a request is handled once.
  std::string GetNextSelectedBoosterEvent() { return std::exchange(SelectedBoosterEvent, ""); }

  std::string SelectedBoosterEvent;
};

class MidGameBoosterSelectionInputReceiver : public LevelInputReceiver {
 public:
  KIND(MidGameBoosterSelectionInputReceiver, LevelInputReceiver)
  MidGameBoosterSelectionInputReceiver();
  bool ProcessInput(const std::shared_ptr<InputEvent>& input) override;
};

class BoosterSelectedUpdate : public UpdatePackage {
 public:
  KIND(BoosterSelectedUpdate, UpdatePackage)
  BoosterSelectedUpdate() = default;
  BoosterSelectedUpdate(std::string boosterId, bool isEnabled)
      : SelectedBoosterId(std::move(boosterId)), IsEnabled(isEnabled) {}
  void Describe(Fields& fields) override;

  std::string SelectedBoosterId;
  // True when a booster becomes selected, false when the selection is cancelled or the booster has
  // been used.
  bool IsEnabled = false;
};

/// Uses the selected booster on the next touched cell. Disables swaps until then.
class MidGameBoosterInputMechanic : public LevelMechanic {
 public:
  KIND(MidGameBoosterInputMechanic, LevelMechanic)
  MidGameBoosterInputMechanic();
  bool Act() override;
  void Clean() override;
  bool IsBoosterSelected() const { return !CurrentlySelectedBooster.empty(); }
  bool LaunchBoosterOnCell(const std::string& boosterId, Cell* selectedCell);
  /// Ignores the rest of the current touch.
  void ResetCellInputForChangeInInputMode();
  void ForcePlayerToRetry();

  std::string CurrentlySelectedBooster;
  // Not owned. Follows the touch from event to event. If it is null when the touch ends, nothing
  // is launched.
  Cell* SelectedCellForBoosterActivation = nullptr;

 private:
  void ChangeSelection(const std::string& requested);
};
