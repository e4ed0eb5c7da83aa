/*
 * Tests the animations of elements in two ways: how requests to one view queue up or drop out, and
 * whether the rigs contain what the game asks for. The fixture makes the view of a single piece
 * and records the animations that start and the requests that complete, which the tests compare
 * after letting time pass. The last test collects the names asked of each rig from the elements,
 * their state transitions and the zones. It then compares in both directions, so that no name is
 * missing from a rig and no drawn animation is left unplayed.
 */
#include "engine/skeleton/SkeletonData.h"
#include "level/engine/board/SquareLayout.h"
#include "level/match3/board/GeneratorLayer.h"
#include "level/match3/board/MatchThreeSquareLayout.h"
#include "level/match3/elements/LayeredObstacles.h"
#include "level/match3/elements/RoutingElement.h"
#include "level/match3/elements/Tile.h"
#include "level/match3/powerups/Powerup.h"
#include "level/rules/difficulty/BlankDynamicElement.h"
#include "level/rules/elements/Box.h"
#include "level/rules/elements/GatherCollector.h"
#include "level/rules/elements/HarvestCollector.h"
#include "level/rules/obstacles/ColorEnergizer.h"
#include "level/rules/obstacles/ConveyorSection.h"
#include "level/rules/obstacles/ElementDispenser.h"
#include "level/rules/obstacles/ElementFarm.h"
#include "level/rules/obstacles/FlipperObstacle.h"
#include "level/rules/obstacles/FrostSpread.h"
#include "level/rules/obstacles/LineClearCannon.h"
#include "level/rules/obstacles/LockObstacle.h"
#include "level/view/BoardScreen.h"
#include "level/view/board/ZoneViewExtension.h"
#include "level/view/content/SpineAnimationCellElementContent.h"

using testing::ElementsAre;
using Animation = ElementAnimationOptions;

namespace {

/// The view of a single red piece, outside the board.
class ElementAnimation : public BoardScreen {
 protected:
  ElementAnimation() {
    const auto factory = std::make_shared<KQBoardFactory>();
    const auto layout = factory->MakeBaseBoardLayout(KQBoardFactory::GetDefaultSize());
    // The element comes from a separate layout, so it stands in no cell of the board, while its
    // view is made by the board as usual.
    Element = layout->MakeFromSet(ElementSet::MakeFromKey("element_cell_tile!match_RED"));
    View = dynamic_cast<KQCellElementView*>(Board->MakeElementView(*Element, true));
    View->ApplyAttributes(Element, *Board, false);
    // The earlier callback is kept and called from the new one. Replacing it outright would cut
    // off whatever was already listening for the start.
    const auto note = View->SpineAdapter->OnAnimationStart;
    View->SpineAdapter->OnAnimationStart = [this, note](const SpineAnimationIdPtr& id) {
      Played.push_back(id->EnumId);
      note(id);
    };
    // Idle is what the view returns to when no request is left, which is why it ends the lists
    // expected below.
    View->AddPersistantAnimation(Animation::Idle, true);
    Run(0.1f);
    // Forgets the first start of Idle, so that a test sees only what follows its own requests.
    Played.clear();
  }
  void Request(Animation animation) {
    // The value of the enum is the index of its name.
    const std::string name = EnumNames<Animation>::Names[static_cast<int>(animation)];
    // The name is captured by value, because the callback runs in a later frame, when the local is
    // gone.
    View->QueueAnimation(animation, [this, name] { Completed.push_back(name); });
  }

