#pragma once

#include "framework/analytics/AnalyticsEventService.h"
#include "level/engine/session/SessionResponder.h"
#include "level/rules/ai/KQAutoPlayRecording.h"

class CellElementProfile;

/// Records a play without a screen, and does the screen's part in it: shows everything at once and leaves
/// when the play is complete. Each turn and the end are also told to the service of live events.
class KQAutoPlayUpdateResponder : public SessionResponder {
 public:
  KIND(KQAutoPlayUpdateResponder, SessionResponder)
  void Act() override;
  void RespondToPackageContainer(const std::shared_ptr<BaseUpdatePackage>& container) override;
  void RespondToSequenceStart(LevelSequence& sequence) override;
  void RespondToSequenceEnd(LevelSequence& sequence) override;

  static constexpr const char* ProgressEvent = "debug: AutoPlay Progress";
  static constexpr const char* CompletionEvent = "debug: AutoPlay Play";
  /// That service's name among the providers of analytics.
  static constexpr const char* EventReceiver = "leanplum";

  /// The name of the run; goes with the events.
  std::string AutoPlaySessionId;
  std::shared_ptr<KQAutoPlayLevelRecording> Recording = std::make_shared<KQAutoPlayLevelRecording>();

 private:
  void RespondToUpdatePackage(const BaseUpdatePackage& package);
  void RecordPowerups(const BaseUpdatePackage& package);
  static void Track(ElementTracker& tracker, const std::shared_ptr<CellElementProfile>& element);
  void SendProgress(int moves) const;
  void SendCompletion() const;
  /// With what is told of every play.
  void LogEvent(const char* name, AnalyticsParameters parameters) const;
  /// Those that are left, without those that were added during the play.
  int GetCurrentMoves() const;
  /// How many were made.
  int GetMoveNumber() const;
  /// From 0 to 1.
  float GetCurrentGoalProgress() const;

  bool _isPostGame = false;
  /// Since the last turn was recorded.
  int _cascadeCounter = 0;
};
