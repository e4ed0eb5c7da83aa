#include <gmock/gmock.h>

#include "engine/EngineFixture.h"
#include "engine/core/ComponentClasses.h"
#include "engine/core/Scenes.h"
#include "engine/widgets/Canvas.h"
#include "presentation/PresentationComponents.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/scenes/BaseSceneContentLoader.h"

using testing::ElementsAre;

namespace {

class PopupScene : public BaseSceneContentLoader {
 public:
  const char* GetClassName() const override { return "PopupScene"; }
};

/// Frames of 0.1 s; popups take 0.2 s to close.
class PopupsTest : public EngineTest {
 protected:
  PopupsTest() {
    UserInterface::Install(*Game);
    AddPresentationComponents(Game->GetClasses());
    Write("animators/window.json", R"({"Default": "PopUp_Dropdown", "States": [
      {"Name": "PopUp_Dropdown", "Length": 0.2}, {"Name": "PopUp_Pullup", "Length": 0.2}]})");
    Write(
        "templates/window.json",
        R"({"Rect": {}, "Components": {"Animator": {"Data": "window"}, "Popup": {"PopupAnimator": {"Animate": "."}}}})");
    Write("templates/behind.json",
          R"({"Use": "window", "Components": {"Popup": {"AllowsDisplayBehindOtherPopups": true}}})");
    Write("templates/popups.json", R"({"Components": {"PrefabContentPack": {"Prefabs": [
      {"Path": "P1", "Prefab": "window"}, {"Path": "P2", "Prefab": "window"}, {"Path": "P3", "Prefab": "window"},
      {"Path": "P4", "Prefab": "window"}, {"Path": "Kept", "Prefab": "window", "AllowReuseOfAsset": true},
      {"Path": "Behind", "Prefab": "behind"}]}}})");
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
  ~PopupsTest() override { EXPECT_THAT(Log->Lines, testing::IsEmpty()); }

  Popup* Show(const char* key, bool immediate) {
    return Layer->ShowPopup(Layer->MakePopupPrefab(key), immediate);
  }
  std::string Shown() { return Layer->GetActivePopup() ? Layer->GetActivePopup()->Identifier : "none"; }
  /// What shows after closing the shown one, again and again.
  std::vector<std::string> CloseAll() {
    std::vector<std::string> shown;
    while (Popup* popup = Layer->GetActivePopup()) {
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
  EXPECT_EQ(Layer->Object().GetComponentsInChildren<Popup>().size(), 1u) << "the others are hidden";

  std::vector<std::string> shown;
  while (Layer->GetActivePopup()) {
    EXPECT_FLOAT_EQ(Layer->Dimmer->Plane->Color.A, 128 / 255.0f);
    shown.push_back(Shown());
    Layer->GetActivePopup()->Close();
    Game->Run(6);
  }
  EXPECT_THAT(shown, ElementsAre("P4", "P2", "P1", "P3"));
  EXPECT_FALSE(Layer->Dimmer->Plane->Object().IsActive());
  EXPECT_TRUE(Layer->Object().GetComponentsInChildren<Popup>(true).empty());
}

TEST_F(PopupsTest, ABlockedLayerKeepsRequestsForLater) {
  Show("P4", true);
  Layer->Block();
  EXPECT_EQ(Shown(), "none");
  Show("P1", true);
  Show("P2", false);
  Popup* unwanted = Show("P3", true);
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
  Game->Run(1);
  ASSERT_TRUE(first->IsClosing);
  second->Close();
  Game->Run(6);
  EXPECT_EQ(Shown(), "P1");
  EXPECT_TRUE(first->Object().IsActive() && !first->IsClosing && !first->IsOpening);
  first->Close();
  Game->Run(6);

  Popup* kept = Show("Kept", true);
  Game->Run(6);
  kept->Close();
  Game->Run(1);
  EXPECT_EQ(Show("Kept", true), kept);
  Game->Run(6);
  EXPECT_TRUE(kept->Object().IsActive() && !kept->IsClosing);
  EXPECT_THAT(CloseAll(), ElementsAre("Kept"));
}

TEST_F(PopupsTest, OneThatAllowsItStaysInSightBehindTheDimmer) {
  Popup* behind = Show("Behind", true);
  int opened = 0;
  behind->OnOpenCompletion.ListenForever([&] { ++opened; });
  Game->Run(6);
  Popup* front = Show("P1", true);
  Game->Run(6);
  EXPECT_TRUE(behind->Object().IsActive());
  EXPECT_LT(behind->Object().SiblingIndex(), Layer->Dimmer->Object().SiblingIndex());
  EXPECT_LT(Layer->Dimmer->Object().SiblingIndex(), front->Object().SiblingIndex());
  EXPECT_THAT(CloseAll(), ElementsAre("P1", "Behind"));
  EXPECT_EQ(opened, 1);
}
