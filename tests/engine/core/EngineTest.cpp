/*
 * Exercises the engine's core without a window: life cycle, routines, templates, copies, scenes,
 * layout, animation, input and preferences. Witness is the probe: registered as a component class,
 * it can stand in the JSON of a test, and it appends each life cycle call to a global list, which
 * CoreTest empties before a test and whenever it is read. Tests write JSON into the fixture's
 * folders or create objects directly, run frames of 0.1 s and compare the state and the collected
 * log lines. Times in the data are chosen against that frame length, so another length would
 * change the expected counts.
 */
#include <gmock/gmock.h>

#include "engine/EngineFixture.h"
#include "engine/animation/Animator.h"
#include "engine/core/ComponentClasses.h"
#include "engine/core/Layers.h"
#include "engine/core/Scenes.h"
#include "engine/platform/BoxCollider.h"
#include "engine/platform/DeviceInformation.h"
#include "engine/platform/Input.h"
#include "engine/platform/Preferences.h"
#include "engine/resources/ObjectLink.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/resources/Resources.h"
#include "framework/threading/TaskQueue.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Global, because the list has to outlive the witnesses that write into it.
std::vector<std::string> steps;

/// Records its life cycle calls and runs the test's callback in each of them.
class Witness : public Component {
 public:
  static constexpr const char* ClassName = "Witness";
  std::string Text;
  Color Tint;
  std::vector<int> Numbers;
  Handle<EngineObject> Friend;
  Handle<Witness> Other;
  std::shared_ptr<ObjectTemplate> Row;
  std::function<void(std::string_view, Witness&)> React;

  // Ties the keys in JSON to the members. A key that isn't listed here, such as Txt in a test
  // below, is logged as an unknown setting.
  void Describe(Fields& fields) override {
    fields("Text", Text);
    fields("Tint", Tint);
    fields("Numbers", Numbers);
    fields("Friend", Friend);
    fields("Other", Other);
    fields("Row", Row);
  }

 protected:
  void Note(std::string_view step) {
    // The step is recorded first, because React may destroy the object whose name it needs.
    steps.push_back(Object().Name + " " + std::string(step));
    if (React) React(step, *this);
  }
  void OnCreate() override { Note("create"); }
  void OnEnable() override { Note("enable"); }
  void OnFirstFrame() override { Note("first"); }
  void OnFrame() override { Note("frame"); }
  void OnDisable() override { Note("disable"); }
  void OnDestroy() override { Note("destroy"); }
};

class CoreTest : public EngineTest {
 protected:
  CoreTest() {
    // The engine of the preceding test can add steps when it is destroyed, after that test's last
    // check.
    steps.clear();
    Game->GetClasses().Add<Witness>();
  }
  std::vector<std::string> Steps() { return std::exchange(steps, {}); }
};

TEST_F(CoreTest, HiddenObjectsWakeWhenShownAndEndOnce) {
  EngineObject& top = Game->Create("top");
  top.SetActive(false);
  EngineObject& child = Game->Create("child", &top);
  auto& witness = child.AddComponent<Witness>();
  const Handle<Witness> handle = &witness;
  Game->RunFrame();
  EXPECT_THAT(Steps(), ElementsAre());

  top.SetActive(true);
  EXPECT_THAT(Steps(), ElementsAre("child create", "child enable"));
  Game->RunFrame();
  EXPECT_THAT(Steps(), ElementsAre("child first", "child frame"));
  top.SetActive(false);
  top.SetActive(true);
  EXPECT_THAT(Steps(), ElementsAre("child disable", "child enable"));

  // A callback may destroy its own object and, with it, the component that is running.
  witness.React = [&](std::string_view step, Witness& self) {
    if (step == "frame") top.DestroyNow();
    // Writes to the component after DestroyNow, so the engine has to keep its memory until the
    // callback returns.
    if (step == "frame") self.Text = "the memory is still there";
  };
  Game->RunFrame();
  EXPECT_THAT(Steps(), ElementsAre("child frame", "child disable", "child destroy"));
  EXPECT_FALSE(handle);
  Game->RunFrame();
  EXPECT_THAT(Steps(), ElementsAre());
}

