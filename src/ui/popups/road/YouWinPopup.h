#pragma once

#include "engine/widgets/Label.h"
#include "presentation/popups/Popup.h"
#include "presentation/views/StateViewSwitcher.h"

class NodeProfile;
class SocialWheelPopupComponentView;
class StarsAchievedPopupComponentView;

/// Shown after winning a level that isn't in a shop. Animates the score and any stars. Leads to the level's
/// rewards or back to the map.
class YouWinPopup : public Popup {
 public:
  static constexpr const char* ClassName = "YouWinPopup";

  float ScoreSpinUpDuration = 1;
  float ScoreSpinUpDelay = 1;
  /// Seconds until the stamp "new best score" replaces the previous one.
  float HighScoreStampDelay = 4;
  Handle<Button> NextBtn;
  /// Hidden for levels of the basic mode.
  Handle<Button> ShareBtn;
  Handle<Label> LevelNumberLbl, YourScore, HighScore, PreviousScore;
  /// Contains `HighScore`. Shown if it is new.
  Handle<EngineObject> HighScoreStamp;
  /// Contains `PreviousScore`. Hidden if the level had no score before.
  Handle<EngineObject> PreviousRecord;
  Handle<StarsAchievedPopupComponentView> StarsAchieved;
  /// Optional: pictures for "Level" and "Boss".
  Handle<StateViewSwitcher> Story;
  /// Optional.
  Handle<SocialWheelPopupComponentView> SocialWheel;

  void Describe(Fields& fields) override;
  void OnStart() override;
  /// Uses the selected level, whose result must already be recorded.
  void Populate(int previousScore, int score, int stars, std::string tutorialIdea);
  void Back() override;
  void Clean() override;

 protected:
  void OnEnable() override;

 private:
  void LoadScores(const std::string& levelId, int previousScore, int score);
  void ShowFriends(const std::string& levelId);
  void StartMusic(float starsDuration);
  std::string GetWorldThemeName() const;
  void AttemptToShareToFacebook();
  /// Name of the level's mode for sharing. Empty for the basic mode, which isn't shared.
  std::string GetLevelMode(const std::string& levelId) const;
  static void LeaveLevel(const std::string& tutorialIdea);
  Routine CountUp();

  std::shared_ptr<NodeProfile> _nodeProfile;
  std::string _tutorialIdea, _levelMode, _levelDisplayNumber;
  int _stars = 0, _score = 0, _prevHighScore = 0, _highScore = 0;
  bool _willPopulate = false;
  Subscription _connections;
  bool _hasPlayedFirstShowingAudio = false;
};
