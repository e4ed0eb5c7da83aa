#pragma once

#include "level/engine/session/SessionResponder.h"
#include "meta/progress/KQStandardLevelAnalytics.h"

class PlayerManager;

/// Reports one play to analytics and to the player's history, and marks that the player is in the middle of a
/// level. Runs on the session's thread; what it changes outside is changed on the main thread.
class KQAnalyticsEventsResponder : public SessionResponder {
 public:
  KIND(KQAnalyticsEventsResponder, SessionResponder)

  KQStandardLevelAnalytics Standard;

  explicit KQAnalyticsEventsResponder(const LevelSelection* selection) : Standard(selection) {}
  /// The player has paused the level on the screen. Any thread.
  static void ReportPause() { _isPauseReported = true; }
  void PrepareForStart() override;
  void Act() override;
  void RespondToPackageContainer(const std::shared_ptr<BaseUpdatePackage>& container) override;
  void RespondToSequenceStart(LevelSequence& sequence) override;

 private:
  void Respond(const BaseUpdatePackage& package);
  void Send(const std::string& event, AnalyticsParameters parameters = {});
  /// Nothing without a player.
  static void OnMainThread(std::function<void(PlayerManager& player)> action);
  void SendBoosterUsed(const std::string& id, AnalyticsParameters parameters = {});

  static inline std::atomic<bool> _isPauseReported = false;
  bool _wasCalled = false;
  bool _recordedMadeAMove = false;
};