  CellElementPtr Element;
  KQCellElementView* View = nullptr;
  std::vector<std::string> Played, Completed;
};

TEST_F(ElementAnimation, GivesWayQueuesOrDropsByItsRules) {
  // Activate starts at once and Wave waits behind it. HopBig is dropped in favour of HopSmall,
  // which was requested later.
  Request(Animation::Activate);
  Request(Animation::Wave);
  Request(Animation::HopBig);
  Request(Animation::HopSmall);
  Run(3);
  EXPECT_THAT(Played, ElementsAre("Activate", "Wave", "HopSmall", "Idle"));
  // HopBig is missing here too: the callback of a dropped request isn't called.
  EXPECT_THAT(Completed, ElementsAre("Activate", "Wave", "HopSmall"));
}

TEST_F(ElementAnimation, ASelectedPieceHoldsItsPoseUntilItIsReleased) {
  // Select holds its pose until Release, so Idle doesn't return in between.
  View->DoFirstWithPauseUntilSecondSpineAnimation(Animation::Select, Animation::Release);
  Run(1);
  // Dropped and not kept for later, or it would show up after Release.
  Request(Animation::Wave);
  Run(1);
  Request(Animation::Release);
  Run(1);
  EXPECT_THAT(Played, ElementsAre("Select", "Release", "Idle"));
}

/// The held pose of a selected piece blocks its destruction animation, but the piece must still disappear
/// from the screen.
TEST_F(ElementAnimation, ASelectedPieceCanStillBeDestroyed) {
  View->DoFirstWithPauseUntilSecondSpineAnimation(Animation::Select, Animation::Release);
  Run(1);
  View->DestroyAnimation(Element, 0.1f);
  Run(1);
  // Inactive means gone from the screen; the object itself can still be asked.
  EXPECT_FALSE(View->Object().IsActive());
}

// The functions from here on tell which elements have an animation. The table below stores them as
// plain function pointers, so they share one signature and can't capture anything.
bool IsPiece(const CellElement& element) {
  return As<Tile>(&element) || As<Powerup>(&element);
}
// Goes by the layer and not by the class, so a new element on the main layer is included without a
// change here.
bool IsOnTheBoard(const CellElement& element) {
  return element.IsOnLayerKind(MainLayer::ClassKind);
}
// This list and the next go by class, so another element with such an animation has to be entered
// by hand.
bool IsThrown(const CellElement& element) {
  return As<Rock>(&element) || As<EncaseObstacle>(&element) || As<LockObstacle>(&element) ||
         As<FrostSpread>(&element);
}
bool IsDelivered(const CellElement& element) {
  return As<Tile>(&element) || As<Powerup>(&element) || As<Box>(&element) ||
         As<UnderlayCollectable>(&element) || As<GatherTarget>(&element) || As<HarvestCollector>(&element) ||
         As<LineClearCannon>(&element);
}
template <class... T>
bool IsA(const CellElement& element) {
  // True if the element is of at least one of the classes; the fold stops at the first that fits.
  return (As<T>(&element) || ...);
}
template <class T>
bool Can(const CellElement& element) {
  return element.HasTag<T>();
}

/// The animations that the game requests, with the elements that have them.
const std::pair<Animation, bool (*)(const CellElement&)> Asked[] = {
    {Animation::Idle, [](const CellElement&) { return true; }},
    {Animation::Clear, Can<ClearableTag>},
    {Animation::Clear, IsA<FrostHint, HarvestZone>},
    {Animation::Wave, IsOnTheBoard},
    {Animation::HopBig, IsOnTheBoard},
    {Animation::HopBig, IsA<FlipperObstacle, UnderlayCollectable>},
    {Animation::HopSmall, IsOnTheBoard},
    {Animation::HopUp, IsPiece},
    {Animation::HopAffected, IsThrown},
    {Animation::Cascade, Can<CascadableTag>},
    {Animation::Select, Can<TouchableTag>},
    {Animation::Release, Can<TouchableTag>},
    {Animation::Sleep, IsPiece},
    {Animation::ShuffleOut, IsPiece},
    {Animation::ShuffleIn, IsPiece},
    {Animation::Glow, IsPiece},
    {Animation::FormVariant, IsPiece},
    {Animation::Delivery, IsDelivered},
    {Animation::Form, IsA<Powerup, FrostHint>},
    {Animation::Combo, IsA<Powerup>},
    {Animation::ActivateVariant, IsA<Powerup>},
    {Animation::Activate, IsA<Powerup, GatherCollector, HarvestCollector, ElementDispenser, ElementFarm,
                              LineClearCannon, ColorEnergizer>},
    {Animation::Exit, IsA<HarvestCollector>},
    {Animation::Waiting, IsA<LineClearCannon>},
    {Animation::FlipperFullToEmpty, IsA<FlipperObstacle>},
    {Animation::FlipperEmptyToFull, IsA<FlipperObstacle>},
};

/// All names that the game looks up in the rig for an animation of an element, in any of its states.
std::set<std::string> NamesInRig(const SpineInformationTranslator& names, const std::string& animation) {
  std::set<std::string> found;
  // Without data for the animation no states are tried, and only the name without a state is
  // looked up.
  const SpineAnimationData* data = names.Information->AnimationSet.GetData(animation);
  const auto add = [&](const std::vector<std::string>& states) {
    found.insert(names.GetSpineAnimationNameFromEligibleData(animation, states, false));
  };
  if (data && data->StatesData) {
    // Each state is looked up alone, as the name can depend on it. The set merges states that lead
    // to the same name.
    for (const std::string& state : data->StatesData->EnabledStates) add({state});
  }
  // Two or more different names mean that each state has its own animation, so the name without a
  // state isn't needed. If the states give "a" and "b", these two are the result; if both give
  // "a", the lookup without a state is added.
  const bool isLayered = found.size() > 1;
  if (!isLayered) add({});
  return found;
}

TEST_F(ElementAnimation, RequestedAndDrawnAnimationsMatch) {
  auto* content = ContentAccessor::Instance()->GetContent<SpineAnimationCellElementContent>();
  const KQBoardFactory factory;
  const auto layout = factory.MakeBaseBoardLayout(KQBoardFactory::GetDefaultSize());
  // What is played of each rig, collected by element and zone and read in the last loop.
  std::map<std::string, std::set<std::string>> playedByRig;
  for (const CellElementPtr& element :
       factory.ElementFactory->GetAllElementsWithPrefixElementId("element_cell")) {
    // These elements are never visible: generators, placeholders, and elements that are replaced before a
    // fall is shown.
    if (element->ElementId.find("generator") != std::string::npos ||
        IsA<RoutingElement, BlankDynamicElement>(*element))
      continue;
    // These are static pictures.
    if (IsA<ConveyorSection, FarmItem>(*element)) continue;
    // Puts the element's key into every failure message of this round.
    SCOPED_TRACE(ElementOption(*element).GetKey());
    const auto information = content->GetInfoForElement(*element);
    // Ends the test, since everything below needs the information.
    if (!information) FAIL() << "the element has no link in Elements.json";
    const SpineRigIdentifier& id = information->Identifier;
    const auto rig = content->GetRigById(id.AssetIdentifier);
    ASSERT_TRUE(rig);
    EXPECT_TRUE(rig->HasSkin(id.SkinIdentifier)) << id.SkinIdentifier;
    const SpineInformationTranslator names(information);
    for (const auto& [animation, isAskedOf] : Asked) {
      // An animation can have several entries, as Clear and HopBig do; an element needs to fit
      // only one of them.
      if (!isAskedOf(*element)) continue;
      const std::string name = EnumNames<Animation>::Names[static_cast<int>(animation)];
      for (const std::string& inRig : NamesInRig(names, name)) {
        EXPECT_TRUE(rig->FindAnimation(inRig)) << name << " is to be \"" << inRig << "\"";
        playedByRig[id.AssetIdentifier].insert(inRig);
      }
    }
    // Transitions between states aren't in the table of requests. Without this step the last loop
    // would report them as played by nobody.
    for (const SpineTransition& transition : names.MakeTransitions(AnimationEnum::Of<ElementStateOptions>()))
      playedByRig[id.AssetIdentifier].insert(transition.TransitionAnimation->SpineId);
  }
  // Zones play animations that are named after their shape.
  constexpr int sides[] = {SquareDirection::Top, SquareDirection::Right, SquareDirection::Bottom,
                           SquareDirection::Left};
  // Each set is one choice out of the four sides, with a bit for each side. Set 5 has bits 0 and
  // 2, which are Top and Bottom; set 0 has no borders at all.
  for (unsigned set = 0; set < 16; ++set) {
    std::vector<int> borders;
    for (unsigned side = 0; side < 4; ++side) {
      // The shift binds more tightly than the mask, so this tests the bit of the side.
      if (set >> side & 1) borders.push_back(sides[side]);
    }
    // The shape's name comes from the view extension itself, so this test needs no knowledge of
    // how sides are ordered in it.
    const std::string shape = ZoneViewExtension::GetLocationString(borders);
    for (const char* zone : {"frost", "honey"}) playedByRig[zone].insert({shape, "form_" + shape});
  }
  // The opposite direction: everything drawn in a rig must have been collected above. Rigs without
  // any entry aren't visited.
  for (const auto& [name, played] : playedByRig) {
    for (const SkeletonAnimation& drawn : content->GetRigById(name)->Animations)
      EXPECT_TRUE(played.contains(drawn.Name)) << "nobody plays " << drawn.Name << " of the rig " << name;
  }
}

}  // namespace
