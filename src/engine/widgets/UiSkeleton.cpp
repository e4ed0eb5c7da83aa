/*
 * Draws the skeleton in the element's tinted colour and advances its animation by the engine's
 * time step.
 */
#include "engine/widgets/UiSkeleton.h"

#include "engine/core/Engine.h"

void UiSkeleton::Draw(const UiPaint& paint) {
  DrawPieces(paint.List, paint.Place, {}, Tint(paint), -1);
}

void UiSkeleton::OnAnimate() {
  Advance(GetEngine().Time().Delta);
}

void UiSkeleton::Describe(Fields& fields) {
  UiElement::Describe(fields);
  DescribePlayer(fields);
}
