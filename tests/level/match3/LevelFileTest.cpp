/*
 * Reads levels from JSON with a test parser and follows them onto a board, back to text and into
 * another session setup, then reads them from two threads at once. TestParser offers two setups,
 * which share one board factory, and makes an element converter for a given setup;
 * SpecialConverter uses that setup to pick the class of an element. The level profile keeps its
 * setup apart from the fields it writes.
 */
#include <gtest/gtest.h>

#include <thread>

#include "level/TextBoard.h"
#include "level/match3/board/MatchThreeLevelProfileParser.h"
#include "level/match3/elements/ContainedElementExtension.h"

namespace {

class TestLevel : public LevelProfile {
 public:
  // The base fields come first because the export is compared with the file text character by
  // character, and there Board is last.
  void Describe(Fields& fields) override {
    LevelProfile::Describe(fields);
    fields("Board", Board);
  }
  // One above the SchemaVersion in the test's file, so the first upgrade has a step to make and a
  // second one has none.
  int CodeVersion() const override { return 2; }
  std::shared_ptr<BoardProfile> GetBoardProfile() const override { return Board; }
  void SetBoardProfile(std::shared_ptr<BoardProfile> profile) override {
    // A profile of another board type leaves Board null.
    Board = std::dynamic_pointer_cast<MatchThreeBoardProfile>(profile);
  }
  Point GetBoardSize() const override { return {9, 8}; }
  std::shared_ptr<const SessionSetup> GetSetup() const override { return _setup; }
  void AttachSetup(std::shared_ptr<const SessionSetup> setup) override { _setup = std::move(setup); }

  std::shared_ptr<MatchThreeBoardProfile> Board = std::make_shared<MatchThreeBoardProfile>();

 private:
  std::shared_ptr<const SessionSetup> _setup;
};

/// Elements of "special" sessions are read as this class.
class SpecialProfile : public CellElementProfile {
 public:
  KIND(SpecialProfile, CellElementProfile)
};

class SpecialConverter : public CellElementConverter {
 public:
  using CellElementConverter::CellElementConverter;
  std::shared_ptr<CellElementProfile> Create(const DeclaredClass& declared,
                                             const AnyValue::Map& data) const override {
    // With no setup, or one with another id, the base class picks the profile.
    if (SessionSetup && SessionSetup->Id == "special") return std::make_shared<SpecialProfile>();
    return CellElementConverter::Create(declared, data);
  }
};

class TestParser : public MatchThreeLevelProfileParser {
 public:
  TestParser() {
    DefaultFactory = std::make_shared<TextBoardFactory>();
    // The order counts: the tests take index 0 as plain and 1 as special, and the first is also
    // the default.
    for (const char* id : {"plain", "special"}) {
      AllSetups.push_back(std::make_shared<SessionSetup>(id));
      Factories.Set(id, DefaultFactory);
    }
  }
  std::shared_ptr<const SessionSetup> GetDefaultSessionSetup() const override { return AllSetups[0]; }

 protected:
  std::shared_ptr<LevelProfile> MakeProfileWithSessionId(const std::string&,
                                                         std::shared_ptr<const SessionSetup> setup,
                                                         const std::string& text,
                                                         const ConverterList& converters) const override {
    return MakeProfile<TestLevel>(std::move(setup), text, converters);
  }
  std::shared_ptr<BoardFactory> MakeDefaultBoardFactory(const SessionSetup*) const override {
    return DefaultFactory;
  }
  std::shared_ptr<const CellElementConverter> MakeCellElementConverter(
      std::shared_ptr<const SessionSetup> setup) const override {
    return std::make_shared<SpecialConverter>(std::move(setup));
  }
};

}  // namespace