Routine Count(int* count, double wait) {
  while (true) {
    ++*count;
    // A wait of 0 continues in the next frame, even while the time scale is 0.
    co_await Seconds(wait);
  }
}
Routine Outer(std::vector<std::string>* notes, int* count) {
  notes->push_back("start");
  // With frames of 0.1 s this wait ends in the third, at 0.3 s, and NextFrame then puts the
  // exception into the fourth.
  co_await Seconds(0.25);
  notes->push_back("waited");
  co_await NextFrame();
  throw std::runtime_error("broken routine");
}
Routine Around(std::vector<std::string>* notes, int* count) {
  try {
    co_await Outer(notes, count);
  } catch (const std::exception& error) {
    notes->push_back(error.what());
  }
}

TEST_F(CoreTest, RoutinesWaitInGameTimeAndEndWithTheirObject) {
  auto& owner = Game->Create("owner").AddComponent<Witness>();
  int perFrame = 0, slow = 0;
  std::vector<std::string> notes;
  owner.StartRoutine(Count(&perFrame, 0));
  EXPECT_EQ(perFrame, 1) << "the first step runs inside the start";
  auto stopped = owner.StartRoutine(Count(&slow, 0.2));
  owner.StartRoutine(Around(&notes, &slow));

  Game->Run(3);
  // Three frames after the first step make 4. The slow one ran at the start and at 0.2 s, and its
  // next turn would be at 0.4 s.
  EXPECT_EQ(perFrame, 4);
  EXPECT_EQ(slow, 2);
  EXPECT_THAT(notes, ElementsAre("start", "waited"));
  Game->SetTimeScale(0);
  stopped.Stop();
  Game->Run(5);
  EXPECT_EQ(perFrame, 9);
  EXPECT_EQ(slow, 2);
  EXPECT_THAT(notes, ElementsAre("start", "waited", "broken routine"));

  // Hiding the owner ends its routines for good; showing it again doesn't revive them, so the
  // count stays at 9.
  owner.Object().SetActive(false);
  owner.Object().SetActive(true);
  Game->RunFrame();
  EXPECT_EQ(perFrame, 9);
}

Routine Hold(std::shared_ptr<void>) {
  co_await Seconds(100);
}

TEST_F(CoreTest, WhatAnEndedRoutineHeldMayStartAnother) {
  auto& owner = Game->Create("owner").AddComponent<Witness>();
  int steps = 0;
  // A shared_ptr calls its deleter even for a null pointer, so this runs when the stopped routine
  // lets go of its argument. It starts a new routine while the engine is ending another.
  const auto onDropped = [&](void*) { owner.StartRoutine(Count(&steps, 0)); };
  RunningRoutine stopped = owner.StartRoutine(Hold(std::shared_ptr<void>(nullptr, onDropped)));
  stopped.Stop();
  Game->Run(3);
  // A counter started inside Stop would reach 4, its first step and three frames. It reaches 3,
  // because the argument is released only in the first frame.
  EXPECT_EQ(steps, 3);
}

