#pragma once

#include "engine/widgets/Label.h"
#include "presentation/popups/Popup.h"
#include "presentation/views/StateViewSwitcher.h"

class HeartDisplayPopupComponentView;
struct LevelSelection;

/// Shown after losing or leaving a level. Breaks the heart of a lost life, and offers another try or the map.
class LostALifePopup : public Popup {
 public:
  static constexpr const char* ClassName = "LostALifePopup";
  /// Next step after closing.
  enum class ExitDirections { ShouldReplayLevel = 0, ShouldExitToMap = 1, ExitHandledByNextPopup = 2 };

  Handle<Button> ReplayBtn;
  Handle<Label> LevelNumberLbl, DescriptionText;
  float DelayBeforeHeartBreak = 1;
  float DelayBeforeMusicStartsAgain = 7;
  Handle<HeartDisplayPopupComponentView> HeartPanel;
  /// Replaces the hearts while lives are unlimited.
  Handle<EngineObject> InfiniteLivesContainer;
  Handle<Label> InfiniteLivesTimer;
  /// Optional: pictures for "Lost", "Left" (no life was lost) and "Unlimited".
  Handle<StateViewSwitcher> Story;
  /// No life was lost: the player left before the first move, or the board had no possible move.
  bool LeftBeforePlaying = false;
  bool IsUnlimitedActive = false;

  void Describe(Fields& fields) override;
  void OnStart() override;
  void DidClose() override;
  void Clean() override;

  /// Uses the selected level.
  virtual void Populate(bool leftBeforePlaying);
  virtual void SetDescription();
  virtual void CheckForLivesBeforeReplay();
  /// Explains that no move was possible on the board, which doesn't cost a life.
  virtual void ShowNoMoveLeft();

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
