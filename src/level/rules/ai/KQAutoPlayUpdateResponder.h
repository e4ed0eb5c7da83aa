#pragma once

#include "framework/analytics/AnalyticsEventService.h"
#include "level/engine/session/SessionResponder.h"
#include "level/rules/ai/KQAutoPlayRecording.h"

class CellElementProfile;

/// Records an automatic play without a view. Ends the sequences that wait for the view, and finally the
/// session. Also reports each turn and the result to the live-ops service.
class KQAutoPlayUpdateResponder : public SessionResponder {
 public:
  KIND(KQAutoPlayUpdateResponder, SessionResponder)
  void Act() override;
  void RespondToPackageContainer(const std::shared_ptr<BaseUpdatePackage>& container) override;
  void RespondToSequenceStart(LevelSequence& sequence) override;
  void RespondToSequenceEnd(LevelSequence& sequence) override;

  static constexpr const char* ProgressEvent = "debug: AutoPlay Progress";
  static constexpr const char* CompletionEvent = "debug: AutoPlay Play";
  /// Name of the live-ops service among the analytics providers.
  static constexpr const char* EventReceiver = "leanplum";

  /// Name of the run; sent with the events.
  std::string AutoPlaySessionId;
  std::shared_ptr<KQAutoPlayLevelRecording> Recording = std::make_shared<KQAutoPlayLevelRecording>();

 private:
  void RespondToUpdatePackage(const BaseUpdatePackage& package);
  void RecordPowerups(const BaseUpdatePackage& package);
  static void Track(ElementTracker& tracker, const std::shared_ptr<CellElementProfile>& element);
  void SendProgress(int moves) const;
  void SendCompletion() const;
  /// Adds the parameters common to all events.
  void LogEvent(const char* name, AnalyticsParameters parameters) const;
  /// Remaining moves minus those added during the play. Can be negative.
  int GetCurrentMoves() const;
  /// Number of moves made.
  int GetMoveNumber() const;
  /// From 0 to 1.
  float GetCurrentGoalProgress() const;

  bool _isPostGame = false;
  /// Cascades since the last recorded turn.
  int _cascadeCounter = 0;
};
