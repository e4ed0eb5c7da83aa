#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "level/engine/session/LevelSequence.h"

/// Runs the top-level sequences of a session in order, one step of the innermost sequence at a time.
class LevelSessionSequencer : public ISequenceExiter {
 public:
  explicit LevelSessionSequencer(LevelSession& session) : _session(session) {}

  void AddSequence(std::shared_ptr<LevelSequence> sequence);
  void Start();
  /// Returns true if the session should act again at once, false if it waits or has ended.
  bool Act();
  bool IsDone() const { return _activeSequence == nullptr; }
  bool IsSequenceActive(const std::string& id) const { return GetActiveSequenceMatchingId(id) != nullptr; }
  LevelSequence* GetActiveSequenceMatchingId(const std::string& id) const;
  /// Ids of the top-level and the innermost sequence, if they have any.
  std::vector<std::string> GetAllActiveSequenceIDs() const;
  std::vector<std::shared_ptr<LevelMechanic>> GetAllMechanics() const;
  /// The top-level and the innermost sequence, which may be identical. Null if no sequence is running.
  std::pair<LevelSequence*, LevelSequence*> GetActivePath() const {
    return {_activeSequence, _activeSequence ? _activeSequence->GetActiveSequence() : nullptr};
  }

  void CommandSequenceToExit(const std::string& id) override;
  void CommandActiveSequenceToExit() override;
  void CommandAllSequencesToExit() override { _activeSequence = nullptr; }

 private:
  bool DecideCompletion(LevelSequence& sequence, bool hasActed);
  bool CompletedSequence(LevelSequence& sequence);
  bool CompletedSequenceInContainer(LevelSequenceContainer& parent);
  bool GoToNextSequence();
  void CommandToExit(LevelSequence* sequence);

  LevelSession& _session;
  LevelSequence* _activeSequence = nullptr;
  std::vector<std::shared_ptr<LevelSequence>> _sequences;
};
