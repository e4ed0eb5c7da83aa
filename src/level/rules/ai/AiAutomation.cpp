/*
 * Holds the settings that two threads exchange through one shared instance. Each access to them
 * takes the same mutex, and the getters return copies, so callers can use the results without the
 * lock.
 */
#include "level/rules/ai/AiAutomation.h"

AiAutomation& AiAutomation::Instance() {
  static AiAutomation instance;
  return instance;
}

void AiAutomation::SetAutomatedPlayerExists(bool exists) {
  const std::lock_guard lock(_mutex);
  _automatedPlayerExists = exists;
  _mayPlay = true;
  _selectBooster = nullptr;
  _locations.reset();
}

void AiAutomation::SetMayPlay(bool mayPlay) {
  const std::lock_guard lock(_mutex);
  _mayPlay = mayPlay;
}

bool AiAutomation::MayPlay() const {
  const std::lock_guard lock(_mutex);
  return _mayPlay || !_automatedPlayerExists;
}

void AiAutomation::SetSelectBoosterAction(std::function<void()> action) {
  const std::lock_guard lock(_mutex);
  _selectBooster = std::move(action);
}

bool AiAutomation::HasSelectBoosterAction() const {
  const std::lock_guard lock(_mutex);
  return _selectBooster != nullptr;
}

std::function<void()> AiAutomation::TakeSelectBoosterAction() {
  const std::lock_guard lock(_mutex);
  // Emptying the slot in the same step gives the press to one caller, who can run it after the
  // lock is released.
  return std::exchange(_selectBooster, nullptr);
}

void AiAutomation::SetTouchableLocations(std::optional<Locations> locations) {
  const std::lock_guard lock(_mutex);
  _locations = std::move(locations);
}

std::optional<AiAutomation::Locations> AiAutomation::GetTouchableLocations() const {
  const std::lock_guard lock(_mutex);
  return _locations;
}

void AiAutomation::MarkTouched(const Locations& locations) {
  const std::lock_guard lock(_mutex);
  // Without a value the comparison is false, so no empty list appears where no move is expected.
  if (_locations == locations) _locations->clear();
}
