#include "level/match3/board/MatchThreeSquareLayout.h"
#include "level/view/BoardScreen.h"
#include "level/view/content/SpineAnimationCellElementContent.h"

using testing::ElementsAre;
using Animation = ElementAnimationOptions;

namespace {

/// One view with a red piece, off the board.
class ElementAnimation : public BoardScreen {
 protected:
  ElementAnimation() {
    const auto factory = std::make_shared<KQBoardFactory>();
    const auto layout = factory->MakeBaseBoardLayout(KQBoardFactory::GetDefaultSize());
    Element = layout->MakeFromSet(ElementSet::MakeFromKey("element_cell_tile!match_RED"));
    View = dynamic_cast<KQCellElementView*>(Board->MakeElementView(*Element, true));
    View->ApplyAttributes(Element, *Board, false);
    const auto note = View->SpineAdapter->OnAnimationStart;
    View->SpineAdapter->OnAnimationStart = [this, note](const SpineAnimationIdPtr& id) {
      Played.push_back(id->EnumId);
      note(id);
    };
    View->AddPersistantAnimation(Animation::Idle, true);
    Run(0.1f);
    Played.clear();
  }
  void Request(Animation animation) {
    const std::string name = EnumNames<Animation>::Names[static_cast<int>(animation)];
    View->QueueAnimation(animation, [this, name] { Completed.push_back(name); });
  }

  CellElementPtr Element;
  KQCellElementView* View = nullptr;
  std::vector<std::string> Played, Completed;
};

TEST_F(ElementAnimation, GivesWayQueuesOrDropsByItsRules) {
  Request(Animation::Activate);
  Request(Animation::Wave);
  Request(Animation::HopBig);
  Request(Animation::HopSmall);
  Run(3);
  EXPECT_THAT(Played, ElementsAre("Activate", "Wave", "HopSmall", "Idle"));
  EXPECT_THAT(Completed, ElementsAre("Activate", "Wave", "HopSmall"));
}

TEST_F(ElementAnimation, ASelectedPieceHoldsItsPoseUntilItIsReleased) {
  View->DoFirstWithPauseUntilSecondSpineAnimation(Animation::Select, Animation::Release);
  Run(1);
  Request(Animation::Wave);
  Run(1);
  Request(Animation::Release);
  Run(1);
  EXPECT_THAT(Played, ElementsAre("Select", "Release", "Idle"));
}

/// The request is dropped, yet the piece is gone from the board and must not stay on the screen.
TEST_F(ElementAnimation, ASelectedPieceCanStillBeDestroyed) {
  View->DoFirstWithPauseUntilSecondSpineAnimation(Animation::Select, Animation::Release);
  Run(1);
  View->DestroyAnimation(Element, 0.1f);
  Run(1);
  EXPECT_FALSE(View->Object().IsActive());
}

TEST_F(ElementAnimation, EveryElementOfTheGameHasItsRigSkinAndLook) {
  auto* content = ContentAccessor::Instance()->GetContent<SpineAnimationCellElementContent>();
  const KQBoardFactory factory;
  const auto layout = factory.MakeBaseBoardLayout(KQBoardFactory::GetDefaultSize());
  for (const CellElementPtr& element :
       factory.ElementFactory->GetAllElementsWithPrefixElementId("element_cell")) {
    if (element->ElementId.find("generator") != std::string::npos ||
        element->ElementId.find("routing") != std::string::npos) {
      continue;
    }
    // Never seen: it is exchanged before a fall is shown.
    if (element->ElementId == "element_cell_blank") continue;
    // Plain pictures.
    if (element->ElementId == "element_cell_conveyor" || element->ElementId == "element_cell_milk") {
      continue;
    }
    SCOPED_TRACE(ElementOption(*element).GetKey());
    const auto information = content->GetInfoForElement(*element);
    ASSERT_TRUE(information);
    const auto rig = content->GetRigById(information->Identifier.AssetIdentifier);
    ASSERT_TRUE(rig);
    EXPECT_TRUE(rig->HasSkin(information->Identifier.SkinIdentifier))
        << information->Identifier.SkinIdentifier;
    const SpineInformationTranslator names(information);
    const auto layers = names.GetAvailableStateEnumNames();
    for (const auto& [animation, name] : information->AnimationSet.AnimationNames) {
      const std::vector<std::string> states = layers.empty() ? layers : std::vector{layers.front()};
      EXPECT_TRUE(rig->FindAnimation(names.GetSpineAnimationNameFromEligibleData(animation, states, false)))
          << name;
    }
  }
}

}  // namespace
