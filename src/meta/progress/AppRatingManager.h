#pragma once

#include <vector>

#include "framework/content/Content.h"

class PlayerManager;
struct LevelSelection;

/// A level after which the player is asked for a rating or for permission to show notifications.
struct AppRatingTrigger {
  int World = 0;
  int Level = 0;
  void Describe(Fields& fields);
};

class AppRatingProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "AppRatingProfile";
  static constexpr const char* ContentVariableKey = "App.Rating";
  std::vector<AppRatingTrigger> Triggers;

  AppRatingProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void LoadDefaults() override { Triggers = {{2, 11}, {3, 10}, {4, 5}}; }
  void Describe(Fields& fields) override;
};

/// Determines after which levels the player is asked for a rating or for permission to show notifications.
/// Owned by the application context.
class AppRatingManager {
 public:
  /// player must outlive this object.
  explicit AppRatingManager(PlayerManager& player) : _player(player) {}

  const AppRatingProfile& GetTriggers() const { return *_currentData; }
  /// Schedules the questions that are due after this level: for notifications, and for a rating unless the
  /// player has already given one.
  void LevelWasWon(const LevelSelection& selection);

 private:
  PlayerManager& _player;
  Content<AppRatingProfile> _currentData;
};
