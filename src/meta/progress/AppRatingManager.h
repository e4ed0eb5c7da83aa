#pragma once

#include <vector>

#include "framework/content/Content.h"

class RatingHistoryData;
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

/// Knows after which levels the game asks to be rated. Owned by the application context.
class AppRatingManager {
 public:
  const AppRatingProfile& GetTriggers() const { return *_currentData; }
  /// After such a level the question is due on the map, unless it was answered before.
  void RecordWin(const LevelSelection& selection, RatingHistoryData& history) const;

 private:
  Content<AppRatingProfile> _currentData;
};
