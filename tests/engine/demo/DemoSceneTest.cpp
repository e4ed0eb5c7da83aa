/*
 * Plays scripted touches against the Demo scene and checks the popup after each stretch of frames.
 * A tap on the open button makes Demo activate the popup, whose list then asks DemoPopup for its
 * rows. A tap on the close button only starts the closing animation, and the popup is switched off
 * when that state is left. Log lines are gathered from before the engine starts until after it is
 * gone, and there must be none.
 */
#include <gmock/gmock.h>

#include "LogLines.h"
#include "ShippedData.h"
#include "engine/StandardParts.h"
#include "engine/animation/Animator.h"
#include "engine/core/ComponentClasses.h"
#include "engine/core/Engine.h"
#include "engine/core/Scenes.h"
#include "engine/graphics/Graphics.h"
#include "engine/platform/Input.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/RecyclingList.h"

namespace {

/// A popup with a long list, opened and closed by its animator.
class DemoPopup : public Component, public RecyclingListSource {
 public:
  static constexpr const char* ClassName = "DemoPopup";
  Handle<::Animator> Animator;
  Handle<RecyclingList> List;
  Handle<Button> CloseButton;
  std::shared_ptr<ObjectTemplate> Row;
  std::vector<std::string> Exits;

  void Describe(Fields& fields) override {
    fields("Animator", Animator, FieldRule::Required);
    fields("List", List, FieldRule::Required);
    fields("CloseButton", CloseButton, FieldRule::Required);
    fields("Row", Row, FieldRule::Required);
  }
  // Far more rows than fit on the screen, so the test can tell whether cells are made only for
  // those in sight.
  int GetNumberOfCells(RecyclingList&) override { return 1000; }
  float GetCellViewSize(RecyclingList& list, int) override { return list.HeightOf(Row); }
  // The label is written on each call, so a cell shows the right row whatever text it held before.
  // Row numbers start at 1: index 0 reads "Scoop number 1".
  ListCell* GetCellView(RecyclingList& list, int dataIndex, int) override {
    ListCell* cell = list.TakeCell(Row);
    cell->Object().Find("Text")->GetComponent<Label>()->Text = fmt::format("Scoop number {}", dataIndex + 1);
    return cell;
  }

 protected:
  void OnCreate() override {
    CloseButton->Clicked.ListenForever([this] { Animator->Play("PopUp_Pullup"); });
    Animator->StateExit.ListenForever([this](int state) {
      // States are told apart by the hash of their name. Leaving a state other than PopUp_Pullup
      // counts as "opened".
      const bool isClosed = state == Animator::Hash("PopUp_Pullup");
      Exits.push_back(isClosed ? "closed" : "opened");
      if (isClosed) Object().SetActive(false);
    });
    // The source is set here, ahead of the reload in OnFirstFrame, which needs it to learn the
    // number and size of the rows.
    List->SetSource(this);
  }
  void OnFirstFrame() override { List->ReloadData(); }
};

/// Opens the popup and changes the character's skin.
class Demo : public Component {
 public:
  static constexpr const char* ClassName = "Demo";
  Handle<Button> OpenButton;
  Handle<EngineObject> Popup;
  Handle<SkeletonRenderer> Walker;

  void Describe(Fields& fields) override {
    fields("OpenButton", OpenButton, FieldRule::Required);
    fields("Popup", Popup, FieldRule::Required);
    fields("Walker", Walker, FieldRule::Required);
  }

 protected:
  void OnCreate() override {
    OpenButton->Clicked.ListenForever([this] {
      Popup->SetActive(true);
      Walker->GetSkeleton()->SetSkin("cat");
    });
  }
};

TEST(DemoScene, APopupALongListAndAWalkerAnswerToTouches) {
  const auto errors = std::make_shared<LogLines>();
  LogControl::AddTarget(errors);
  EngineOptions options = WithShippedData(1 / 60.0f);
  options.ExtraDataFolders = {GAME_SOURCE_FOLDER "/tests/data"};
  {
    // The block ends the engine's life before the log target is removed, so messages from shutting
    // down count as well.
    Engine engine(options);
    AddStandardParts(engine);
    engine.GetClasses().Add<DemoPopup>();
    engine.GetClasses().Add<Demo>();
    ASSERT_TRUE(engine.GetScenes().Load("Demo"));
    auto* popup = engine.FindComponent<DemoPopup>(true);
    ASSERT_TRUE(popup);
    const auto picture = [&](const char* name) {
      // Pictures are written only if the environment names a folder for them; otherwise this does
      // nothing.
      if (const char* folder = std::getenv("DEMO_PICTURES")) {
        engine.GetService<Graphics>()->SaveScreenshot(fmt::format("{}/{}.png", folder, name));
      }
    };

    // The leading numbers match the runs below: the first tap falls within the first 50 frames,
    // the swipe from 60 to 68 within the next 100, and the tap at 160 within the last 50.
    engine.GetInput().Play(
        "10 began 390 900\n14 ended 390 900\n"
        // An upward swipe over the list.
        "60 began 270 600\n62 moved 270 560\n64 moved 270 480\n66 moved 270 400\n68 ended 270 380\n"
        "160 began 270 702\n164 ended 270 702\n");
    engine.Run(50);
    EXPECT_TRUE(popup->Object().IsActive());
    EXPECT_THAT(popup->Exits, testing::ElementsAre("opened"));
    picture("open");
    engine.Run(100);
    picture("scrolled");
    const auto rows = popup->List->ActiveCells();
    ASSERT_FALSE(rows.empty());
    EXPECT_LT(rows.size(), 12u) << "only the rows in sight exist";
    // An index above 1 in the first cell shows that the swipe has moved at least two rows out of
    // the list.
    EXPECT_GT(rows.front()->DataIndex, 1);
    engine.Run(50);
    EXPECT_FALSE(popup->Object().IsActive());
    EXPECT_THAT(popup->Exits, testing::ElementsAre("opened", "closed"));
    picture("closed");
    EXPECT_GT(engine.GetService<Graphics>()->LastFrame().Batches().size(), 0u);
  }
  LogControl::RemoveTarget(errors);
  EXPECT_THAT(errors->Lines, testing::IsEmpty());
}

}  // namespace
