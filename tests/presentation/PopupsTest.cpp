/*
 * Tests the layer that shows one popup at a time over a dimmer and keeps the others in a backlog.
 * The fixture builds a scene with canvas, layer and dimmer from JSON, plus several popup
 * templates, and the tests make popups by key, show them and run frames while they open and close.
 * SalePopup counts its answers in static members, which proves that each showing accepts just one.
 * The last test uses a dimmer of its own to check a hole that lets touches through.
 */
#include <gmock/gmock.h>

#include "engine/EngineFixture.h"
#include "engine/core/ComponentClasses.h"
#include "engine/core/Scenes.h"
#include "engine/resources/ObjectLink.h"
#include "engine/resources/Resources.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/DimmingPlane.h"
#include "presentation/PresentationComponents.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/PopupOpenings.h"
#include "presentation/scenes/BaseSceneContentLoader.h"

using testing::ElementsAre;

namespace {

class PopupScene : public BaseSceneContentLoader {
 public:
  const char* GetClassName() const override { return "PopupScene"; }
};

/// A shop's popup with a button that pays. Closes immediately if the shop isn't open.
class SalePopup : public Popup {
 public:
  static constexpr const char* ClassName = "SalePopup";
  // The counters are static because a closed popup's object is destroyed before the test reads
  // them. The fixture resets them, as they would otherwise carry over from one test to the next.
  static inline int Paid, Declined, Hidden;
  static inline bool IsBroken;
  Handle<Button> Pay;

  void Describe(Fields& fields) override {
    Popup::Describe(fields);
    fields("Pay", Pay, FieldRule::Required);
  }
  void Populate(bool isOpen) {
    if (!isOpen) Close();
  }
  void OnStart() override {
    OnAnswer(Pay, [this] {
      // Throws before the payment is counted and before the popup closes, so a failed action
      // leaves both unchanged.
      if (IsBroken) throw std::runtime_error("broken");
      ++Paid;
      Close();
    });
  }
  // The close button ends up here as well as GoBack(), so both count as declining.
  void Back() override {
    ++Declined;
    Close();
  }
  void DidClose() override { ++Hidden; }
};

/// Frames of 0.1 s; popups take 0.2 s to close.
class PopupsTest : public EngineTest {
 protected:
  PopupsTest() {
    UserInterface::Install(*Game);
    AddPresentationComponents(Game->GetClasses());
    Game->GetClasses().Add<SalePopup>();
    // Has to happen before each test, since the statics live as long as the program.
    SalePopup::Paid = SalePopup::Declined = SalePopup::Hidden = 0;
    SalePopup::IsBroken = false;
    // Both animations last 0.2 s, which is two frames. The usual Run(6) in the tests is 0.6 s and
    // leaves time for one popup to leave and the next to open.
    Write("animators/window.json", R"({"Default": "PopUp_Dropdown", "States": [
      {"Name": "PopUp_Dropdown", "Length": 0.2}, {"Name": "PopUp_Pullup", "Length": 0.2}]})");
    Write("templates/window.json",
          R"({"Rect": {}, "Components": {"Animator": {"Data": "window"}, "Popup": {}}})");
    Write("templates/behind.json",
          R"({"Use": "window", "Components": {"Popup": {"AllowsDisplayBehindOtherPopups": true}}})");
    Write(
        "templates/sale.json",
        R"({"Rect": {}, "Components": {"Animator": {"Data": "window"}, "SalePopup": {"Pay": "Pay", "CloseButton": "X"}},
          "Children": [{"Name": "Pay", "Rect": {}, "Components": {"Button": {}}},
                       {"Name": "X", "Rect": {}, "Components": {"Button": {}}}]})");
    // Has no animator, so it closes without waiting for an animation.
    Write("templates/bare.json", R"({"Rect": {}, "Components": {"Popup": {}}})");
    // Most paths share the "window" template, and the tests tell these popups apart by their
    // identifier, which is the path. Only "Kept" allows its object to be used again.
    Write("templates/popups.json", R"({"Components": {"PrefabContentPack": {"Prefabs": [
      {"Path": "P1", "Prefab": "window"}, {"Path": "P2", "Prefab": "window"}, {"Path": "P3", "Prefab": "window"},
      {"Path": "P4", "Prefab": "window"}, {"Path": "Kept", "Prefab": "window", "AllowReuseOfAsset": true},
      {"Path": "Behind", "Prefab": "behind"}, {"Path": "Sale", "Prefab": "sale"},
      {"Path": "Bare", "Prefab": "bare"}]}}})");
    Write("scenes/Map.json", R"({"Children": [{"Name": "Canvas", "Components": {"Canvas": {}}, "Children": [
      {"Name": "Popups", "Rect": {}, "Components": {"KQPopupAccessor": {"Dimmer": "Canvas/Popups/Dimmer",
        "AvailablePopups": [{"EnabledScenes": ["_global_"],
                             "Contents": [{"Path": "popups", "WillInstantiatePrefabOnLoad": true}]}]}},
       "Children": [{"Name": "Dimmer", "Rect": {}, "Components": {"AnimatedDimmer": {"Plane": "Canvas/Popups/Dimmer/Plane"}},
         "Children": [{"Name": "Plane", "Rect": {}, "Components": {"DimmingPlane": {"Color": "#00000080"}}}]}]}]}]})");
    Game->GetScenes().Load("Map");
    Game->Create("Controller").AddComponent<PopupScene>();
    Game->Run(4);
    Layer = KQPopupAccessor::Instance();
  }
  // Every test also fails if anything was logged while it ran.
  ~PopupsTest() override { EXPECT_THAT(Log->Lines, testing::IsEmpty()); }

  // An immediate popup takes the place of the shown one, which goes to the backlog. Otherwise the
  // new one waits behind those already requested.
  Popup* Show(const char* key, bool immediate) {
    return Layer->ShowPopup(Layer->MakePopupPrefab(key), immediate);
  }
  std::string Shown() { return Layer->GetActivePopup() ? Layer->GetActivePopup()->Identifier : "none"; }
  /// Closes all popups, one after the other. Returns their identifiers in this order.
  std::vector<std::string> CloseAll() {
    std::vector<std::string> shown;
    // Ends the loop if a popup refuses to go away, so that the test fails on the comparison and
    // doesn't hang.
    constexpr size_t most = 20;
    while (Popup* popup = shown.size() < most ? Layer->GetActivePopup() : nullptr) {
      // The identifier is copied first, because the popup may be destroyed in the frames after
      // Close().
      shown.push_back(popup->Identifier);
      popup->Close();
      Game->Run(6);
    }
    return shown;
  }

  KQPopupAccessor* Layer;
};

}  // namespace

