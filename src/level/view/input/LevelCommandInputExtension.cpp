/*
 * Holds commands from buttons and popups until the session runs the sequence that accepts them. A
 * command is stored first, then each update checks the active sequences and sends it when the
 * right one runs. Booster selections skip the wait and are sent immediately.
 */
#include "level/view/input/LevelCommandInputExtension.h"

#include <algorithm>

#include "level/engine/session/ILevelSessionAccessor.h"
#include "level/match3/boosters/ContinueGameMechanic.h"
#include "level/match3/boosters/MidGameBoosterInputMechanic.h"
#include "level/match3/lifecycle/QuitGameInputMechanic.h"
#include "level/rules/session/KQLevelSession.h"

bool LevelCommandInputExtension::IsSequenceActive(const std::string& id) const {
  // Without a session everything counts as active, so callers for which that matters check
  // Callback themselves.
  if (!Callback || id.empty()) return true;
  const std::vector<std::string> active = Callback->GetAllActiveSequenceIDs();
  return std::find(active.begin(), active.end(), id) != active.end();
}

void ContinueGameInputExtension::ShouldContinueGame(bool shouldContinue, std::vector<std::string> boosters) {
  _answer = std::make_shared<ContinueGameEvent>(shouldContinue, std::move(boosters));
}

void ContinueGameInputExtension::Update() {
  if (_answer && IsSequenceActive(RequiredSequence)) Ping(std::exchange(_answer, nullptr));
}

bool MidGameBoosterSelectionInputExtension::SendMidGameBoosterSelection(const std::string& boosterId) {
  Ping(std::make_shared<MidGameBoosterSelectionEvent>(boosterId.empty() ? "_invalid_" : boosterId));
  return true;
}

void LevelCheatInputExtension::SendCheatInput(LevelCheatType type) {
  _waiting.push_back(type);
  // An accepted command goes out at once, even while the input manager skips updates because time
  // stands still.
  Update();
}

void LevelCheatInputExtension::Update() {
  if (_waiting.empty() || !IsSequenceActive(RequiredSequence)) return;
  // Only one command is sent per update, so the sequence is checked again before the next.
  Ping(std::make_shared<LevelCheatInputEvent>(_waiting.front()));
  _waiting.pop_front();
}

bool QuitGameInputExtension::IsLevelUndecided() const {
  return IsSequenceActive(KQLevelSession::SequencePlayerTurn);
}

void QuitGameInputExtension::Update() {
  // The out-of-moves offer replaces a waiting request to quit.
  if (Callback && IsSequenceActive(ContinueGameInputExtension::RequiredSequence)) _isWanted = false;
  if (_isWanted && IsAllowedToShowPauseMenu()) {
    _isWanted = false;
    Ping(std::make_shared<QuitGameInputEvent>());
  }
}
