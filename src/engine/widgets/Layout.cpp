/*
 * Measures rows and columns from the inside out, then places their children from the outside in.
 * `PreferredSizeOf` and `Layout::PreferredSize` call each other through nested layouts, so the
 * wanted size is known before a child is moved. `Arrange` then sets the size and position of each
 * item and calls itself for a layout on that item, which works from the size just set. In the late
 * frame, a layout whose parent has a running layout leaves the start to that one.
 */
#include "engine/widgets/Layout.h"

#include "engine/core/EngineObject.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/UiElement.h"

namespace {

/// Returns whether the item's width may be reduced if the row is too long. True for shrinkable texts and
/// nested rows without a fixed width.
bool CanShrink(const RectTransform& item) {
  const EngineObject& object = item.Object();
  const auto* wanted = object.GetComponent<LayoutSize>();
  // A fixed width wins over both reasons to shrink. Even 0 counts as fixed; only negative values
  // mean that nothing is set.
  if (wanted && wanted->Width >= 0) return false;
  const auto* text = object.GetComponent<Label>();
  return (text && text->Style.SmallestSize > 0) || object.GetComponent<HorizontalLayout>();
}

}  // namespace

void LayoutSize::Describe(Fields& fields) {
  fields("Width", Width);
  fields("Height", Height);
  fields("IsIgnored", IsIgnored);
}

Vec2 PreferredSizeOf(const RectTransform& rect, float width) {
  const EngineObject& object = rect.Object();
  Vec2 size;
  if (const auto* layout = object.GetComponent<Layout>()) {
    size = layout->PreferredSize(width);
  } else {
    for (const UiElement* element : object.GetComponents<UiElement>()) {
      const Vec2 wish = element->PreferredSize(width);
      size = {std::max(size.X, wish.X), std::max(size.Y, wish.Y)};
    }
  }
  // A size of 0 counts as no preference, so the object keeps its current size in that direction.
  // `LayoutSize` is applied last and can therefore still set 0.
  if (size.X <= 0) size.X = rect.Size().X;
  if (size.Y <= 0) size.Y = rect.Size().Y;
  if (const auto* wanted = object.GetComponent<LayoutSize>()) {
    if (wanted->Width >= 0) size.X = wanted->Width;
    if (wanted->Height >= 0) size.Y = wanted->Height;
  }
  return size;
}

std::vector<RectTransform*> Layout::Items() const {
  std::vector<RectTransform*> items;
  for (EngineObject* child : Object().Children()) {
    const auto* size = child->GetComponent<LayoutSize>();
    if (child->IsSelfActive() && child->GetRect() && !(size && size->IsIgnored))
      items.push_back(child->GetRect());
  }
  return items;
}

Vec2 Layout::PreferredSize(float width) const {
  // Only a column hands a width down, so that texts in it can wrap. A row measures its items with
  // 0, which means without a given width.
  const float inner = width > 0 && _isVertical ? width - Left - Right : 0;
  float along = 0, across = 0;
  const std::vector<RectTransform*> items = Items();
  for (const RectTransform* item : items) {
    const Vec2 size = PreferredSizeOf(*item, inner);
    along += _isVertical ? size.Y : size.X;
    across = std::max(across, _isVertical ? size.X : size.Y);
  }
  // Spacing lies only between items: three items with a spacing of 10 add 20. Without items, the
  // unsigned `size() - 1` would wrap around to a huge number.
  if (!items.empty()) along += Spacing * static_cast<float>(items.size() - 1);
  return _isVertical ? Vec2{across + Left + Right, along + Top + Bottom}
                     : Vec2{along + Left + Right, across + Top + Bottom};
}

void Layout::OnLateFrame() {
  // Nested layouts are arranged by the outermost one, in the right order.
  const EngineObject* parent = Object().Parent();
  const auto* outer = parent ? parent->GetComponent<Layout>() : nullptr;
  if (!outer || !outer->IsRunning()) Arrange();
}

void Layout::Arrange() {
  RectTransform* own = GetRect();
  if (!own) return;
  // Measured before the object is resized. `FitsContent` keeps a column's width, so the height
  // measured for that width still holds.
  const Vec2 wanted = PreferredSize(own->Size().X);
  if (FitsContent) own->SetSize(_isVertical ? Vec2{own->Size().X, wanted.Y} : Vec2{wanted.X, own->Size().Y});

  const Vec2 size = own->Size();
  const Vec2 inner{size.X - Left - Right, size.Y - Top - Bottom};
  const float rest = _isVertical ? size.Y - wanted.Y : size.X - wanted.X;
  float yielding = 0;
  if (!_isVertical && rest < 0 && inner.X > 0) {
    for (const RectTransform* item : Items()) yielding += CanShrink(*item) ? PreferredSizeOf(*item).X : 0;
  }
  // Shrinkable items share the shortage in proportion to their width. If 60 are missing and these
  // items want 240 together, each keeps 1 - 60 / 240 = 0.75 of its width. The factor stops at 0 if
  // the others alone are too long.
  const float share = yielding > 0 ? std::max(0.0f, 1 + rest / yielding) : 1;
  // Position of the next item, measured from the upper left corner.
  float at = (_isVertical ? Top : Left) + std::max(0.0f, rest) * Along;
  if (ShrinksToFit) {
    // Items keep their full size and the object itself is scaled. With 400 wanted in a width of
    // 300, the scale is 0.75; at a pivot of 0.5, the row starts 50 further left, so that it covers
    // exactly the 300 after scaling.
    const float scale = rest < 0 ? (_isVertical ? size.Y / wanted.Y : size.X / wanted.X) : 1;
    if (GetTransform().LocalScale().X != scale) GetTransform().SetLocalScale(scale);
    // Shrinks towards the pivot.
    if (rest < 0) at += rest * (_isVertical ? 1 - own->Pivot().Y : own->Pivot().X);
  }
  for (RectTransform* item : Items()) {
    Vec2 itemSize = PreferredSizeOf(*item, _isVertical ? inner.X : 0);
    if (share < 1 && CanShrink(*item)) itemSize.X *= share;
    if (_isVertical) {
      if (StretchesAcross) itemSize.X = inner.X;
    } else if (StretchesAcross) {
      itemSize.Y = inner.Y;
    }
    const Vec2 corner = _isVertical ? Vec2{Left + (inner.X - itemSize.X) * Across, at}
                                    : Vec2{at, Top + (inner.Y - itemSize.Y) * Across};
    // Anchors both corners to the parent's upper left one, where y points up. This is why
    // `corner.Y`, which counts downwards, is negated below: a corner at 20, a height of 40 and a
    // pivot of 0.5 give -20 - 20 = -40.
    item->SetAnchors({0, 1}, {0, 1});
    if (item->Size() != itemSize) item->SetSize(itemSize);
    const Vec2 pivot = item->Pivot();
    item->SetAnchoredPosition({corner.X + itemSize.X * pivot.X, -corner.Y - itemSize.Y * (1 - pivot.Y)});
    // Must come after the item's size is set, because the nested layout divides up that size.
    if (auto* layout = item->Object().GetComponent<Layout>()) layout->Arrange();
    at += (_isVertical ? itemSize.Y : itemSize.X) + Spacing;
  }
}

void Layout::Describe(Fields& fields) {
  fields("Spacing", Spacing);
  fields("Left", Left);
  fields("Top", Top);
  fields("Right", Right);
  fields("Bottom", Bottom);
  fields("Along", Along);
  fields("Across", Across);
  fields("StretchesAcross", StretchesAcross);
  fields("FitsContent", FitsContent);
  fields("ShrinksToFit", ShrinksToFit);
}