TEST_F(PopupsTest, TheUrgentComeFirstAndTheDimmerStaysForAll) {
  Show("P1", true);
  Game->Run(6);
  Show("P2", true);
  Game->Run(6);
  Show("P3", false);
  const Popup* last = Show("P4", true);
  Game->Run(6);
  EXPECT_TRUE(last->Object().IsActive() && !last->IsOpening);
  EXPECT_EQ(last->GetTransform().LocalScale().X, 1);
  // This search skips inactive objects, so it finds just P4. The search at the end of the test
  // passes true to include them, and so proves that the popups are destroyed and not merely
  // hidden.
  EXPECT_EQ(Layer->Object().GetComponentsInChildren<Popup>().size(), 1u) << "the others are hidden";

  std::vector<std::string> shown;
  while (Layer->GetActivePopup()) {
    // The dimmer must keep its full colour between popups. The alpha 80 in the scene's colour is
    // hexadecimal, 128 of 255.
    EXPECT_FLOAT_EQ(Layer->Dimmer->Plane->Color.A, 128 / 255.0f);
    shown.push_back(Shown());
    Layer->GetActivePopup()->Close();
    Game->Run(6);
  }
  // P2 pushed back P1 and P4 pushed back P2, so they return in reverse order. P3 wasn't immediate
  // and comes last.
  EXPECT_THAT(shown, ElementsAre("P4", "P2", "P1", "P3"));
  EXPECT_FALSE(Layer->Dimmer->Plane->Object().IsActive());
  EXPECT_TRUE(Layer->Object().GetComponentsInChildren<Popup>(true).empty());
}

TEST_F(PopupsTest, ABlockedLayerKeepsRequestsForLater) {
  Show("P4", true);
  // Blocking sends the shown P4 back to the waiting ones. It returns first after Unblock(), even
  // ahead of P1, which was requested as immediate in the meantime.
  Layer->Block();
  EXPECT_EQ(Shown(), "none");
  Show("P1", true);
  Show("P2", false);
  Popup* unwanted = Show("P3", true);
  // Closing a popup that is still waiting withdraws its request, so P3 is missing from the final
  // order.
  unwanted->Close();
  Game->Run(6);
  EXPECT_FALSE(Layer->Dimmer->IsActive());
  Layer->Unblock();
  Game->Run(6);
  EXPECT_THAT(CloseAll(), ElementsAre("P4", "P1", "P2"));
}