TEST(LevelFile, ComesBackWithItsBoardEdgesAndContainedElements) {
  const TestParser parser;
  const std::string text =
      R"({"ClassId":"","SchemaVersion":1,"Version":{"FileNumber":4},"UniqueIdentifier":"l1",)"
      R"("Board":{"Cells":[{"ElementExports":[{"ClassId":"element_cell_clear-wrapper",)"
      R"("VariantObjects":{},"Extensions":[{"ClassId":"extension_element-contained",)"
      R"("InsideProfile":{"ClassId":"element_cell_tile","VariantObjects":{"match":"G"},)"
      R"("Extensions":null}}]}],"Position":{"A":0,"B":0}}],"BoardElements":[],)"
      R"("Edges":{"FallThroughEdges":[[{"A":1,"B":0},{"A":0,"B":0}]]}}})";
  const auto setup = parser.GetAllPossibleSessions()[0];
  const std::shared_ptr<LevelProfile> level = parser.ImportLevel(setup, text);
  ASSERT_TRUE(level);
  EXPECT_EQ(level->GetSetup(), setup);
  // An exact match also fixes the order of the fields and the null written for the contained
  // tile's extensions.
  EXPECT_EQ(ProfileParser::ExportProfile(*level, true), text);

  TextBoard board({"R"});
  // Load and Build replace the drawn R with the wrapper from the file; the elements are read only
  // after both.
  board.Board.Load(level->GetBoardProfile());
  board.Board.Build();
  const auto* wrapper = board.At(0, 0).GetElement<ClearWrapper>();
  ASSERT_TRUE(wrapper);
  const CellElementPtr inside = wrapper->GetExtension<ContainedElementExtension>()->InsideElement;
  EXPECT_EQ(inside->GetTag<MatchableTag>()->MatchIdentifier, "G");
  const auto& layout = static_cast<MatchThreeSquareLayout&>(board.Board.Layout());
  // The file names this pair as 1, 0 and 0, 0. Asking the other way round shows that the order of
  // the two cells doesn't matter.
  EXPECT_TRUE(layout.GetEdges().DoesFallBetween({0, 0}, {1, 0}));
  EXPECT_FALSE(layout.GetEdges().DoesFallBetween({0, 0}, {0, 1}));
  EXPECT_EQ(WriteJson(*layout.ExportProfile()), WriteJson(*level->GetBoardProfile()));

  const auto converted = parser.ConvertLevelToSessionSetup(*level, parser.GetAllPossibleSessions()[1]);
  EXPECT_EQ(converted->UniqueIdentifier, "l1");
  EXPECT_EQ(converted->GetBoardProfile()->Cells.size(), 1u);
  EXPECT_TRUE(converted->UpgradeSchemaVersion());
  EXPECT_FALSE(converted->UpgradeSchemaVersion());
}

TEST(LevelFile, ThreadsReadLevelsOfDifferentSetupsAtOnce) {
  const TestParser parser;
  // Registered converters don't know the level's setup, so the parser must not use them for its elements.
  ProfileParser::AddConverters(parser.MakeConverters());
  const std::string text =
      R"({"Board":{"Cells":[{"ElementExports":[{"ClassId":"element_cell_tile"}],"Position":{"A":0,"B":0}}]}})";
  const auto readMany = [&](size_t setup, bool isSpecial, int& wrong) {
    for (int i = 0; i < 200; ++i) {
      const auto level = parser.ImportLevel(parser.GetAllPossibleSessions()[setup], text);
      const auto& element = level->GetBoardProfile()->Cells[0]->ElementExports[0];
      // The comparison catches both mistakes: a special element in a plain level and an ordinary
      // one in a special level.
      if ((As<SpecialProfile>(element.get()) != nullptr) != isSpecial) ++wrong;
    }
  };
  int wrongPlain = 0;
  int wrongSpecial = 0;
  // Each thread counts into its own variable, so the counters need no lock, but join must come
  // before wrongPlain is read.
  std::thread plain([&] { readMany(0, false, wrongPlain); });
  readMany(1, true, wrongSpecial);
  plain.join();
  EXPECT_EQ(wrongPlain, 0);
  EXPECT_EQ(wrongSpecial, 0);
  // Text that holds no JSON object, whether empty or an array, gives null instead of a level.
  EXPECT_FALSE(parser.ImportLevel(parser.GetAllPossibleSessions()[0], ""));
  EXPECT_FALSE(parser.ImportLevel(parser.GetAllPossibleSessions()[0], "[]"));
}
