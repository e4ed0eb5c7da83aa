/*
 * Passes changes in the level on to the parts of the HUD and keeps the little state that they
 * share. The last known number of moves serves to detect the player's first move, which the pause
 * popup needs to know about. Both ways of changing the moves must therefore store the number.
 */
#include "level/view/hud/GeneralHudOverlayExtensionView.h"

#include "engine/resources/ObjectLink.h"
#include "level/view/content/ContentAccessor.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/popups/LevelPopups.h"
#include "presentation/views/RewardablesContent.h"

void GeneralHudOverlayExtensionView::Describe(Fields& fields) {
  fields("BoardDimmer", BoardDimmer);
  fields("MovesHud", MovesHud, FieldRule::Required);
  fields("ScoreHud", ScoreHud, FieldRule::Required);
  fields("StarsHud", StarsHud, FieldRule::Required);
  fields("MidGameBoosterHud", MidGameBoosterHud, FieldRule::Required);
  fields("BigWordsHud", BigWordsHud, FieldRule::Required);
  fields("Confetti", Confetti);
  fields("ObjectiveBanner", ObjectiveBanner);
  fields("Stage", Stage);
  fields("RightBorder", RightBorder);
  fields("Pause", Pause, FieldRule::Required);
}

void GeneralHudOverlayExtensionView::OnFirstFrame() {
  // _hasMoved is read at the time of the click, not when the listener is added.
  Pause->Clicked.ListenForever([this] { LevelPopups::OpenPausePopup(_hasMoved); });
  if (BoardDimmer) BoardDimmer->Prepare(0.1f);
}

void GeneralHudOverlayExtensionView::OnFrame() {
  if (_didInitializeBoosters) return;
  const ContentAccessor* contents = ContentAccessor::Instance();
  if (!contents || !contents->GetContent<RewardablesContent>()) return;
  _didInitializeBoosters = true;
  MidGameBoosterHud->Initialize();
}

void GeneralHudOverlayExtensionView::ShowPlusBooster(int moves) {
  // Without this, a rise from 3 to 8 followed by an update to 7 would compare 7 with 3 and miss
  // the move.
  _moves = moves;
  MovesHud->ShowPlusBooster(moves);
  MidGameBoosterHud->ShowMovesLeft(moves);
}

void GeneralHudOverlayExtensionView::RespondToMovesUpdate(int moves) {
  // Only a drop counts as a move. _moves starts at 0, so the first update, say to 20, doesn't
  // count.
  _hasMoved = _hasMoved || moves < _moves;
  _moves = moves;
  MovesHud->UpdateMoves(moves);
  MidGameBoosterHud->ShowMovesLeft(moves);
  constexpr int fewMoves = 5;
  // Tests for exactly 5, so the alert doesn't repeat at 4, 3 and below.
  if (moves != fewMoves || _gameHasBeenWon) return;
  BaseAudioManager::PlayAudio("sfx_game_moves-low");
  MidGameBoosterHud->EnableBoosterAttentionEffects();
}