TEST_F(CoreTest, TemplatesStandOnOthersAndNameTheirFaults) {
  // Friend is a path below the object itself, so it still means the right Title when popup uses
  // this template under the name Inner.
  Write("templates/frame.json", R"({
    "Name": "Frame", "Components": {"Witness": {"Text": "base", "Tint": "#FF000080", "Friend": "Title"}},
    "Children": [{"Name": "Title", "Position": [1, 2, 0]}]})");
  // The child Title is merged with the frame's own Title by name: it keeps the position (1, 2, 0)
  // and takes the new scale. The objects Broken and Odd hold the faults, which are logged while
  // the rest is still made.
  Write("templates/popup.json", R"({
    "Name": "Popup",
    "Components": {"Witness": {"Other": "Inner"}},
    "Children": [
      {"Use": "frame", "Name": "Inner", "Components": {"Witness": {"Text": "changed", "Other": "/"}},
       "Children": [{"Name": "Title", "Scale": [2, 2, 1]}]},
      {"Name": "Broken", "Components": {"Nothing": {}, "Witness": {"Friend": "Nobody", "Txt": 1, "Row": "no-row"}}},
      {"Name": "Odd", "Components": {"Witness": {"Row": "@5"}}}]})");
  auto popup = Game->GetResources().Load<ObjectTemplate>("popup");
  ASSERT_TRUE(popup);
  EngineObject& made = popup->Instantiate();
  auto* inner = made.Find("Inner")->GetComponent<Witness>();
  EXPECT_EQ(made.GetComponent<Witness>()->Other, inner);
  EXPECT_EQ(inner->Text, "changed");
  EXPECT_EQ(inner->Tint, (Color{1, 0, 0, 128 / 255.0f}));
  EXPECT_EQ(inner->Friend, made.Find("Inner/Title"));
  EXPECT_EQ(made.Find("Inner/Title")->GetTransform().Position(), Vec3(1, 2, 0));
  EXPECT_EQ(made.Find("Inner/Title")->GetTransform().LocalScale().X, 2);
  EXPECT_THAT(Log->Lines,
              ElementsAre("templates/popup: Popup/Broken: there is no component class Nothing",
                          "templates/popup: Popup/Broken (Witness): there is no object 'Nobody' at /Friend",
                          "templates/popup: Popup/Broken (Witness): there is no template 'no-row' at /Row",
                          "templates/popup: Popup/Broken (Witness): unknown setting Txt at /",
                          "templates/popup: Popup/Odd (Witness): there is no template '@5' at /Row"));
}

TEST_F(CoreTest, ExtraFilesStandOnThoseThatTheyCover) {
  Write("templates/list.json", R"({"Name": "List", "Components": {
    "Witness": {"Numbers": [1, 2]}, "Witness#2": {"Text": "without numbers"}}})");
  // The dot after Use stands for the covered file of the same name. A plus after a key appends to
  // the list below: [1, 2] becomes [1, 2, 3], and the second Witness, which has no numbers yet,
  // gets [4].
  WriteTo("extra/templates/list.json", R"({
    "Use": ".", "Children": [{"Name": "More"}],
    "Components": {"Witness": {"Numbers+": [3], "Friend": "More"}, "Witness#2": {"Numbers+": [4]}}})");
  Write("templates/user.json", R"({"Name": "User", "Children": [{"Use": "list"}]})");
  EngineObject& made = Game->GetResources().Load<ObjectTemplate>("user")->Instantiate();
  const auto witnesses = made.GetComponentsInChildren<Witness>();
  ASSERT_EQ(witnesses.size(), 2u);
  EXPECT_THAT(witnesses[0]->Numbers, ElementsAre(1, 2, 3));
  EXPECT_THAT(witnesses[1]->Numbers, ElementsAre(4));
  EXPECT_EQ(witnesses[0]->Friend, made.Find("List/More"));
  EXPECT_THAT(Log->Lines, testing::IsEmpty());
}

TEST_F(CoreTest, CopiesPointIntoThemselves) {
  EngineObject& outside = Game->Create("outside");
  EngineObject& row = Game->Create("row");
  row.GetTransform().SetLocalPosition({5, 5});
  // Both cells have the same name, so the copy can't find its counterparts by name alone.
  auto& first = Game->Create("cell", &row).AddComponent<Witness>();
  auto& second = Game->Create("cell", &row).AddComponent<Witness>();
  first.Other = &second;
  second.Friend = &outside;
  second.Text = "now";

  EngineObject& copy = Game->Clone(row, &outside);
  auto cells = copy.GetComponentsInChildren<Witness>();
  ASSERT_EQ(cells.size(), 2u);
  EXPECT_EQ(cells[0]->Other, cells[1]);
  EXPECT_EQ(cells[1]->Friend, &outside);
  EXPECT_EQ(cells[1]->Text, "now");
  EXPECT_EQ(copy.GetTransform().LocalPosition(), Vec3());
}

