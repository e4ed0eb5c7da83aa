/*
 * Steps through the top-level sequences, each of which may contain nested ones. `Act` runs the
 * mechanics of the innermost active sequence, whose exit condition then decides whether it runs
 * again, waits or completes. Completion climbs from a sequence through its containers until one
 * has a next child or loops, and at the top it moves on to the next top-level sequence. A null
 * `_activeSequence` ends the play.
 */
#include "level/engine/session/LevelSessionSequencer.h"

#include "level/engine/session/LevelSession.h"

void LevelSessionSequencer::AddSequence(std::shared_ptr<LevelSequence> sequence) {
  // Must precede the move, which leaves `sequence` empty.
  sequence->SetSession(&_session, this);
  _sequences.push_back(std::move(sequence));
}

void LevelSessionSequencer::Start() {
  if (_sequences.empty()) return;
  _activeSequence = _sequences.front().get();
  _activeSequence->Start();
  _session.Ping(nullptr);
}

// A mechanic can end a container that encloses its sequence. The sequence is still completed afterwards,
// which may start the next sequence of the ended container.
bool LevelSessionSequencer::Act() {
  if (!_activeSequence) return false;
  LevelSequence& sequence = *_activeSequence->GetActiveSequence();
  return DecideCompletion(sequence, sequence.RunMechanics());
}

// True means act again at once. After a container's last child this is called with `hasActed`
// false, so an `OnUnsuccessfulLoop` container completes, while an `OnManualExitCommand` container
// stays active until a command ends it.
bool LevelSessionSequencer::DecideCompletion(LevelSequence& sequence, bool hasActed) {
  switch (sequence.ExitCondition) {
    case SequenceExitCondition::OnSingleIteration:
      return CompletedSequence(sequence);
    case SequenceExitCondition::OnManualExitCommand:
      return false;
    case SequenceExitCondition::OnUnsuccessfulLoop:
      return hasActed || CompletedSequence(sequence);
  }
  return false;
}

bool LevelSessionSequencer::CompletedSequence(LevelSequence& sequence) {
  return sequence.Parent ? CompletedSequenceInContainer(*sequence.Parent) : GoToNextSequence();
}

bool LevelSessionSequencer::CompletedSequenceInContainer(LevelSequenceContainer& parent) {
  if (parent.GoToNextSequence()) return true;
  // Looping is tried only when no child is left, and only if this pass had a success. Otherwise a
  // looping container would never end.
  if (parent.WillLoopAfterIteration && parent.HadIterationSuccessThisLoop()) {
    parent.End(true);
    parent.ResetForLoop();
    parent.Start();
    return true;
  }
  return DecideCompletion(parent, false);
}

bool LevelSessionSequencer::GoToNextSequence() {
  // A mechanic can call `CommandAllSequencesToExit` while it runs, which clears the pointer before
  // its sequence is completed.
  if (!_activeSequence) return false;
  _activeSequence->End(false);
  auto next = std::ranges::find(_sequences, _activeSequence, [](const auto& known) { return known.get(); });
  _activeSequence = ++next == _sequences.end() ? nullptr : next->get();
  if (!_activeSequence) return false;
  _activeSequence->Start();
  return true;
}

LevelSequence* LevelSessionSequencer::GetActiveSequenceMatchingId(const std::string& id) const {
  return _activeSequence ? _activeSequence->DoesAnySequenceMatchId(id) : nullptr;
}

std::vector<std::string> LevelSessionSequencer::GetAllActiveSequenceIDs() const {
  std::vector<std::string> ids;
  const auto [top, innermost] = GetActivePath();
  if (top && !top->Id().empty()) ids.push_back(top->Id());
  // If nothing is running, both pointers are null and thus equal, so neither is dereferenced.
  // Containers between the top and the innermost sequence are not listed.
  if (innermost != top && !innermost->Id().empty()) ids.push_back(innermost->Id());
  return ids;
}

std::vector<std::shared_ptr<LevelMechanic>> LevelSessionSequencer::GetAllMechanics() const {
  std::vector<std::shared_ptr<LevelMechanic>> mechanics;
  for (const auto& sequence : _sequences) {
    const auto contained = sequence->GetAllMechanics();
    mechanics.insert(mechanics.end(), contained.begin(), contained.end());
  }
  return mechanics;
}

void LevelSessionSequencer::CommandSequenceToExit(const std::string& id) {
  CommandToExit(GetActiveSequenceMatchingId(id));
}

void LevelSessionSequencer::CommandActiveSequenceToExit() {
  CommandToExit(_activeSequence ? _activeSequence->GetActiveSequence() : nullptr);
}

void LevelSessionSequencer::CommandToExit(LevelSequence* sequence) {
  // Sequences with other exit conditions ignore commands. The call below bypasses
  // `DecideCompletion`, which would keep a manual sequence waiting.
  if (!sequence || sequence->ExitCondition != SequenceExitCondition::OnManualExitCommand) return;
  if (CompletedSequence(*sequence)) _session.Ping(nullptr);
}