TEST_F(PopupsTest, APopupWantedAgainWhileItLeavesComesBack) {
  Popup* first = Show("P1", true);
  Game->Run(6);
  Popup* second = Show("P2", true);
  // One frame is half of the 0.2 s closing animation, so P1 is still on its way out when P2 closes
  // and P1 is needed again.
  Game->Run(1);
  ASSERT_TRUE(first->IsClosing);
  second->Close();
  Game->Run(6);
  EXPECT_EQ(Shown(), "P1");
  EXPECT_TRUE(first->Object().IsActive() && !first->IsClosing && !first->IsOpening);
  first->Close();
  Game->Run(6);

  Popup* kept = Show("Kept", true);
  int closed = 0;
  kept->OnCloseCompletion.ListenForever([&] { ++closed; });
  Game->Run(6);
  kept->Close();
  Game->Run(1);
  // The closing popup is reused, and must keep the values that the caller sets now.
  EXPECT_EQ(Layer->MakePopupPrefab("Kept"), kept);
  EXPECT_FALSE(kept->IsClosing);
  EXPECT_EQ(Layer->ShowPopup(kept, true), kept);
  Game->Run(6);
  EXPECT_TRUE(kept->Object().IsActive() && !kept->IsClosing);
  EXPECT_THAT(CloseAll(), ElementsAre("Kept"));
  // The popup closes twice, but the listener was added for its first use and must not be called
  // for the second.
  EXPECT_EQ(closed, 1) << "callbacks belong to one use";
}

TEST_F(PopupsTest, OneThatAllowsItStaysInSightBehindTheDimmer) {
  Popup* behind = Show("Behind", true);
  int opened = 0;
  behind->OnOpenCompletion.ListenForever([&] { ++opened; });
  Game->Run(6);
  Popup* front = Show("P1", true);
  Game->Run(6);
  EXPECT_TRUE(behind->Object().IsActive());
  // Siblings are drawn in order, so the dimmer has to lie between the popup behind and the one in
  // front.
  EXPECT_LT(behind->Object().SiblingIndex(), Layer->Dimmer->Object().SiblingIndex());
  EXPECT_LT(Layer->Dimmer->Object().SiblingIndex(), front->Object().SiblingIndex());
  EXPECT_THAT(CloseAll(), ElementsAre("P1", "Behind"));
  // Coming back to the front isn't a new opening, so the completion isn't reported again.
  EXPECT_EQ(opened, 1);
}

TEST_F(PopupsTest, OneShowingTakesOneAnswer) {
  // Tries every way to answer, several times over. Only the first may count, whether the popup is
  // open or already closing.
  const auto tap = [](SalePopup& popup) {
    for (int i = 0; i < 4; ++i) popup.Pay->Invoke();
    popup.CloseButton->Invoke();
    popup.GoBack();
    popup.Close();
  };
  int closed = 0;
  auto* bought = PopupOpenings::Open<SalePopup>("Sale", &SalePopup::Populate, true);
  bought->OnCloseCompletion.ListenForever([&] { ++closed; });
  Game->Run(6);
  tap(*bought);
  Game->Run(1);
  tap(*bought);
  Game->Run(6);
  EXPECT_EQ(SalePopup::Paid, 1);
  EXPECT_EQ(SalePopup::Declined, 0);
  EXPECT_EQ(closed, 1);

  auto* declined = PopupOpenings::Open<SalePopup>("Sale");
  Game->Run(6);
  declined->GoBack();
  tap(*declined);
  Game->Run(6);
  EXPECT_EQ(SalePopup::Paid, 1);
  EXPECT_EQ(SalePopup::Declined, 1);

  // Populate closes the popup before it is shown, so Open returns null. DidClose still runs, which
  // brings Hidden to 3 together with the two popups before.
  EXPECT_FALSE(PopupOpenings::Open<SalePopup>("Sale", &SalePopup::Populate, false));
  Game->Run(6);
  EXPECT_FALSE(Layer->IsActive());
  EXPECT_EQ(SalePopup::Hidden, 3);
}

TEST_F(PopupsTest, AFailedActionLeavesTheButtonsUsable) {
  auto* popup = PopupOpenings::Open<SalePopup>("Sale");
  Game->Run(6);
  SalePopup::IsBroken = true;
  // The exception passes through to the caller of Invoke(). It must not use up the popup's one
  // answer, so the close button still works afterwards.
  EXPECT_THROW(popup->Pay->Invoke(), std::runtime_error);
  popup->CloseButton->Invoke();
  EXPECT_EQ(SalePopup::Declined, 1);
}

