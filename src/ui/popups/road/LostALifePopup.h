#pragma once

#include "engine/widgets/Label.h"
#include "presentation/popups/Popup.h"
#include "presentation/views/StateViewSwitcher.h"

class HeartDisplayPopupComponentView;
struct LevelSelection;

/// The way out of a lost level: breaks a heart, and leads into another try or back to the map.
class LostALifePopup : public Popup {
 public:
  static constexpr const char* ClassName = "LostALifePopup";
  /// What follows once the popup has closed.
  enum class ExitDirections { ShouldReplayLevel = 0, ShouldExitToMap = 1, ExitHandledByNextPopup = 2 };

  Handle<Button> ReplayBtn;
  Handle<Label> LevelNumberLbl, DescriptionText;
  float DelayBeforeHeartBreak = 1;
  float DelayBeforeMusicStartsAgain = 7;
  Handle<HeartDisplayPopupComponentView> HeartPanel;
  /// In place of the hearts, while lives are unlimited.
  Handle<EngineObject> InfiniteLivesContainer;
  Handle<Label> InfiniteLivesTimer;
  /// Optional: a picture each for "Lost", "Left" (before the first move) and "Unlimited".
  Handle<StateViewSwitcher> Story;
  /// The level was left before its first move, which costs no life.
  bool LeftBeforePlaying = false;
  bool IsUnlimitedActive = false;

  void Describe(Fields& fields) override;
  void OnStart() override;
  void DidClose() override;
  void Clean() override;

  /// For the selected level.
  virtual void Populate(bool leftBeforePlaying);
  virtual void SetDescription();
  virtual void CheckForLivesBeforeReplay();
  /// The board is to blame, and no life is gone.
  void TellThatNoMoveWasLeft();

 protected:
  void OnEnable() override;
  void OnFrame() override;

  std::shared_ptr<LevelSelection> _selection;

 private:
  void SetUpMusic();
  void AttemptToGetMoreLives();
  static void ReplayLevel();
  static void ExitLevel();

  ExitDirections _exitPopupState = ExitDirections::ShouldExitToMap;
  bool _isMusicTriggered = false;
};
