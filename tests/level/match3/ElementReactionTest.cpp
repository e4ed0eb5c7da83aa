/*
 * Checks what a hit does to the elements on a cell: which ones it reaches, how layers peel off,
 * and what comes out of wrappers. HitBoard sends a hit through an event communicator and handles
 * it at once, so no session has to run. The tests then read the cell as text, the clears and
 * formations recorded by the board, and the packages queued on the sequence. The last test covers
 * a piece that occupies several cells.
 */
#include <gtest/gtest.h>

#include "level/TextBoard.h"
#include "level/engine/session/EventCommunicator.h"
#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/engine/session/LevelSequence.h"
#include "level/match3/cascade/GeneratorController.h"
#include "level/match3/elements/ContainedElementExtension.h"
#include "level/match3/elements/DirectionalExtension.h"
#include "level/match3/elements/OpaqueWrapper.h"
#include "level/match3/elements/RoutingElement.h"
#include "level/match3/hits/ElementFormation.h"
#include "level/match3/hits/HitEvent.h"

namespace {

/// Hits cells of a board and collects the packages.
struct HitBoard : TextBoard {
  explicit HitBoard(const std::vector<std::string>& rows,
                    std::shared_ptr<MatchThreeBoardFactory> factory = std::make_shared<TextBoardFactory>())
      : TextBoard(rows, std::move(factory)) {
    // This pointer shares ownership of nothing, so the accessor never deletes the board. The board
    // belongs to the base class and is destroyed after the members of this struct, so it outlives
    // the accessor.
    Communication.Add(std::shared_ptr<LevelCommunicator>(std::shared_ptr<void>(), &Board));
    Communication.AddComponent<EventCommunicator>();
    Sequence.PackageExportMode = SequencePackageExportMode::OnCompletionOfAllLoops;
  }
  // Queues the hit and handles the next event immediately, so the elements have reacted by the
  // time the call returns.
  void Hit(int row, int column, HitType type = HitType::Through) {
    auto& events = *Communication.GetCommunicator<EventCommunicator>();
    HitEvent::SendHitEvents(events, type, {&At(row, column)}, nullptr, nullptr, "");
    events.DequeueNextEvent()->HandleEvent(Communication, &Sequence);
  }
  /// The elements on the cell's layers, from bottom to top.
  std::string In(int row, int column) const {
    std::string text;
    for (const CellElement* element : At(row, column).GetElementsOrderByLayers()) {
      // Cuts the common prefix off the id and appends the variants, as in "tile:match_R
      // encase:layer_0". The cut goes by length alone, so it relies on ids that start with the
      // prefix.
      text += (text.empty() ? "" : " ") + element->ElementId.substr(std::string("element_cell_").size());
      for (const std::string& id : element->VariantIds) text += ":" + id;
    }
    return text;
  }

  LevelCommunicationAccessor Communication;
  LevelSequence Sequence;
};

/// A piece that occupies two by two cells.
class Crate : public MatchThreeElement {
 public:
  CELL_ELEMENT(Crate, MatchThreeElement)
  Crate() { AppendId("crate"); }
  void LoadAllData() override {
    auto* cells = AddExtension<MultiCellExtension>();
    // The routing element stands on the other cells of the crate, so a hit on one of those still
    // reaches the crate.
    cells->ExampleRoutingElement = std::make_shared<PhysicalRoutingElement>();
    AddExtension<ParallelDirectionalExtension>();
  }
  bool CanReactToMechanicEvent(const BoardEvent&, LevelCommunicationAccessor&, LevelSequence*) override {
    return true;
  }
  void ReactToMechanicEvent(const std::shared_ptr<BoardEvent>&, LevelCommunicationAccessor&,
                            LevelSequence*) override {
    // One hit removes the whole crate, from all the cells it occupies.
    Unlink();
  }
};

}  // namespace

TEST(ElementReactions, HitsReachUnshieldedElements) {
  struct Case {
    std::string Element;
    int Layers;
    HitType Type;
    std::string After;
  };
  // A hit takes off one layer, and layer 0 is the last one. An underlay at layer 2 is left at
  // layer 1, while a cage at layer 0 disappears.
  const Case cases[] = {
      {"", 0, HitType::Through, ""},
      {"", 0, HitType::Adjacent, "tile:match_R"},
      // The tile survives the hit that breaks its cage.
      {"encase", 1, HitType::Through, "tile:match_R encase:layer_0"},
      {"encase", 0, HitType::Adjacent, "tile:match_R"},
      // A hit through the cell reaches the underlay and the tile above it. An adjacent hit reaches neither.
      {"underlay-collectable", 2, HitType::Through, "underlay-collectable:layer_1"},
      {"underlay-collectable", 0, HitType::Adjacent, "underlay-collectable:layer_0 tile:match_R"},
  };
  for (const Case& c : cases) {
    HitBoard board({"R"});
    // With an empty name the cell holds only its tile.
    if (!c.Element.empty()) board.Put(0, 0, "element_cell_" + c.Element, {{"layer", c.Layers}});
    board.Hit(0, 0, c.Type);
    EXPECT_EQ(board.In(0, 0), c.After) << c.Element << c.Layers << " hit " << static_cast<int>(c.Type);
  }
}

