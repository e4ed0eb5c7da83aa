#pragma once

#include "engine/widgets/Button.h"
#include "level/view/hud/BoardCenterBigWordsHudView.h"
#include "level/view/hud/ConfettiView.h"
#include "level/view/hud/MovesHudView.h"
#include "level/view/hud/ObjectiveBannerView.h"
#include "level/view/hud/ScoreHudView.h"
#include "level/view/hud/StarsHudView.h"
#include "presentation/popups/AnimatedDimmer.h"

/// The parts of the HUD, as its template places them on one of the level's canvases.
class GeneralHudOverlayExtensionView : public Component {
 public:
  static constexpr const char* ClassName = "GeneralHudOverlayExtensionView";

  /// Over the board.
  Handle<AnimatedDimmer> BoardDimmer;
  Handle<MovesHudView> MovesHud;
  Handle<ScoreHudView> ScoreHud;
  Handle<StarsHudView> StarsHud;
  Handle<BoardCenterBigWordsHudView> BigWordsHud;
  /// Tells that the level is lost, until the player can be offered more moves.
  Handle<BoardCenterBigWordsView> OutOfMoves;
  Handle<ConfettiView> Confetti;
  Handle<ObjectiveBannerView> ObjectiveBanner;
  /// Marks the right edge of the HUD.
  Handle<Transform> RightBorder;
  Handle<Button> Pause;

  void Describe(Fields& fields) override;
  void DisplayTotalScore(int score) { ScoreHud->UpdateScore(score); }
  void AnimateStars(int stars, float fraction) { StarsHud->AnimateStars(stars, fraction); }
  void RespondToMovesUpdate(int moves) { MovesHud->UpdateMoves(moves); }
  Vec2 GetRightBorderPosition() const { return RightBorder ? RightBorder->Position().XY() : Vec2(); }

 protected:
  void OnFirstFrame() override;
};
