/*
 * Builds small object trees from JSON templates in the fixture's engine and checks what view
 * components do to them: the order of children, the position of a canvas, a looping animation and
 * the drawn vertices. Make writes a template and instantiates it; the tests then call the
 * components directly or run frames. The fixture's destructor adds one more check to each test.
 */
#include <gmock/gmock.h>

#include "engine/EngineFixture.h"
#include "engine/StandardParts.h"
#include "engine/resources/Resources.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "presentation/PresentationComponents.h"
#include "presentation/controls/LocalImage.h"
#include "presentation/skeletons/SimpleSpineView.h"
#include "presentation/views/DynamicHierarchyViewSwitcher.h"

using testing::ElementsAre;

namespace {

class ViewsTest : public EngineTest {
 protected:
  ViewsTest() {
    std::filesystem::create_directories(Folder / "data/art");
    AddStandardParts(*Game);
    AddPresentationComponents(Game->GetClasses());
  }
  // A test also fails if anything has been logged, so a component that merely reports a problem
  // doesn't go unnoticed.
  ~ViewsTest() override { EXPECT_THAT(Log->Lines, testing::IsEmpty()); }
  // Each call writes the same template file, and each test calls it once.
  EngineObject& Make(const std::string& text) {
    Write("templates/made.json", text);
    return Game->GetResources().Load<ObjectTemplate>("made")->Instantiate();
  }
};

}  // namespace

TEST_F(ViewsTest, OnlyTheWantedPanelLiesInFrontOfTheMarker) {
  const EngineObject& window = Make(R"({"Name": "Window",
    "Components": {"DynamicHierarchyViewSwitcher": {"Marker": "Marker", "MoveableObjects": {"a": "A", "b": "B"}}},
    "Children": [{"Name": "A"}, {"Name": "Marker"}, {"Name": "B"}, {"Name": "Frame"}]})");
  auto* switcher = window.GetComponent<DynamicHierarchyViewSwitcher>();
  const auto order = [&] {
    std::vector<std::string> names;
    for (const EngineObject* child : window.Children()) names.push_back(child->Name);
    return names;
  };
  // Later children lie in front. From A, Marker, B, Frame, the marker and A move to the end, and
  // the others keep their order.
  switcher->EnsureItemIsOnlyItemInFrontOfMarker("a");
  EXPECT_THAT(order(), ElementsAre("B", "Frame", "Marker", "A"));
  switcher->EnsureItemIsOnlyItemInFrontOfMarker("b");
  EXPECT_THAT(order(), ElementsAre("Frame", "A", "Marker", "B"));
  // An unknown key must leave the order as it is, rather than hide the panel that is shown.
  switcher->EnsureItemIsOnlyItemInFrontOfMarker("unknown");
  EXPECT_THAT(order(), ElementsAre("Frame", "A", "Marker", "B"));
  // Frame isn't among the moveable objects; it too ends up behind the marker, which is now last.
  switcher->SetAllItemsBehindMarker();
  EXPECT_THAT(order(), ElementsAre("Frame", "A", "B", "Marker"));
}

TEST_F(ViewsTest, AttachedCanvasesStandBeforeTheCameraBeforeTheFirstFrame) {
  const EngineObject& scene = Make(R"({"Name": "Scene", "Children": [
    {"Name": "Camera", "Position": [3, 0, 0], "Components": {"Camera": {}}},
    {"Name": "Canvas", "Components": {"Canvas": {}, "MainCameraAttacher": {"Canvases": ["Canvas"]}}}]})");
  // No frame has run yet. The canvas has no position of its own in the template, so the 3 can only
  // come from the camera.
  EXPECT_FLOAT_EQ(scene.Children()[1]->GetTransform().Position().X, 3);
}

TEST_F(ViewsTest, ACharacterThatWasHiddenMovesAgain) {
  Write("rigs/figure.json", R"({"Bones": [{"Name": "root"}], "Slots": [], "Skins": {"default": {}},
    "Animations": {"default": {"Length": 1}}})");
  EngineObject& figure = Make(R"({"Components": {
    "SkeletonRenderer": {"Rig": "figure"}, "SimpleSpineView": {"SpineAdapter": {"Renderer": "."}}}})");
  figure.GetComponent<SimpleSpineView>()->Initialize({});
  int rounds = 0;
  // Listens after Initialize, so a start during that call isn't counted, only those that follow.
  const Subscription round = figure.GetComponent<SkeletonRenderer>()->GetState()->Start.Listen(
      [&](const TrackEntryPtr&) { ++rounds; });
  const auto countRounds = [&] {
    // Starts from zero, so each call counts only the animation starts within its own 35 frames.
    rounds = 0;
    for (int frame = 0; frame < 35; ++frame) Game->RunFrame();
    return rounds;
  };
  EXPECT_EQ(countRounds(), 3);
  figure.SetActive(false);
  EXPECT_EQ(countRounds(), 0);
  figure.SetActive(true);
  // Hiding may have stopped the animation at any point of its second, so the number of starts may
  // differ slightly; what matters is that it loops again.
  EXPECT_GE(countRounds(), 3);
}

TEST_F(ViewsTest, AnImageWithoutAPictureIsInvisible) {
  const EngineObject& object = Make(R"({"Rect": {"Size": [9, 9]}, "Components": {"LocalImage": {}}})");
  DrawList list;
  list.Begin(9, 9);
  // The object has a size of 9 by 9, so an empty list shows that the missing picture, not an empty
  // area, prevents the drawing.
  object.GetComponent<LocalImage>()->Draw({.List = list, .Place = {}});
  list.Finish();
  EXPECT_TRUE(list.Vertices().empty());
}