TEST_F(CoreTest, ScenesReplaceAllButKeptObjects) {
  Write("scenes/One.json", R"({"Children": [{"Name": "A", "Components": {"Witness": {"Friend": "B/C"}}},
                                            {"Name": "B", "Children": [{"Name": "C"}]}]})");
  EngineObject& kept = Game->Create("kept");
  kept.KeepAcrossScenes();
  const Handle<EngineObject> old = &Game->Create("old");
  std::vector<std::string> changes;
  Game->GetScenes().ActiveChanged.ListenForever(
      [&](const std::string& from, const std::string& to) { changes.push_back(from + ">" + to); });
  EXPECT_FALSE(Game->GetScenes().Load("Missing"));
  EXPECT_TRUE(old);
  EXPECT_TRUE(Game->GetScenes().Load("One"));
  EXPECT_FALSE(old);
  EXPECT_FALSE(kept.IsDestroyed());
  EXPECT_EQ(Game->FindComponent<Witness>()->Friend->Name, "C");
  EXPECT_THAT(changes, ElementsAre(">One"));
  EXPECT_TRUE(Game->GetScenes().Load("One", true));
  EXPECT_EQ(Game->FindComponents<Witness>().size(), 2u);
}

class Unloader : public Component {
 public:
  static constexpr const char* ClassName = "Unloader";

 protected:
  // Runs while the scene with this component is being loaded, so Load has to cope with a change in
  // the list of scenes before it is done.
  void OnCreate() override { GetEngine().GetScenes().Unload("First"); }
};

TEST_F(CoreTest, AnAddedSceneMayUnloadThePreviousOne) {
  Game->GetClasses().Add<Unloader>();
  Write("scenes/First.json", "{}");
  Write("scenes/Second.json", R"({"Children": [{"Name": "A", "Components": {"Unloader": {}}}]})");
  Game->GetScenes().Load("First");
  std::string change;
  Game->GetScenes().ActiveChanged.ListenForever(
      [&](const std::string& from, const std::string& to) { change = from + ">" + to; });
  EXPECT_TRUE(Game->GetScenes().Load("Second", true));
  Game->RunFrame();
  EXPECT_EQ(Game->GetScenes().Active().Name, "Second");
  EXPECT_EQ(change, "First>Second");
}

TEST_F(CoreTest, ReportsEachAddressThatNoBrowserOpened) {
  // Takes the place of the system's program for opening addresses and fails each time. PATH is set
  // to this folder alone, so the real program can't be found.
  Write("xdg-open", "#!/bin/sh\nexit 1\n");
  std::filesystem::permissions(Folder / "data/xdg-open", std::filesystem::perms::owner_all);
  const std::string path = getenv("PATH");
  setenv("PATH", (Folder / "data").c_str(), 1);
  EngineOptions options = Game->Options();
  options.IsHeadless = false;
  Game.reset();
  Game = std::make_unique<Engine>(options);
  int failures = 0;
  for (const char* address : {"https://one.example", "https://two.example"}) {
    EXPECT_TRUE(Game->GetDevice().OpenAddress(address, [&] { ++failures; }));
  }
  setenv("PATH", path.c_str(), 1);
  // The failures arrive as tasks for this thread, and no frame runs here to execute them. The loop
  // gives up after 10000 rounds of at least 1 ms.
  for (int i = 0; i < 10000 && failures < 2; ++i) {
    for (const auto& task : TaskQueue::GetTasksToExecute()) task();
    usleep(1000);
  }
  EXPECT_EQ(failures, 2);
}

