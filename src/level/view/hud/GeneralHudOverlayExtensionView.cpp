#include "level/view/hud/GeneralHudOverlayExtensionView.h"

#include "engine/resources/ObjectLink.h"
#include "presentation/popups/KQPopupAccessor.h"

void GeneralHudOverlayExtensionView::Describe(Fields& fields) {
  fields("BoardDimmer", BoardDimmer);
  fields("MovesHud", MovesHud, FieldRule::Required);
  fields("ScoreHud", ScoreHud, FieldRule::Required);
  fields("StarsHud", StarsHud, FieldRule::Required);
  fields("BigWordsHud", BigWordsHud, FieldRule::Required);
  fields("OutOfMoves", OutOfMoves);
  fields("Confetti", Confetti);
  fields("ObjectiveBanner", ObjectiveBanner);
  fields("RightBorder", RightBorder);
  fields("Pause", Pause, FieldRule::Required);
}

void GeneralHudOverlayExtensionView::OnFirstFrame() {
  Pause->Clicked.ListenForever([] { KQPopupAccessor::OpenPausePopup(); });
  if (BoardDimmer) BoardDimmer->Prepare(0.1f);
}
