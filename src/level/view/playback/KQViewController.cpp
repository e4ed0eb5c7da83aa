#include "level/view/playback/KQViewController.h"

#include <algorithm>

#include "context/DeviceInfo.h"
#include "engine/core/Engine.h"
#include "engine/utilities/HelperEngine.h"
#include "framework/core/Log.h"
#include "framework/threading/ApplicationLifecycle.h"
#include "level/engine/session/LevelViewUpdateResponder.h"
#include "level/match3/lifecycle/GameOverSummaryMechanic.h"
#include "level/rules/session/KQLevelSession.h"
#include "level/view/board/BoardView.h"
#include "level/view/hud/HudView.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/LevelPopups.h"

namespace {

const Logger logger("KQViewController");

bool ContainsId(const std::vector<std::string>& ids, const std::string& id) {
  return std::ranges::find(ids, id) != ids.end();
}

}  // namespace

void KQViewController::Describe(Fields& fields) {
  LevelViewController::Describe(fields);
  fields("PrefabBoardView", PrefabBoardView, FieldRule::Required);
}

BoardView* KQViewController::GenerateBoardView() {
  if (!PrefabBoardView) return nullptr;
  EngineObject& object = HelperEngine::MakeFromPrefab(*PrefabBoardView, &Object(), true);
  auto* board = object.GetComponent<BoardView>();
  if (board) board->Initialize(Factory, {9, 8});
  return board;
}

void KQViewController::DoUpdate(const WatcherPtr& watcher) {
  // The session has continued, so its next `SequenceBlockInput` needs a new exit message.
  _hasReleasedInput = false;
  if (const auto* summary = watcher->PackageAs<GameSummaryUpdate>()) {
    _savedSummary = std::shared_ptr<const GameSummaryUpdate>(watcher->Package, summary);
  }
  if (watcher->PackageAs<GameWonUpdate>()) {
    Controller->SpeedMultiplier = 0.5f;
    _celebrationStart = GetEngine().Time().UnscaledNow;
  }
  if (_celebrationStart) AccelerateCelebration();
  LevelViewController::DoUpdate(watcher);
}

void KQViewController::AccelerateCelebration() {
  // The game speeds up over time, because a celebration with many remaining moves would take too long.
  constexpr double perSecond = 0.16, fastest = 2;
  const double elapsed = GetEngine().Time().UnscaledNow - *_celebrationStart;
  GetEngine().SetTimeScale(static_cast<float>(std::min(1 + elapsed * perSecond, fastest)));
}

void KQViewController::EndCelebration() {
  if (std::exchange(_celebrationStart, std::nullopt)) GetEngine().SetTimeScale(1);
}

void KQViewController::OnDestroy() {
  EndCelebration();
  LevelViewController::OnDestroy();
}

void KQViewController::AttemptToEndInputBlocking(ILevelSessionAccessor& callbacks) {
  // Must be read before the list of pending packages. Otherwise, packages that were sent just before the
  // input block could be missed.
  const bool isBlocking =
      ContainsId(callbacks.GetCallbacks().GetAllActiveSequenceIDs(), KQLevelSession::SequenceBlockInput);
  if (!isBlocking) _hasReleasedInput = false;
  // A second exit message might reach the session only during its next input block, and end that block too
  // early.
  if (!isBlocking || _hasReleasedInput || GetUpdater()->HasPackagesForPickup()) return;
  _hasReleasedInput = true;
  callbacks.GetCallbacks().ExitSequenceOnlyIfActiveNow(KQLevelSession::SequenceBlockInput);
}

bool KQViewController::AttemptToCloseSession(ILevelSessionAccessor& callbacks) {
  const std::vector<std::string> active = callbacks.GetCallbacks().GetAllActiveSequenceIDs();
  if (!active.empty()) _hasSeenSequences = true;
  // There are also no active sequences before the session's first cycle.
  if (!_hasSeenSequences || (!active.empty() && !ContainsId(active, KQLevelSession::SequenceComplete)))
    return false;
  callbacks.GetCallbacks().ExitSequence(KQLevelSession::SequenceComplete);
  return true;
}

bool KQViewController::CloseDisplay(ILevelSessionAccessor& callbacks) {
  if (!_savedSummary || !HaveResultsBeenRecorded) return false;
  const auto* hud = GetActiveModule<HudView>();
  // The result would cover the praise for the last matches.
  if (hud && hud->HudExtension && hud->HudExtension->BigWordsHud->IsDisplaying()) return false;
  EndCelebration();
  if (hud && hud->HudExtension) {
    hud->HudExtension->MidGameBoosterHud->StopBoosterAttentionEffects();
    if (hud->HudExtension->Confetti) hud->HudExtension->Confetti->Stop();
  }
  ResultIsOpening();
  if (DisplayResult) DisplayResult(*_savedSummary, callbacks);
  return true;
}

void KQViewController::DoUpdateCycle() {
  if (DeviceInfo::ShowDebug()) WatchForStalls();
  const KQPopupAccessor* popups = KQPopupAccessor::Instance();
  // Also paused behind the warning that the pause popup can open.
  Controller->PauseUpdateDequeuing = popups && popups->DoesPopupExist(LevelPopups::PausePopup);
  LevelViewController::DoUpdateCycle();
}

void KQViewController::WatchForStalls() {
  ILevelSessionAccessor* session = GetCallbacks();
  if (!session) return;
  const std::vector<std::string> active = session->GetCallbacks().GetAllActiveSequenceIDs();
  const bool isBusy = IsPackagePresentationRunning() ||
                      ContainsId(active, KQLevelSession::SequenceGameDelay) ||
                      ContainsId(active, KQLevelSession::SequenceBlockInput) ||
                      ContainsId(active, KQLevelSession::SequencePlayerInput);
  if (isBusy == !_waitingOnStuck) return;
  _waitingOnStuck = !isBusy;
  if (!isBusy) {
    _stuckTime = ApplicationLifecycle::GetElapsed();
    _stuckSequence = session->GetCallbacks().GetAllActiveSequenceIdsAsAString();
  } else if (!_stuckSequence.empty()) {
    logger.Info("LEVEL STALLED: {} ({})",
                static_cast<float>(ApplicationLifecycle::GetElapsed() - _stuckTime) / 1000, _stuckSequence);
  }
}
