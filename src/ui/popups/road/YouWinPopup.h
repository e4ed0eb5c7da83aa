#pragma once

#include "engine/widgets/Label.h"
#include "presentation/popups/Popup.h"
#include "presentation/views/StateViewSwitcher.h"

class NodeProfile;
class SocialWheelPopupComponentView;
class StarsAchievedPopupComponentView;

/// The feast after a won level: the stars come in, the score counts up. Leads to what the level gave, or back
/// to the map.
class YouWinPopup : public Popup {
 public:
  static constexpr const char* ClassName = "YouWinPopup";

  float ScoreSpinUpDuration = 1;
  float ScoreSpinUpDelay = 1;
  /// Until the stamp of a new best score covers the old one.
  float HighScoreStampDelay = 4;
  Handle<Button> NextBtn;
  /// Only seen for levels that are worth telling of.
  Handle<Button> ShareBtn;
  Handle<Label> LevelNumberLbl, YourScore, HighScore, PreviousScore;
  /// Carries the new best score.
  Handle<EngineObject> HighScoreStamp;
  Handle<StarsAchievedPopupComponentView> StarsAchieved;
  /// Optional: the line of the best scores, which not every level has.
  Handle<EngineObject> ScoreRecord;
  /// Optional: who celebrates, for "Level" and "Boss".
  Handle<StateViewSwitcher> Story;
  /// Optional.
  Handle<SocialWheelPopupComponentView> SocialWheel;

  void Describe(Fields& fields) override;
  void OnStart() override;
  /// For the selected level, whose result has been recorded.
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
  /// The word for the level's kind; empty for the plainest, which nobody shares.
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