TEST(ElementReactions, ClearsAreRecordedUnderTheirPackages) {
  HitBoard board({"#R"});
  // The rock from the text is replaced by one at layer 1, so that the first hit peels it and the
  // second one removes it.
  board.At(0, 0).RemoveElement<Rock>();
  board.Put(0, 0, "element_cell_rock", {{"layer", 1}});
  board.Hit(0, 0, HitType::Adjacent);
  board.Hit(0, 0, HitType::Adjacent);
  board.Hit(0, 1);
  ASSERT_EQ(board.Board.AllClears.size(), 3u);
  // A peeled layer is recorded as a change and keeps the element's state from before and after the
  // hit.
  const ElementClear& peeled = *board.Board.AllClears[0];
  EXPECT_TRUE(peeled.IsLayerChange && !peeled.IsARemoval);
  EXPECT_EQ(peeled.PreviousCellElement->VariantIds, std::set<std::string>{"layer_1"});
  EXPECT_EQ(peeled.AfterClearElement->VariantIds, std::set<std::string>{"layer_0"});
  EXPECT_TRUE(board.Board.AllClears[1]->IsARemoval);
  // Clears are numbered from 0 in the order in which they happen, so the third one is "clear_2".
  EXPECT_EQ(board.Board.AllClears[2]->UniqueId, "clear_2");
  EXPECT_EQ(board.Board.AllClears[2]->Pos, (CellPosition{0, 1}));
  EXPECT_EQ(board.Rows()[0], "..");
  board.Board.Clean();
  EXPECT_TRUE(board.Board.ClearQueue.empty());
}

TEST(ElementReactions, AWrapperQueuesWhatIsInside) {
  HitBoard board({".R"});
  auto& wrapper = board.Put(0, 0, "element_cell_clear-wrapper");
  // The tile leaves its own cell and is now held by the wrapper, so column 1 is empty.
  wrapper.GetExtension<ContainedElementExtension>()->InsideElement = board.At(0, 1).RemoveElement<Tile>();
  board.Hit(0, 0, HitType::Adjacent);
  // Opening the wrapper doesn't place the tile. It waits in the queue with its target cell and the
  // id of the clear that released it, and the cell stays empty until then.
  ASSERT_EQ(board.Board.FormationQueue.size(), 1u);
  EXPECT_EQ(board.Board.FormationQueue[0]->LocationToForm, &board.At(0, 0));
  EXPECT_EQ(board.Board.FormationQueue[0]->ParentContainerUniqueId, "clear_0");
  EXPECT_EQ(board.In(0, 0), "");
}

TEST(ElementReactions, AnOpaqueWrapperMatchesAndBringsOutSomethingNew) {
  auto factory = std::make_shared<TextBoardFactory>();
  // The configuration lists two colours, which gives one wrapper for each and one without a
  // colour.
  factory->ElementFactory->AddWithConfig<OpaqueWrapper>(
      {std::make_shared<MatchableConfiguration>(std::vector<std::string>{"R", "G"})});
  factory->ElementFactory->Build();
  EXPECT_EQ(factory->ElementFactory->GetAllElementsWithPrefixElementId("wrapper").size(), 3u)
      << "one a colour, and the clear one";
  HitBoard board({".."}, factory);
  board.Put(0, 0, "element_cell_wrapper", {{"match", "R"}});
  // The coloured wrapper behaves like a tile here: an adjacent hit leaves it alone, and a hit
  // through the cell opens it.
  board.Hit(0, 0, HitType::Adjacent);
  EXPECT_EQ(board.In(0, 0), "wrapper:match_R");
  board.Hit(0, 0);
  EXPECT_EQ(board.In(0, 0), "") << "without a generator it was empty";

  auto controller = std::make_shared<GeneratorController>();
  controller->MakeDefault();
  const CellElementPtr green = board.Board.Layout().Make("element_cell_tile");
  green->GetTag<MatchableTag>()->ChangeMatchIdentifierTo("G");
  // G is the only option, so the result is certain. It also differs from the wrapper's own R,
  // which shows that the piece comes from the controller.
  controller->Weights.Set("G", {green, 0});
  board.Board.Layout().AddBoardElement(controller);
  board.Put(0, 1, "element_cell_wrapper", {{"match", "R"}});
  board.Hit(0, 1);
  EXPECT_EQ(board.In(0, 1), "tile:match_G");
  // Here the new piece is on the cell at once, and the sequence holds the package that reports it.
  const auto formed = board.Sequence.GetQueuedPackagesOfType<FormElementUpdatePackage>();
  ASSERT_EQ(formed.size(), 1u);
  EXPECT_EQ(formed[0]->Location, (CellPosition{0, 1}));
}

TEST(MultiCellElements, TakeTheirCellsAndGoAsOne) {
  auto factory = std::make_shared<TextBoardFactory>();
  // The crate puts routing elements on its other cells, so the factory has to know them too.
  factory->ElementFactory->Add<PhysicalRoutingElement>();
  const std::vector<ParallelDirectionSet> directions = {{"up", 7, 3, 0}, {"across", 1, 5, 90}};
  factory->ElementFactory->AddWithConfig<Crate>(
      {std::make_shared<MultiCellConfiguration>(Point(2, 2)),
       std::make_shared<ParallelDirectionConfiguration>(directions)});
  HitBoard board({"RGB", "G.R"}, factory);
  auto level = MakeTextBoardProfile({"RGB", "G.R"});
  // The second cell of the profile is row 0, column 1. The crate extends up and to the right from
  // there and covers columns 1 and 2 in both rows.
  level->Cells[1]->ElementExports.push_back(std::make_shared<CellElementProfile>());
  level->Cells[1]->ElementExports[0]->ClassId = "element_cell_crate";
  board.Board.Load(level);
  // Building the board twice must give the same result.
  for (int i = 0; i < 2; ++i) {
    board.Board.Build();
    EXPECT_EQ(board.Rows(), (std::vector<std::string>{"R??", "G??"}));
    EXPECT_EQ(board.In(0, 1), "crate:direction_up");
  }
  // The hit lands on the corner opposite the crate's own cell and still clears all four. The
  // pieces that the text had put there don't come back.
  board.Hit(1, 2);
  EXPECT_EQ(board.Rows(), (std::vector<std::string>{"R..", "G.."}));
}
