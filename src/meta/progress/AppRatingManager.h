#pragma once

#include <vector>

#include "framework/content/Content.h"

class PlayerManager;
struct LevelSelection;

/// A level after which the game asks to be rated.
struct AppRatingTrigger {
  int World = 0;
  int Level = 0;
  void Describe(Fields& fields) {
    fields("World", World);
    fields("Level", Level);
  }
};

class AppRatingProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "AppRatingProfile";
  static constexpr const char* ContentVariableKey = "App.Rating";
  std::vector<AppRatingTrigger> Triggers;

  AppRatingProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void LoadDefaults() override { Triggers = {{2, 11}, {3, 10}, {4, 5}}; }
  void Describe(Fields& fields) override {
    LiveOpsVariableProfile::Describe(fields);
    fields("Triggers", Triggers);
  }
};

/// Knows after which levels the game asks the player something. Owned by the application context.
class AppRatingManager {
 public:
  /// The player must outlive it.
  explicit AppRatingManager(PlayerManager& player) : _player(player) {}

  const AppRatingProfile& GetTriggers() const { return *_currentData; }
  /// Remembers whether the map shall ask for a rating, until the player has given one, and whether it may ask
  /// about notifications.
  void LevelWasWon(const LevelSelection& selection);

 private:
  PlayerManager& _player;
  Content<AppRatingProfile> _currentData;
};
