#pragma once

#include "level/engine/session/SessionResponder.h"
#include "meta/progress/KQStandardLevelAnalytics.h"

class PlayerManager;

/// Reports a play to analytics and to the player's history, and records that the player is in a level. Runs
/// on the session's thread; the player's data is changed on the main thread.
class KQAnalyticsEventsResponder : public SessionResponder {
 public:
  KIND(KQAnalyticsEventsResponder, SessionResponder)

  KQStandardLevelAnalytics Standard;

  explicit KQAnalyticsEventsResponder(const LevelSelection* selection) : Standard(selection) {}
  /// Call it when the player has paused the level. Any thread.
  static void ReportPause() { _isPauseReported = true; }
  void PrepareForStart() override;
  void Act() override;
  void RespondToPackageContainer(const std::shared_ptr<BaseUpdatePackage>& container) override;
  void RespondToSequenceStart(LevelSequence& sequence) override;

 private:
  void Respond(const BaseUpdatePackage& package);
  void Send(const std::string& event, AnalyticsParameters parameters = {});
  /// Runs the action on the main thread.
  static void OnMainThread(std::function<void(PlayerManager& player)> action);
  void SendBoosterUsed(const std::string& id, AnalyticsParameters parameters = {});

  static inline std::atomic<bool> _isPauseReported = false;
  bool _wasCalled = false;
  bool _recordedMadeAMove = false;
};
