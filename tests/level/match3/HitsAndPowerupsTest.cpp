/*
 * Draws small match-three boards as text, plays hits, matches, swaps, formations and boosters on
 * them, and compares the text and the update packages that come out. HitPlay joins a TextBoard to
 * a session that works on the same board. A test first puts events or formations into the
 * communicators, and Play.Start() then lets the mechanic sequence work them off. Bomb launches are
 * counted in a static map that each new HitPlay empties, so counts have to be checked before
 * another HitPlay is made.
 */
#include <gmock/gmock.h>

#include "level/PlayLevel.h"
#include "level/TextBoard.h"
#include "level/engine/session/EventCommunicator.h"
#include "level/engine/session/ReactToEventMechanic.h"
#include "level/engine/session/TestSession.h"
#include "level/match3/GameTiers.h"
#include "level/match3/NoScore.h"
#include "level/match3/hits/CrushMechanic.h"
#include "level/match3/hits/ElementFormation.h"
#include "level/match3/hits/FormElementMechanic.h"
#include "level/match3/hits/HitEvent.h"
#include "level/match3/hits/PlacementRulesBoardElement.h"
#include "level/match3/input/SwapInputWorker.h"
#include "level/match3/input/SwapLevelValidationWorker.h"
#include "level/match3/matching/MatchLoopingEvent.h"
#include "level/match3/powerups/PowerupCommunicator.h"
#include "level/match3/powerups/PowerupCreatorBooster.h"

namespace {

using testing::ElementsAre;
using Lines = std::vector<std::string>;

/// Powerup whose effect only counts its activations.
class Bomb : public Powerup {
 public:
  CELL_ELEMENT(Bomb, Powerup)
  Bomb() { AppendId("bomb"); }
  void DoLaunchEffect(const LaunchableItemInformation& info, LevelSequence*,
                      LevelCommunicationAccessor&) override {
    ++LaunchesAt[info.LaunchedLocation->GetPosition()];
  }
  // Static, so the counts outlive the bombs, which leave the board when they are used up.
  static inline OrderedMap<CellPosition, int> LaunchesAt;
};

class Blast : public ILaunchable {
 public:
  void DoLaunchEffect(const LaunchableItemInformation&, LevelSequence*,
                      LevelCommunicationAccessor&) override {
    ++Launches;
  }
  int Launches = 0;
};

/// A board in a session that runs events, clears and formations until none is left.
struct HitPlay : TextBoard {
  explicit HitPlay(const Lines& rows) : TextBoard(rows, MakeFactory()), Play(MakeSession()) {
    Bomb::LaunchesAt.Clear();
  }

  // Static because it runs as an argument of the base constructor, when no HitPlay members exist
  // yet.
  static std::shared_ptr<MatchThreeBoardFactory> MakeFactory() {
    auto factory = std::make_shared<TextBoardFactory>();
    factory->ElementFactory->AddWithConfig<Bomb>({std::make_shared<MatchableConfiguration>(Lines{"R", "G"})});
    return factory;
  }
  std::shared_ptr<LevelSession> MakeSession() {
    return TestSession::Make([this](TestSession& session) {
      // Sharing the module makes the mechanics change the very board that Rows() and At() read.
      session.AddCommunicator<MatchThreeBoardCommunicator>()->ReplaceModule(Board.GetModule());
      session.AddCommunicator<EventCommunicator>();
      session.AddCommunicator<ScoreCommunicator>()->AddModule(std::make_shared<NoScore>());
      session.AddCommunicator<PowerupCommunicator>()->Creator = &Board.Layout();
      session.AddCommunicator<MatchCommunicator>();
      session.AddWorker<SwapInputWorker>();
      session.AddWorker<SwapLevelValidationWorker>();
      Sequence = std::make_shared<LevelMechanicSequence>();
      // These two settings start the list again after a mechanic has done something and end the
      // run after a pass in which none did. Clears therefore come before further events, and
      // events before formations.
      Sequence->ExitCondition = SequenceExitCondition::OnUnsuccessfulLoop;
      Sequence->IterationMode = SequenceIterationMode::BreakOnFirstSuccess;
      Sequence->AddMechanic<CrushMechanic>();
      Sequence->AddMechanic<ReactToEventMechanic>();
      Sequence->AddMechanic<FormElementMechanic>();
      session.AddSequence(Sequence);
    });
  }
  EventCommunicator& Events() { return *Play.Session->GetCommunicator<EventCommunicator>(); }
  MatchThreeBoardCommunicator& Rules() {
    return *Play.Session->GetCommunicator<MatchThreeBoardCommunicator>();
  }
  // The tile has to leave first to free the cell for the bomb. The static cast relies on
  // MakeFactory having registered Bomb, the class behind this id.
  Bomb& PutBomb(int row, int column) {
    At(row, column).RemoveElement<Tile>();
    return static_cast<Bomb&>(Put(row, column, "element_cell_powerup_bomb"));
  }
  // Only queues the hit; nothing changes on the board until Play.Start(). Two calls in a row
  // therefore leave two hits waiting for one piece.
  void Hit(int row, int column) {
    HitEvent::SendThroughHitEvent(Events(), &At(row, column), nullptr, nullptr, "");
  }
  /// Positions of all hits of this type, including those that were already handled.
  std::vector<std::string> Hits(HitType type) {
    std::vector<std::string> hits;
    for (const auto& event : Events().AllEvents) {
      const auto* hit = As<HitEvent>(event.get());
      if (hit && hit->HitType == type) hits.push_back(hit->Cell->GetPosition().ToString());
    }
    return hits;
  }