TEST_F(PopupsTest, ClosingOneThatWaitsLeavesTheShownOne) {
  auto* sale = PopupOpenings::Open<SalePopup>("Sale");
  Game->Run(6);
  Show("Bare", true);
  // Closed while it is still moving to the backlog.
  Game->Run(1);
  // Sale is no longer the active popup. Closing it must finish it, as Hidden shows, without
  // touching Bare.
  sale->Close();
  Game->Run(6);
  EXPECT_EQ(SalePopup::Hidden, 1);
  EXPECT_EQ(Shown(), "Bare");
  Layer->GetActivePopup()->Close();
  EXPECT_FALSE(Layer->IsActive()) << "without an animator it closes at once";
  Game->Run(1);
  EXPECT_TRUE(Layer->Object().GetComponentsInChildren<Popup>(true).empty());
}

TEST_F(PopupsTest, ItsDelayIsWaitedOnlyBeforeTheDimmerIsUp) {
  const auto framesToOpen = [&] {
    Popup* popup = Layer->MakePopupPrefab("P1");
    popup->DelayBeforeOpen = 0.5f;
    Layer->ShowPopup(popup, true);
    int frames = 0;
    // The condition is checked before a frame is run, so a popup that is active at once gives 0.
    for (; !popup->Object().IsActive(); ++frames) Game->Run(1);
    return frames;
  };
  // The delay of 0.5 s takes at least five frames. The first popup stays open, so the dimmer is
  // already up for the second and its delay is skipped.
  EXPECT_GE(framesToOpen(), 5);
  EXPECT_EQ(framesToOpen(), 0);
}

TEST_F(PopupsTest, AHoleInTheDimmerFollowsItsTarget) {
  // Anchors from 0 to 1 with a size of 0 stretch the dimmer and its plane over the whole canvas,
  // whatever the screen size.
  Write("templates/dark.json", R"({"Rect": {"AnchorMin": [0, 0], "AnchorMax": [1, 1], "Size": [0, 0]},
    "Components": {"AnimatedDimmer": {"Plane": "Plane", "ExampleCutout": "Plane/Hole"}},
    "Children": [{"Name": "Plane", "Rect": {"AnchorMin": [0, 0], "AnchorMax": [1, 1], "Size": [0, 0]},
      "Components": {"DimmingPlane": {"Softness": 10}},
      "Children": [{"Name": "Hole", "Active": false, "Rect": {}, "Components": {"PlaneHole": {}}}]}]})");
  EngineObject& canvas = *Layer->Object().Parent();
  auto* dimmer =
      Game->GetResources().Load<ObjectTemplate>("dark")->Instantiate(&canvas).GetComponent<AnimatedDimmer>();
  EngineObject& corner = Game->Create("Corner", &canvas);
  corner.MakeRect().SetAnchors({1, 1}, {1, 1});
  corner.MakeRect().SetAnchoredPosition({-40, -40});
  corner.MakeRect().SetSize({60, 60});
  const auto isTouchable = [&] {
    // The target's centre is taken to world space and then into the plane's own space, where IsHit
    // expects it. A miss means that the touch passes through the hole.
    const Vec2 place = corner.MakeRect().WorldRect().Center();
    return !dimmer->Plane->IsHit(dimmer->Plane->GetTransform().InverseTransformPoint(place).XY());
  };
  dimmer->AnimateVignetteIn();
  dimmer->PrepareVignetteCutout(corner.MakeRect());
  // The corner is anchored at the top right, so each new screen shape moves it relative to the
  // plane's middle. The hole has to follow within two frames, while the middle stays covered.
  for (const Vec2 size : {Vec2{540, 960}, Vec2{1366, 768}, Vec2{360, 640}}) {
    Game->SetScreenSize(size);
    Game->Run(2);
    EXPECT_TRUE(isTouchable()) << size.X;
    EXPECT_TRUE(dimmer->Plane->IsHit({0, 0}));
  }
  dimmer->RemoveVignetteCutouts();
  // The hole stops letting touches through right away, although its animation is still running.
  EXPECT_FALSE(isTouchable()) << "it still closes";
  Game->Run(6);
  // The example hole is inactive and isn't found by this search, so an empty result means that the
  // copies made for targets are gone.
  EXPECT_TRUE(dimmer->Plane->Object().GetComponentsInChildren<PlaneHole>().empty());
}