TEST_F(CoreTest, RectanglesFollowAnchorsAndWorldPlacesSurviveANewParent) {
  EngineObject& canvas = Game->Create("canvas");
  canvas.MakeRect().SetSizeDelta({200, 100});
  EngineObject& bar = Game->Create("bar", &canvas);
  RectTransform& rect = bar.MakeRect();
  rect.SetAnchors({0, 1}, {1, 1});
  rect.SetPivot({0, 1});
  rect.SetSizeDelta({-20, 30});
  rect.SetAnchoredPosition({10, 0});
  // The canvas spans x from -100 to 100 and its top is at 50. The bar is 200 - 20 = 180 wide,
  // starts at -100 + 10 = -90 and hangs 30 below the top, at y = 20.
  EXPECT_EQ(rect.WorldRect(), (Rect{-90, 20, 180, 30}));
  canvas.GetRect()->SetSizeDelta({400, 100});
  EXPECT_EQ(rect.WorldRect(), (Rect{-190, 20, 380, 30}));

  EngineObject& spun = Game->Create("spun");
  spun.GetTransform().SetLocalRotation(90);
  spun.GetTransform().SetLocalScale({-2, 2, 1});
  EngineObject& moved = Game->Create("moved");
  moved.GetTransform().SetLocalPosition({3, 4, 1});
  moved.SetParent(&spun, true);
  EXPECT_TRUE(moved.GetTransform().Position().IsNear({3, 4, 1}));
  // (1, 0) is scaled to (-2, 0) and then turned by 90 degrees to (0, -2).
  EXPECT_TRUE(spun.GetTransform().TransformPoint({1, 0}).IsNear({0, -2}));
}

TEST_F(CoreTest, AnimatorsReportExitsAndMayPlayInsideThem) {
  Write("animators/popup.json", R"({"Default": "Open", "States": [
    {"Name": "Open", "Length": 0.3, "Next": "Idle", "Tracks": [
       {"Object": "Frame", "Property": "Scale", "Keys": [[0, 0], [0.3, 1]]},
       {"Property": "Witness.Tint.A", "Keys": [[0, 0.5]]}]},
    {"Name": "Idle", "Length": 1, "IsLooping": true, "BlendParameter": "Mood", "Blend": [
       {"Value": 0, "Tracks": [{"Object": "Frame", "Property": "Rotation", "Keys": [[0, 0]]}]},
       {"Value": 2, "Tracks": [{"Object": "Frame", "Property": "Rotation", "Keys": [[0, 90]]}]}]},
    {"Name": "Close", "Length": 0.2}]})");
  Write("templates/popup.json",
        R"({"Name": "Popup", "Components": {"Witness": {}, "Animator": {"Data": "popup"}},
                                    "Children": [{"Name": "Frame"}]})");
  EngineObject& popup = Game->GetResources().Load<ObjectTemplate>("popup")->Instantiate();
  Transform& frame = popup.Find("Frame")->GetTransform();
  auto* animator = popup.GetComponent<Animator>();
  EXPECT_EQ(frame.LocalScale().X, 0) << "the first pose is there before the first frame";
  EXPECT_EQ(popup.GetComponent<Witness>()->Tint.A, 0.5f);

  const int open = Animator::Hash("Open"), idle = Animator::Hash("Idle"), close = Animator::Hash("Close");
  std::vector<int> exits;
  animator->StateExit.ListenForever([&](int state) { exits.push_back(state); });
  // Three frames are 0.3 s, the whole length of Open, so its exit is reported once and Idle
  // begins.
  Game->Run(3);
  EXPECT_THAT(exits, ElementsAre(open));
  EXPECT_EQ(frame.LocalScale().X, 1);
  // 0.5 is a quarter of the way from 0 to 2, so the rotation is a quarter of 90 degrees.
  animator->SetFloat("Mood", 0.5f);
  Game->RunFrame();
  EXPECT_FLOAT_EQ(frame.LocalRotation(), 22.5f);

  int again = 2;
  animator->StateExit.ListenForever([&](int state) {
    // Replays twice, while again is 2 and 1, so Close ends three times in all, which takes 0.6 s
    // of the ten frames.
    if (state == close && again-- > 0) animator->Play(close);
  });
  animator->Play(close);
  Game->Run(10);
  EXPECT_THAT(exits, ElementsAre(open, idle, close, close, close));
  popup.SetActive(false);
  popup.SetActive(true);
  EXPECT_EQ(animator->CurrentState(), open);
  EXPECT_TRUE(Log->Lines.empty());
}

