/*
 * Drives widgets the way a user would: touches, text and wheel turns are pushed into the engine's
 * input, frames are run, and the tests look at which listeners were called and where the
 * rectangles ended up. The fixture owns a headless engine and offers helpers that build elements
 * and perform taps and swipes. Input takes effect when a frame runs, so a push is followed by
 * RunFrame before anything is checked. RecyclingListTest adds a scroll view with a list of 1000
 * rows on top of this.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/Engine.h"
#include "engine/platform/Input.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/DimmingPlane.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/RecyclingList.h"
#include "engine/widgets/TextField.h"

using testing::ElementsAre;

namespace {

/// A canvas of 540 by 960 units on a screen of the same size, so that screen points equal canvas units.
class UserInterfaceTest : public testing::Test {
 protected:
  // The engine is a member and exists before this body runs, so the user interface can be
  // installed into it here.
  UserInterfaceTest() {
    DrawList::SetLayers({"UI"});
    UserInterface::Install(Game);
  }

  // With anchors and pivot at (0, 0), the rectangle is measured from the lower left corner of the
  // parent and Y points up. A rectangle of {50, 50, 50, 50} covers 50 to 100 in both directions.
  EngineObject& Add(std::string name, EngineObject& parent, Rect rect) {
    EngineObject& object = Game.Create(std::move(name), &parent);
    RectTransform& place = object.MakeRect();
    place.SetAnchors({0, 0}, {0, 0});
    place.SetPivot({0, 0});
    place.SetAnchoredPosition({rect.X, rect.Y});
    place.SetSizeDelta(rect.Size());
    return object;
  }
  template <class T>
  T& AddElement(std::string name, EngineObject& parent, Rect rect) {
    return Add(std::move(name), parent, rect).AddComponent<T>();
  }
  Canvas& AddCanvas(int order) {
    auto& canvas = Game.Create("Canvas").AddComponent<Canvas>();
    canvas.SortOrder = order;
    return canvas;
  }
  /// Swipes between two points over several frames. True when a canvas received the touch.
  bool Swipe(Vec2 from, Vec2 to) {
    Game.GetInput().PushTouch(0, TouchPhase::Began, from);
    Game.RunFrame();
    // Has to be read in the frame of the first contact, before the moves and the release change
    // the touch.
    const bool isTaken = !Game.GetInput().FreeTouch();
    for (int i = 1; i <= 4; ++i) {
      Game.GetInput().PushTouch(0, TouchPhase::Moved, from + (to - from) * (static_cast<float>(i) / 4));
      Game.RunFrame();
    }
    Game.GetInput().PushTouch(0, TouchPhase::Ended, to);
    Game.RunFrame();
    return isTaken;
  }
  // A swipe without distance still sends four moves, so a tap lasts six frames.
  bool Tap(Vec2 at) { return Swipe(at, at); }

  static EngineOptions Options() {
    EngineOptions options;
    options.FixedFrameTime = 1 / 60.0f;
    options.IsHeadless = true;
    return options;
  }
  Engine Game{Options()};
};

TEST_F(UserInterfaceTest, OnlyTheTopmostElementGetsATouch) {
  Canvas& low = AddCanvas(1);
  Canvas& high = AddCanvas(2);
  std::vector<std::string> clicked;
  const auto addButton = [&](std::string name, EngineObject& parent, Rect rect) -> Button& {
    EngineObject& object = AddElement<UiImage>(name, parent, rect).Object();
    auto& button = object.AddComponent<Button>();
    button.Clicked.ListenForever([&clicked, name] { clicked.push_back(name); });
    return button;
  };
  addButton("low", low.Object(), {0, 0, 300, 300});
  Button& above = addButton("high", high.Object(), {0, 0, 100, 100});
  addButton("inner", above.Object(), {50, 50, 50, 50});
  // Lies over "high" as a later sibling, but a scale of 0 leaves it no area, so it must not take
  // the touches meant for the others.
  addButton("hidden", high.Object(), {0, 0, 100, 100}).GetTransform().SetLocalScale(0);
  Game.RunFrame();

  EXPECT_TRUE(Tap({200, 200}));
  EXPECT_TRUE(Tap({20, 20}));
  EXPECT_TRUE(Tap({70, 70}));
  EXPECT_FALSE(Tap({400, 400})) << "the board's";
  EXPECT_TRUE(Swipe({20, 20}, {200, 200})) << "lifted elsewhere: no click";
  // "high" covers "low" at (20, 20), and "inner" covers its own parent at (70, 70). The swipe adds
  // no name, neither for the button it began on nor for the one it ended on.
  EXPECT_THAT(clicked, ElementsAre("low", "high", "inner"));

  clicked.clear();
  above.IsInteractable = false;
  EXPECT_TRUE(Tap({20, 20})) << "a button that is off hides what lies behind it";
  Game.GetInput().PushText("\n");
  Game.RunFrame();
  EXPECT_THAT(clicked, ElementsAre());
  above.Invoke();
  above.IsInteractable = true;
  Game.GetInput().PushText("\n");
  Game.RunFrame();
  // One click comes from Invoke, which works although the button is off, and one from the return
  // key after it was switched on again.
  EXPECT_THAT(clicked, ElementsAre("high", "high")) << "return goes to what was touched last";

  // The blocker lies on the highest canvas and takes touches everywhere, even at (400, 400), where
  // nothing took them before.
  AddCanvas(3).Object().AddComponent<TouchBlocker>();
  Game.GetInput().PushText("\n");
  Game.RunFrame();
  EXPECT_TRUE(Tap({400, 400}));
  EXPECT_TRUE(Tap({200, 200}));
  EXPECT_EQ(clicked.size(), 2u) << "what lies on top is in the way of fingers and of return";
}

TEST_F(UserInterfaceTest, ATapCountsOnAButtonThatMovesAwayFromTheFinger) {
  Canvas& canvas = AddCanvas(0);
  EngineObject& button = AddElement<UiImage>("Button", canvas.Object(), {0, 100, 100, 100}).Object();
  int taps = 0;
  button.AddComponent<Button>().Clicked.ListenForever([&taps] { ++taps; });
  Game.RunFrame();
  const auto tapWhileItMoves = [&] {
    Game.GetInput().PushTouch(0, TouchPhase::Began, {50, 110});
    Game.RunFrame();
    // The button now begins at 130, so the finger at 110 is below it when it lifts.
    button.GetRect()->SetAnchoredPosition({0, 130});
    Game.GetInput().PushTouch(0, TouchPhase::Ended, {50, 110});
    Game.RunFrame();
    button.GetRect()->SetAnchoredPosition({0, 100});
  };
  tapWhileItMoves();
  EXPECT_EQ(taps, 1);
  // After the move, an image covers the part of the button that was tapped, so the tap doesn't count.
  AddElement<UiImage>("News", AddCanvas(1).Object(), {0, 135, 100, 100});
  tapWhileItMoves();
  EXPECT_EQ(taps, 1);
}

TEST_F(UserInterfaceTest, AButtonMayDestroyItsPopup) {
  Canvas& canvas = AddCanvas(0);
  EngineObject& popup = AddElement<UiImage>("Popup", canvas.Object(), {0, 0, 540, 960}).Object();
  EngineObject& close = AddElement<UiImage>("Close", popup, {0, 0, 100, 100}).Object();
  // The popup is the parent of the button, so the button is destroyed while its own click is being
  // told.
  close.AddComponent<Button>().Clicked.ListenForever([&popup] { popup.DestroyNow(); });
  Game.RunFrame();
  EXPECT_TRUE(Tap({50, 50}));
  // Nothing is left to take the touch, so it stays free.
  EXPECT_FALSE(Tap({50, 50}));
}

TEST_F(UserInterfaceTest, AButtonWhoseTemplateLacksSomethingDoesNoHarm) {
  auto& button =
      AddElement<UiImage>("Button", AddCanvas(0).Object(), {0, 0, 100, 100}).Object().AddComponent<Button>();
  int taps = 0;
  button.Clicked.ListenForever([&, missing = Handle<EngineObject>()] {
    // Counted before the empty handle is used, so the number shows that the listener was entered
    // on both taps, whatever becomes of the call below.
    ++taps;
    missing->SetActive(false);
  });
  Game.RunFrame();
  Tap({50, 50});
  Tap({50, 50});
  EXPECT_EQ(taps, 2);
}

TEST_F(UserInterfaceTest, ADimmingPlaneLetsTouchesThroughItsHoles) {
  Canvas& canvas = AddCanvas(0);
  EngineObject& plane = AddElement<DimmingPlane>("Plane", canvas.Object(), {0, 0, 540, 960}).Object();
  AddElement<PlaneHole>("Hole", plane, {100, 100, 50, 50});
  Game.RunFrame();
  EXPECT_TRUE(Tap({50, 50}));
  // The hole covers 100 to 150, so the touch passes through the plane there.
  EXPECT_FALSE(Tap({120, 120}));
}

TEST_F(UserInterfaceTest, ADimmingPlaneShowsChangedSettings) {
  auto& plane = AddElement<DimmingPlane>("Plane", AddCanvas(0).Object(), {0, 0, 100, 100});
  AddElement<PlaneHole>("Hole", plane.Object(), {10, 10, 80, 80});
  const auto draw = [&] {
    DrawList list;
    list.Begin(540, 960);
    plane.Draw({list, {}});
    list.Finish();
    // The pixels are copied because the list ends with this function.
    const Texture& mask = *list.Batches()[0].Page;
    return std::vector(mask.Pixels(), mask.Pixels() + mask.Width() * mask.Height());
  };
  plane.Softness = 10;
  const auto narrow = draw();
  plane.Softness = 30;
  const auto wide = draw();
  EXPECT_NE(wide, narrow);
  plane.Rim = {1, 0, 0, 1};
  // A changed rim has to show in the mask as well, so a mask kept from an earlier drawing can't be
  // used again just because the hole is the same.
  EXPECT_NE(draw(), wide);
}

TEST_F(UserInterfaceTest, AToggleTellsEveryChange) {
  Canvas& canvas = AddCanvas(0);
  EngineObject& object = AddElement<UiImage>("Toggle", canvas.Object(), {0, 0, 100, 100}).Object();
  auto& toggle = object.AddComponent<Toggle>();
  std::vector<bool> told;
  toggle.Changed.ListenForever([&](bool isOn) { told.push_back(isOn); });
  Game.RunFrame();
  Tap({50, 50});
  toggle.SetOn(false);
  toggle.SetOn(false);
  // The tap switches it on and the first SetOn(false) switches it off. The second one changes
  // nothing and is not told.
  EXPECT_THAT(told, ElementsAre(true, false));
}

TEST_F(UserInterfaceTest, ATextFieldTakesLettersNotBytes) {
  Canvas& canvas = AddCanvas(0);
  EngineObject& object = AddElement<UiImage>("Field", canvas.Object(), {0, 0, 100, 100}).Object();
  auto& field = object.AddComponent<TextField>();
  field.MaxLetters = 3;
  Game.RunFrame();
  Game.GetInput().PushText("x");
  Game.RunFrame();
  EXPECT_EQ(field.Text(), "") << "not touched yet";
  Tap({50, 50});
  // A letter made of two bytes counts as one, and the backspace removes both bytes of the second
  // letter. The third and the fourth letter then fill the limit of 3, "c" is dropped, and the line
  // break ends the editing. The literal is split because "bc" would otherwise be read as further
  // hex digits.
  Game.GetInput().PushText(
      "\xC3\xA4\xC3\xB6\b\xC3\xBC"
      "bc\n");
  Game.RunFrame();
  EXPECT_EQ(field.Text(),
            "\xC3\xA4\xC3\xBC"
            "b");
  EXPECT_FALSE(field.IsEditing());
  Tap({50, 50});
  EXPECT_TRUE(field.IsEditing());
  EXPECT_FALSE(Tap({400, 400}));
  EXPECT_FALSE(field.IsEditing()) << "touched beside all elements";
}

TEST_F(UserInterfaceTest, TheTabKeyMovesToTheNextFieldInReach) {
  Canvas& canvas = AddCanvas(0);
  std::vector<TextField*> fields;
  for (const float y : {300.0f, 200.0f, 100.0f, 0.0f}) {
    EngineObject& object = AddElement<UiImage>("Field", canvas.Object(), {0, y, 100, 50}).Object();
    fields.push_back(&object.AddComponent<TextField>());
  }
  fields[1]->Object().SetActive(false);
  // Added last, so it lies on top of the lowest field and puts it out of reach.
  AddElement<UiImage>("Cover", canvas.Object(), {0, 0, 100, 50});
  Game.RunFrame();
  Tap({50, 325});
  Game.GetInput().PushText("Ann\tsecret\ta");
  Game.RunFrame();
  // The first tab skips the inactive field and goes to the third one. The second tab skips the
  // covered field and wraps around to the first, where "a" is added to "Ann".
  EXPECT_EQ(fields[0]->Text(), "Anna");
  EXPECT_EQ(fields[2]->Text(), "secret");
  EXPECT_TRUE(fields[0]->IsEditing());
  EXPECT_FALSE(fields[2]->IsEditing());
}

TEST_F(UserInterfaceTest, LayoutsPlaceNestedRows) {
  Canvas& canvas = AddCanvas(0);
  EngineObject& column = Add("Column", canvas.Object(), {0, 0, 200, 400});
  auto& layout = column.AddComponent<VerticalLayout>();
  layout.Spacing = 10;
  layout.Top = 5;
  layout.Across = 0;
  layout.FitsContent = true;
  Add("First", column, {0, 0, 50, 60});
  EngineObject& row = Add("Row", column, {0, 0, 1, 1});
  row.AddComponent<HorizontalLayout>();
  Add("Left", row, {0, 0, 30, 20});
  EngineObject& right = Add("Right", row, {0, 0, 1, 1});
  // The given 40 by 30 replace the rectangle's own size of 1 by 1 in the layout.
  auto& size = right.AddComponent<LayoutSize>();
  size.Width = 40;
  size.Height = 30;
  Game.RunFrame();
  // The height is 5 at the top, 60 for the first box, 10 of spacing and 30 for the row. The width
  // stays as it was. The row is as wide as both boxes, 30 and 40, and as high as the taller one.
  EXPECT_EQ(column.GetRect()->Size(), (Vec2{200, 105}));
  EXPECT_EQ(row.GetRect()->Size(), (Vec2{70, 30}));
  // The right box is 30 units from the left edge of the column and touches its lower edge.
  const Vec2 corner = column.GetTransform().InverseTransformPoint(right.GetTransform().Position()).XY();
  EXPECT_NEAR(corner.X, 30, 0.01);
  EXPECT_NEAR(corner.Y, 0, 0.01);
}

TEST_F(UserInterfaceTest, TextsGiveWayInARowThatIsTooShort) {
  EngineObject& row = Add("Row", AddCanvas(0).Object(), {0, 0, 100, 20});
  row.AddComponent<HorizontalLayout>();
  const EngineObject& picture = Add("Picture", row, {0, 0, 60, 20});
  EngineObject& text = Add("Text", row, {0, 0, 80, 20});
  text.AddComponent<Label>().Style.SmallestSize = 10;
  Game.RunFrame();
  EXPECT_EQ(picture.GetRect()->Size().X, 60);
  // The contents need 140 units and the row has 100. The picture keeps its 60, so the text gives
  // up 40 of its 80.
  EXPECT_NEAR(text.GetRect()->Size().X, 40, 0.01);
}

TEST_F(UserInterfaceTest, ALongRowIsDrawnSmallerWhereItMayShrink) {
  EngineObject& row = Add("Row", AddCanvas(0).Object(), {40, 0, 100, 20});
  row.AddComponent<HorizontalLayout>().ShrinksToFit = true;
  // Taken before the layout runs, so it is the place of the row before anything has shrunk.
  const Rect place = row.GetRect()->WorldRect();
  std::vector<EngineObject*> items;
  for (int i = 0; i < 5; ++i) items.push_back(&Add("Item", row, {0, 0, 40, 20}));
  Game.RunFrame();
  EXPECT_NEAR(items.front()->GetRect()->WorldRect().X, place.X, 0.01);
  // Five items of 40 need 200 units, so they are drawn at half size and end exactly at the right
  // edge.
  EXPECT_NEAR(items.back()->GetRect()->WorldRect().Right(), place.Right(), 0.01);
  for (int i = 2; i < 5; ++i) items[i]->SetActive(false);
  Game.RunFrame();
  // The two items that are left need 80 of 100 units, so they return to full size: 40 of 100 is
  // 0.4 of the width.
  EXPECT_NEAR(items.front()->GetRect()->WorldRect().Size().X, place.Size().X * 0.4f, 0.01);
}

/// Rows with heights of 50 and 100 in turn, from two templates.
struct Rows : RecyclingListSource {
  EngineObject* Small;
  EngineObject* Tall;
  int Count = 1000;
  /// This row throws.
  int Broken = -1;
  int GetNumberOfCells(RecyclingList&) override { return Count; }
  float GetCellViewSize(RecyclingList& list, int index) override { return list.HeightOf(Original(index)); }
  ListCell* GetCellView(RecyclingList& list, int index, int) override {
    if (index == Broken) throw std::runtime_error("the row can't be filled");
    return list.TakeCell(Original(index));
  }
  // Even rows are 50 high and odd ones 100. Size and cell both come from here, so the height the
  // list reckons with fits the cell it gets.
  EngineObject& Original(int index) const { return index % 2 ? *Tall : *Small; }
};

class RecyclingListTest : public UserInterfaceTest {
 protected:
  RecyclingListTest() {
    View = &AddElement<ScrollView>("View", AddCanvas(0).Object(), {0, 0, 300, 300});
    EngineObject& object = View->Object();
    View->Content = Add("Content", object, {0, 0, 300, 10}).GetRect();
    List = &object.AddComponent<RecyclingList>();
    for (const float height : {50.0f, 100.0f}) {
      // The originals are inactive patterns outside the canvas. Both must be set before
      // ReloadData, which asks the source for heights and cells.
      EngineObject& cell =
          AddElement<ListCell>("Cell", Game.Create("Originals"), {0, 0, 300, height}).Object();
      cell.SetActive(false);
      (height > 50 ? Source.Tall : Source.Small) = &cell;
    }
    Game.RunFrame();
    List->SetSource(&Source);
    List->ReloadData();
  }
  std::vector<int> Shown() const {
    std::vector<int> shown;
    for (const ListCell* cell : List->ActiveCells()) shown.push_back(cell->DataIndex);
    return shown;
  }
  Rows Source;
  ScrollView* View;
  RecyclingList* List;
};

TEST_F(RecyclingListTest, KeepsOnlyTheRowsInSight) {
  // 50 + 100 + 50 + 100 fill the view of 300 exactly.
  EXPECT_THAT(Shown(), ElementsAre(0, 1, 2, 3));
  EXPECT_NEAR(View->NormalizedPosition().Y, 1, 1e-5);
  int told = 0;
  const Subscription listening = View->Changed.Listen([&](Vec2) { ++told; });
  // Moves the content up by 100, which is more than the 50 of the first row.
  Swipe({100, 100}, {100, 200});
  EXPECT_GT(told, 0);
  EXPECT_GT(Shown().front(), 0);
  List->JumpTo(500);
  EXPECT_EQ(Shown().front(), 500);
  View->SetVerticalPosition(0);
  EXPECT_EQ(Shown().back(), 999);
  // There are 1000 rows, so such a small number of children shows that cells are used again.
  EXPECT_LT(View->Content->Object().Children().size(), 12u);
  const Rect last = List->ActiveCells().back()->GetRect()->WorldRect();
  EXPECT_NEAR(last.Y, List->GetRect()->WorldRect().Y, 0.01);

  Source.Count = 990;
  List->ReloadInPlace();
  // The list stood at its end, and the end has moved up by ten rows, so the position must follow
  // it.
  EXPECT_EQ(Shown().back(), 989);
  List->JumpTo(500);
  List->ReloadInPlace();
  // Unlike ReloadData, which starts anew, reloading in place keeps the row at the top.
  EXPECT_EQ(Shown().front(), 500);

  Source.Count = 1;
  List->ReloadData();
  Game.RunFrame();
  EXPECT_THAT(Shown(), ElementsAre(0));
  EXPECT_NEAR(List->ActiveCells()[0]->GetRect()->WorldRect().Top(), List->GetRect()->WorldRect().Top(), 0.01)
      << "what fits hangs from the top";
}

TEST_F(RecyclingListTest, ABrokenRowLeavesTheOthersWorking) {
  Source.Broken = 1;
  List->ReloadData();
  // The height of the broken row is still known, so its gap remains and row 3 is still the last in
  // sight.
  EXPECT_THAT(Shown(), ElementsAre(0, 2, 3));
  List->JumpTo(500);
  EXPECT_EQ(Shown().front(), 500);
}

TEST_F(RecyclingListTest, TheMouseWheelScrollsWhatItStandsOver) {
  const auto turn = [&](Vec2 position, float notches) {
    Game.GetInput().PushWheel(position, {0, notches});
    // Gives the scrolling a full second, so that the rows are read after it has come to rest.
    for (int frame = 0; frame < 60; ++frame) Game.RunFrame();
  };
  turn({100, 100}, -3);
  const int first = Shown().front();
  EXPECT_GT(first, 0);
  turn({290, 590}, -3);
  EXPECT_EQ(Shown().front(), first) << "beside the list";
  turn({100, 100}, 5);
  // Five notches up are more than the three down, so the list has to stop at its first row.
  EXPECT_EQ(Shown().front(), 0);
}

TEST_F(RecyclingListTest, ADragOnARowScrollsAndATapClicksIt) {
  int clicks = 0;
  EngineObject& row = List->ActiveCells()[0]->Object();
  row.AddComponent<UiImage>();
  row.AddComponent<Button>().Clicked.ListenForever([&] { ++clicks; });
  Tap({100, 280});
  EXPECT_EQ(clicks, 1);
  // The first row reaches from 250 to 300, so the finger stays on it all the time. It is the
  // movement that turns the touch into a drag and prevents the click.
  Swipe({100, 260}, {100, 275});
  EXPECT_EQ(clicks, 1);
  EXPECT_LT(View->NormalizedPosition().Y, 1);
}

TEST_F(RecyclingListTest, ATapStaysInItsRowWhileTheListIsReloaded) {
  // Creates all cells.
  for (int i = 0; i < 100; ++i) View->SetVerticalPosition(static_cast<float>(i) / 100);
  int clicked = -1;
  for (EngineObject* row : View->Content->Object().Children()) {
    row->AddComponent<UiImage>();
    row->AddComponent<Button>().Clicked.ListenForever(
        [&clicked, cell = row->GetComponent<ListCell>()] { clicked = cell->DataIndex; });
  }
  for (int i = 1; i < 10; ++i) {
    View->SetVerticalPosition(static_cast<float>(i) / 10);
    Tap({100, 150});
    const int pressed = std::exchange(clicked, -1);
    // Without a first click, both values could be -1 and the comparison below would prove nothing.
    ASSERT_GE(pressed, 0);
    Game.GetInput().PushTouch(0, TouchPhase::Began, {100, 150});
    Game.RunFrame();
    // Cells may be dealt out anew while the finger is down, so the touch has to follow the row and
    // not the cell it began on.
    List->ReloadInPlace();
    Game.GetInput().PushTouch(0, TouchPhase::Ended, {100, 150});
    Game.RunFrame();
    EXPECT_EQ(clicked, pressed);
  }
}

}  // namespace