  // Must stay declared before Play. MakeSession sets it while Play is being initialised, and a
  // later declaration would let its own default initialisation reset it to null.
  std::shared_ptr<LevelMechanicSequence> Sequence;
  PlayLevel Play;
};

TEST(MatchHits, AMatchHitsItsCellsAndThoseBesideThem) {
  // Rows count from the bottom line, so the bar of the T is row 2 and its stem is 1, 2 and 0, 2.
  HitPlay play({"GBGBG",  //
                "BGBGB",  //
                "GRRRG",  //
                "BGRGB",  //
                "GBRBG"});
  SearchOptions options;
  const auto matches = MakeGameTiers(play.Board.Layout())->SearchForMatches(play.Board.Layout(), options);
  ASSERT_EQ(matches.size(), 1u);
  EXPECT_EQ(matches[0]->CreationId, "pattern_t");
  EXPECT_EQ(matches[0]->Elements.size(), 5u);
  matches[0]->HandleEvent(play.Play.Session->GetCommunication(), play.Sequence.get());
  EXPECT_THAT(play.Hits(HitType::Through),
              testing::UnorderedElementsAre("2, 1", "2, 2", "2, 3", "1, 2", "0, 2"));
  EXPECT_THAT(
      play.Hits(HitType::Adjacent),
      testing::UnorderedElementsAre("3, 1", "1, 1", "2, 0", "3, 2", "3, 3", "1, 3", "2, 4", "0, 1", "0, 3"));
  std::vector<std::string> beside;
  // Neighbours come cell by cell in the order up, down, left, right, without matched cells and
  // repeats. 2, 1 gives 3, 1 then 1, 1 then 2, 0; cell 1, 1 also touches 1, 2 but isn't listed
  // again.
  for (const Cell* cell : MatchEvent::GetUniqueAdjacentNeighborsFromCells(
           {&play.At(2, 1), &play.At(2, 2), &play.At(2, 3), &play.At(1, 2), &play.At(0, 2)}, play.Board)) {
    beside.push_back(cell->GetPosition().ToString());
  }
  EXPECT_THAT(beside, ElementsAre("3, 1", "1, 1", "2, 0", "3, 2", "3, 3", "1, 3", "2, 4", "0, 1", "0, 3"));
  // Events 0 to 4 are the through hits of the five matched cells, so index 5 is the first adjacent
  // one.
  EXPECT_EQ(play.Events().AllEvents[5]->Id, "event_area_hit");
  EXPECT_EQ(As<HitEvent>(play.Events().AllEvents[5].get())->HitType, HitType::Adjacent);

  play.Play.Start();
  // The sequence has no mechanic that drops or refills pieces, so the holes stay. The tiles beside
  // the match took adjacent hits and remain.
  EXPECT_EQ(play.Rows(), (Lines{"GBGBG", "BGBGB", "G...G", "BG.GB", "GB.BG"}));
  EXPECT_EQ(play.Play.Take<ItemDeleteUpdatePackage>().size(), 5u);
}

TEST(MatchHits, ALayeredObstacleIsTransformedUntilItsLastLayer) {
  HitPlay play({"G#"});
  // Two layers need three hits: the first two each take a layer and give L, the third finds none
  // left and deletes the rock, giving D.
  play.At(0, 1).GetElement<Rock>()->GetExtension<LayeredElementExtension>()->AmountOfLayers = 2;
  for (int i = 0; i < 3; ++i) play.Hit(0, 1);
  play.Play.Start();
  std::string order;
  for (const auto& tree : play.Play.TakePackages()) {
    for (const auto& package : SessionResponder::GetAllIndividualPackages(tree)) {
      if (const auto* change = As<TransformElementUpdatePackage>(package.get()))
        order += change->IsALayerChange ? "L" : "T";
      if (As<ItemDeleteUpdatePackage>(package.get())) order += "D";
    }
  }
  EXPECT_EQ(order, "LLD");
  EXPECT_EQ(play.Rows(), Lines{"G."});
}

TEST(Formations, TakeFreeCellsReplaceWhenAllowedAndWaitInPowerups) {
  HitPlay play({".GGG"});
  play.PutBomb(0, 3);
  const auto form = [&](int column, const std::string& color, bool allowsDestruction) {
    auto formation = std::make_shared<ElementFormation>();
    formation->Element = play.Board.Layout().Make("element_cell_tile");
    formation->Element->GetTag<MatchableTag>()->ChangeMatchIdentifierTo(color);
    formation->LocationToForm = &play.At(0, column);
    formation->AllowDestructionOfExistingElement = allowsDestruction;
    formation->IsHitOnFormation = column == 1;
    play.Rules().AddFormation(formation);
  };
  form(0, "R", false);
  form(1, "R", true);
  form(2, "R", false);
  form(3, "R", false);
  form(3, "Y", false);
  play.Play.Start();
  // The second piece is hit as soon as it is formed. The third can't replace the existing piece. The fourth
  // waits inside the powerup.
  EXPECT_EQ(play.Rows(), Lines{"R.G?"});
  // One package for each of the five formations, so the refused one at column 2 and both pieces
  // given to the bomb are reported too.
  EXPECT_EQ(play.Play.Take<FormElementUpdatePackage>().size(), 5u);

  HitPlay later({"GG"});
  Bomb& bomb = later.PutBomb(0, 0);
  ASSERT_TRUE(bomb.AddElementWaitingForFormation(later.Board.Layout().Make("element_cell_rock")));
  later.Hit(0, 0);
  later.Play.Start();
  EXPECT_EQ(later.Rows(), Lines{"#G"});
}

TEST(Powerups, LaunchWhenHitSwappedOrCombined) {
  {
    HitPlay play({"GGG"});
    Bomb& bomb = play.PutBomb(0, 1);
    // With two launches left the first hit doesn't remove the bomb, so the second still finds it
    // there. The ? in the row shows that the second hit didn't remove it either.
    bomb.NumberOfLaunchesLeft = 2;
    play.Hit(0, 1);
    play.Hit(0, 1);
    play.Play.Start();
    EXPECT_EQ(Bomb::LaunchesAt.Get({0, 1}), 1) << "a powerup that was launched is blocked";
    EXPECT_EQ(play.Rows(), Lines{"G?G"});
  }
  {
    HitPlay play({"GGG"});
    auto swap = std::make_shared<PowerSwapEvent>();
    swap->TouchedElement = Share(play.PutBomb(0, 1).GetTag<TouchableTag>());
    swap->SecondaryElement = Share(play.At(0, 2).GetActiveTag<TouchableTag>());
    play.Events().AddEvent(swap);
    play.Play.Start();
    EXPECT_EQ(Bomb::LaunchesAt.Get({0, 1}), 1);
    EXPECT_EQ(play.Rows(), Lines{"G.."}) << "the other piece is hit as well";
  }
  for (const bool hasEffect : {true, false}) {
    HitPlay play({"GGG"});
    const auto blast = std::make_shared<Blast>();
    auto& powerups = *play.Play.Session->GetCommunicator<PowerupCommunicator>();
    if (hasEffect) {
      powerups.AddComboEffect(Bomb::ClassKind, Bomb::ClassKind, blast);
      // A pair can have only one effect; registering it twice throws instead of replacing the
      // first.
      EXPECT_THROW(powerups.AddComboEffect(Bomb::ClassKind, Bomb::ClassKind, blast), std::invalid_argument);
    }
    Bomb& bomb = play.PutBomb(0, 0);
    // Both bombs vanish and each cell is hit once, with or without a registered effect. Only the
    // blast differs. The bombs' own effects stay out of a combination, so LaunchesAt remains
    // empty.
    play.Events().AddEvent(bomb.DoesControlSwapEffectWithElement(&play.At(0, 1), &play.PutBomb(0, 1)));
    play.Play.Start();
    EXPECT_EQ(blast->Launches, hasEffect ? 1 : 0);
    EXPECT_TRUE(Bomb::LaunchesAt.empty());
    EXPECT_EQ(play.Rows(), Lines{"..G"});
    EXPECT_THAT(play.Hits(HitType::Through), ElementsAre("0, 0", "0, 1"));
  }
}

TEST(Powerups, AreMadeByTheShapeOfAMatch) {
  HitPlay play({"RRRR"});
  auto& powerups = *play.Play.Session->GetCommunicator<PowerupCommunicator>();
  powerups.AddRule("pattern_line-4", std::make_shared<Bomb>());
  SearchOptions options;
  const auto matches = MakeGameTiers(play.Board.Layout())->SearchForMatches(play.Board.Layout(), options);
  const auto made = powerups.CreatePatternEffectResultFromMatch(*matches.at(0));
  ASSERT_TRUE(As<Bomb>(made.get()));
  EXPECT_EQ(As<Bomb>(made.get())->GetTag<MatchableTag>()->MatchIdentifier, "R");
  // No rule has this shape, and the result is then null rather than a default powerup.
  matches[0]->CreationId = "pattern_line-3";
  EXPECT_EQ(powerups.CreatePatternEffectResultFromMatch(*matches[0]), nullptr);
}

class BombBooster : public PowerupCreatorBooster {
 public:
  KIND(BombBooster, PowerupCreatorBooster)
  std::shared_ptr<Booster> Make() const override { return std::make_shared<BombBooster>(); }
  std::shared_ptr<Powerup> CreatePowerup(IElementCreator& creator) const override {
    return creator.Make<Bomb>();
  }
};

TEST(Powerups, BoostersPlaceThemWhereTheDesignerWants) {
  HitPlay play({"#GGG#"});
  auto& session = *play.Play.Session;
  const auto use = [&](Booster::Time time) {
    return std::make_shared<BombBooster>()->Use(time, nullptr, session.GetCommunication(),
                                                session.GetWorkers(), play.Sequence.get(), "");
  };
  auto rules = std::make_shared<PlacementRulesBoardElement>("pre-booster");
  EXPECT_EQ(rules->UniqueId, "element_board_placement-rules!pre-booster");
  rules->Ignored = {{0, 1}};
  // Groups are taken in order, and ignored cells are dropped even if a group names them. Column 1
  // goes, leaving 3 from the first group and 2 from the second; the cells without a rule, 0 and 4,
  // follow, which gives 3204.
  rules->Rules = {{{0, 1}, {0, 3}}, {{0, 2}}};
  std::vector<Cell*> cells = play.Board.Layout().GetAllCells();
  std::string order;
  for (const Cell* cell : rules->ArrangeCellsByRules(cells)) order += std::to_string(cell->GetPosition().B);
  EXPECT_EQ(order, "3204");

  play.Board.Layout().AddBoardElement(rules);
  EXPECT_FALSE(use(Booster::Time::Mid));
  // Before the level the booster places nothing yet; it leaves a replacement set with the
  // validation worker.
  EXPECT_TRUE(use(Booster::Time::Pre));
  const auto& sets = session.GetWorker<LevelMoveValidationWorker>()->ReplacementSets;
  ASSERT_EQ(sets.size(), 1u);
  EXPECT_EQ(sets[0].FindReplacement(play.Board.Layout(), {&play.At(0, 3)}).ChosenCell, &play.At(0, 2));

  // Post places at once: the first bomb lands on column 3, the second on column 2. The third call
  // fails because column 1 is ignored and columns 0 and 4 hold rocks.
  EXPECT_TRUE(use(Booster::Time::Post));
  EXPECT_EQ(play.Rows(), Lines{"#GG?#"});
  EXPECT_TRUE(use(Booster::Time::Post));
  EXPECT_FALSE(use(Booster::Time::Post)) << "only an ignored piece is left";
  EXPECT_EQ(play.Rows(), Lines{"#G??#"});
}

/// Adds a second sprout to the free cell on its right when the match loop is announced.
class Sprout : public MatchThreeElement {
 public:
  CELL_ELEMENT(Sprout, MatchThreeElement)
  Sprout() { AppendId("sprout"); }
  void LoadAllData() override {}
  bool CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor&,
                               LevelSequence*) override {
    return As<MatchLoopingEvent>(&boardEvent) != nullptr;
  }
  void ReactToMechanicEvent(const std::shared_ptr<BoardEvent>&, LevelCommunicationAccessor&,
                            LevelSequence*) override {
    Cell* next = BoardLinker->GetNeighborFromDirection(*ParentCell, SquareDirection::Right);
    if (next && !next->HasElementOnLayer<MainLayer>()) next->AddElement(BoardLinker->MakeOfKind(ClassKind));
  }
};

TEST(EventFacilitator, OffersTheEventOnlyToExistingElements) {
  HitPlay play({"...."});
  // Needed before Put, which makes the sprout by its id, and before MakeOfKind, which makes the
  // second one by kind.
  play.Factory->ElementFactory->Add<Sprout>();
  MatchLoopingEventTriggerMechanic mechanic;
  mechanic.AddToSession(*play.Play.Session);
  mechanic.AddToSequence(*play.Sequence);
  EXPECT_FALSE(mechanic.Act());
  play.Put(0, 0, "element_cell_sprout");
  EXPECT_TRUE(mechanic.Act());
  // The new sprout at column 1 could react as well, but isn't offered the event that made it.
  // Otherwise the row would fill up to the right edge.
  EXPECT_EQ(play.Rows(), Lines{"??.."});
}

}  // namespace
