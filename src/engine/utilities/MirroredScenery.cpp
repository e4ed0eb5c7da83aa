/*
 * Surrounds a sprite with flipped copies of itself, created once as child objects. Every frame
 * they take over the original's sprite and tint and are placed again, so that they follow an
 * exchanged picture. Without a sprite renderer on the object, nothing happens.
 */
#include "engine/utilities/MirroredScenery.h"

#include "engine/core/Engine.h"
#include "engine/graphics/SpriteRenderer.h"

void MirroredScenery::Describe(Fields& fields) {
  Component::Describe(fields);
  fields("IsAboveToo", IsAboveToo);
  fields("IsBelowToo", IsBelowToo);
}

void MirroredScenery::OnFirstFrame() {
  _original = Object().GetComponent<SpriteRenderer>();
  if (!_original) return;
  // Makes 2 copies in the middle row, and 3 more for each row above or below.
  for (int row = IsBelowToo ? -1 : 0; row <= (IsAboveToo ? 1 : 0); ++row) {
    for (const int column : {-1, 0, 1}) {
      if (row == 0 && column == 0) continue;
      auto& picture = GetEngine().Create("Mirrored", &Object()).AddComponent<SpriteRenderer>();
      picture.SetLayerName(_original->LayerName());
      picture.SetLayerOrder(_original->LayerOrder());
      picture.IsFlippedX = column != 0;
      picture.IsFlippedY = row != 0;
      _copies.push_back({&picture, column, row});
    }
  }
  OnFrame();
}

void MirroredScenery::OnFrame() {
  if (!_original) return;
  const Rect area = _original->LocalRect();
  // A mirrored picture lies on the other side of its pivot.
  const auto shift = [](int way, float start, float size) {
    // A picture from -1 to 3 covers -3 to 1 when flipped. Shifted by 6 it starts at 3, and shifted
    // by -2 it ends at -1, so both copies touch the original.
    return way == 0 ? 0 : 2 * start + (way > 0 ? 2 * size : 0);
  };
  for (const Copy& copy : _copies) {
    if (!copy.Picture) continue;
    copy.Picture->Sprite = _original->Sprite;
    copy.Picture->Tint = _original->Tint;
    copy.Picture->GetTransform().SetLocalPosition(
        {shift(copy.Column, area.X, area.Width), shift(copy.Row, area.Y, area.Height)});
  }
}
