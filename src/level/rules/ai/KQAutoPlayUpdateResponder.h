#pragma once

#include "level/engine/session/SessionResponder.h"
#include "level/rules/ai/KQAutoPlayRecording.h"

class CellElementProfile;

/// Records a play without a screen, and does the screen's part in it: shows everything at once and leaves
/// when the play is complete.
class KQAutoPlayUpdateResponder : public SessionResponder {
 public:
  KIND(KQAutoPlayUpdateResponder, SessionResponder)
  void Act() override;
  void RespondToPackageContainer(const std::shared_ptr<BaseUpdatePackage>& container) override;
  void RespondToSequenceStart(LevelSequence& sequence) override;
  void RespondToSequenceEnd(LevelSequence& sequence) override;

  std::shared_ptr<KQAutoPlayLevelRecording> Recording = std::make_shared<KQAutoPlayLevelRecording>();

 private:
  void RespondToUpdatePackage(const BaseUpdatePackage& package);
  void RecordPowerups(const BaseUpdatePackage& package);
  static void Track(ElementTracker& tracker, const std::shared_ptr<CellElementProfile>& element);
  /// Without those that were added during the play.
  int GetCurrentMoves() const;
  /// From 0 to 1.
  float GetCurrentGoalProgress() const;

  bool _isPostGame = false;
  /// Since the last turn was recorded.
  int _cascadeCounter = 0;
};