TEST_F(CoreTest, ShortTouchesAreSeenWholeAndFindTheFrontBox) {
  Input& input = Game->GetInput();
  // All three arrive before one frame. Began and Ended get a frame each, and the move between them
  // only counts in the Delta of 15 - 10 = 5.
  input.PushTouch(1, TouchPhase::Began, {10, 20});
  input.PushTouch(1, TouchPhase::Moved, {12, 20});
  input.PushTouch(1, TouchPhase::Ended, {15, 20});
  Game->RunFrame();
  EXPECT_EQ(input.Touches().at(0).Phase, TouchPhase::Began);
  Game->RunFrame();
  EXPECT_EQ(input.Touches().at(0).Phase, TouchPhase::Ended);
  EXPECT_EQ(input.Touches().at(0).Delta, (Vec2{5, 0}));
  Game->RunFrame();
  EXPECT_TRUE(input.Touches().empty());

  // The numbers in front count frames from here: back is pressed in the third RunFrame below. A
  // script's (0, 0) arrives as (0, 960), so scripts don't use the coordinates of Touches.
  input.Play("1 began 0 0\n# let go while the window is away\n3 back");
  Game->RunFrame();
  EXPECT_EQ(input.Touches().at(0).Position, (Vec2{0, 960}));
  // A pause ends the touch, because its release could happen unseen while the window is away.
  Game->SetPaused(true);
  Game->SetPaused(false);
  Game->RunFrame();
  EXPECT_EQ(input.Touches().at(0).Phase, TouchPhase::Ended);
  Game->RunFrame();
  EXPECT_TRUE(input.IsBackPressed());
  EXPECT_THROW(input.Play("1 began 0"), std::invalid_argument);

  const auto box = [&](const char* layer, float z) {
    EngineObject& object = Game->Create(layer);
    object.Layer = Layers::Number(layer);
    object.GetTransform().SetLocalPosition({1, 1, z});
    return &object.AddComponent<BoxCollider>();
  };
  BoxCollider* front = box("Level_Cells", 2);
  box("Level_Cells", 1);
  box("Other", 3);
  // The larger z is in front. The box at z = 3 is in front of both others, but the mask leaves out
  // its layer.
  EXPECT_EQ(input.ColliderAt({1.4f, 0.6f}, Layers::Mask({"Level_Cells"})), front);
  EXPECT_EQ(input.ColliderAt({1.6f, 0.6f}, Layers::All), nullptr);
}

TEST_F(CoreTest, PreferencesSurviveABrokenFile) {
  const std::string file = Folder / "kept/preferences.json";
  Preferences written(file);
  written.SetInt("count", 3);
  written.SetFloat("volume", 0.5f);
  written.SetText("name", "Ijs \"één\"");
  ASSERT_TRUE(written.Save());
  const Preferences read(file);
  EXPECT_EQ(read.GetInt("count"), 3);
  EXPECT_EQ(read.GetFloat("volume"), 0.5f);
  EXPECT_EQ(read.GetText("name"), "Ijs \"één\"");
  EXPECT_EQ(read.GetText("count", "other kind"), "other kind");
  // Leaves half a JSON object in the file. Reading then falls back to the given default, and the
  // damaged file is kept under another name.
  std::ofstream(file) << "{\"count\": ";
  EXPECT_EQ(Preferences(file).GetInt("count", 7), 7);
  EXPECT_TRUE(std::filesystem::exists(file + ".broken"));
}

}  // namespace
