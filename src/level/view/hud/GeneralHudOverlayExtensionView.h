#pragma once

#include <algorithm>

#include "engine/widgets/Button.h"
#include "level/view/hud/BoardCenterBigWordsHudView.h"
#include "level/view/hud/ConfettiView.h"
#include "level/view/hud/MidGameBoostersHudView.h"
#include "level/view/hud/MovesHudView.h"
#include "level/view/hud/ObjectiveBannerView.h"
#include "level/view/hud/ScoreHudView.h"
#include "level/view/hud/StarsHudView.h"
#include "presentation/popups/AnimatedDimmer.h"

/// Component of the HUD's canvas. Holds the parts of the HUD.
class GeneralHudOverlayExtensionView : public Component {
 public:
  static constexpr const char* ClassName = "GeneralHudOverlayExtensionView";

  /// Dims the board.
  Handle<AnimatedDimmer> BoardDimmer;
  Handle<MovesHudView> MovesHud;
  Handle<ScoreHudView> ScoreHud;
  Handle<StarsHudView> StarsHud;
  Handle<MidGameBoostersHudView> MidGameBoosterHud;
  Handle<BoardCenterBigWordsHudView> BigWordsHud;
  Handle<ConfettiView> Confetti;
  Handle<ObjectiveBannerView> ObjectiveBanner;
  /// Area of the customers or the boss. The out-of-moves popup doesn't dim it.
  Handle<RectTransform> Stage;
  /// Right edge of the HUD.
  Handle<Transform> RightBorder;
  Handle<Button> Pause;

  void Describe(Fields& fields) override;
  /// Packages aren't played in the order of scoring, so a lower score is ignored.
  void DisplayTotalScore(int score) { ScoreHud->UpdateScore(_score = std::max(_score, score)); }
  void AnimateStars(int stars, float fraction) { StarsHud->AnimateStars(stars, fraction); }
  void RespondToMovesUpdate(int moves);
  /// Shows that a booster raised the number of remaining moves to `moves`.
  void ShowPlusBooster(int moves);
  /// The player has made a move, so leaving the level may cost a life.
  bool HasMoved() const { return _hasMoved; }
  void GameWon() { _gameHasBeenWon = true; }
  Vec2 GetRightBorderPosition() const { return RightBorder ? RightBorder->Position().XY() : Vec2(); }

 protected:
  void OnFirstFrame() override;
  /// Creates the booster buttons once their pictures are loaded.
  void OnFrame() override;

 private:
  bool _didInitializeBoosters = false;
  bool _gameHasBeenWon = false;
  int _score = 0;
  int _moves = 0;
  bool _hasMoved = false;
};
