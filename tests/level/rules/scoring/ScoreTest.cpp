/*
 * Checks how many points the score module adds for matches, cleared pieces, deliveries, combined
 * powerups and boosters, and what it reports afterwards. The fixture puts the module into a small
 * session with a crush and a delivery mechanic, and its helpers build the events by hand, so no
 * move has to be played. Add hands such an event to the module and returns the gain in
 * CurrentScore. Packages sent on the way gather in Play until TakePackages empties it.
 */
#include <gtest/gtest.h>

#include "level/PlayLevel.h"
#include "level/TextBoard.h"
#include "level/engine/session/ScorePackage.h"
#include "level/engine/session/TestSession.h"
#include "level/match3/boosters/LineClearBooster.h"
#include "level/match3/boosters/PlusMoveBooster.h"
#include "level/match3/hits/HitEvent.h"
#include "level/match3/matching/MatchEvent.h"
#include "level/match3/powerups/Powerup.h"
#include "level/match3/stages/OrderModule.h"
#include "level/match3/stages/OrderQueueMechanic.h"
#include "level/rules/powerups/IComboMultiplierEffect.h"
#include "level/rules/scoring/KQScoreModule.h"

namespace {

class Bomb : public Powerup {
 public:
  CELL_ELEMENT(Bomb, Powerup)
  void DoLaunchEffect(const LaunchableItemInformation&, LevelSequence*,
                      LevelCommunicationAccessor&) override {}
};
// Two of these in one combination pay 2000, while one together with a plain Bomb pays 1000.
class ColourBomb : public Bomb, public IComboMultiplierEffect {
 public:
  CELL_ELEMENT(ColourBomb, Bomb)
  bool HasColor() const override { return false; }
};

/// Counts the objects reported for scoring, including those without points.
class Listener : public SessionResponder {
 public:
  KIND(Listener, SessionResponder)
  void DirectUpdate(const std::shared_ptr<RuleObject>&, const std::string&, LevelMechanic*,
                    LevelCommunicationAccessor*, LevelSequence*) override {
    ++Heard;
  }
  int Heard = 0;
};

class ScoreTest : public testing::Test {
 protected:
  // Members are built in the order of their declaration, not of this list. Play stands last in the
  // class because the lambda uses Score, Sequence, the mechanics and Heard, which must exist by
  // then.
  ScoreTest()
      : Play(TestSession::Make([this](TestSession& session) {
          session.AddCommunicator<MatchThreeBoardCommunicator>();
          session.AddCommunicator<StageCommunicator>();
          session.AddCommunicator<ScoreCommunicator>()->AddModule(Score);
          Heard = session.AddResponder<Listener>();
          Sequence->AddMechanic(Crush);
          Sequence->AddMechanic(Delivery);
          session.AddSequence(Sequence);
        })) {
    // The exclamation mark adds a variant to an element and the semicolon separates alternatives.
    // A red tile fits both clear keys and is paid 20; a green tile fits the second key alone and
    // is paid 30.
    Rules->ClearScoresByElementSetKey.Set("element_cell_tile!match_R", 20);
    Rules->ClearScoresByElementSetKey.Set("element_cell_tile;element_cell_rock", 30);
    Rules->DeliveryScoresByElementSetKey.Set("element_cell_tile", 500);
    Score->LoadProfile(Rules);
    Score->LoadStars({1000, 2000, 3000});
  }
  // Returns the difference and not the total, so several calls in one test don't disturb each
  // other's expectations. Without a mechanic the object counts as crushed.
  int Add(const std::shared_ptr<RuleObject>& object, LevelMechanic* mechanic = nullptr) {
    const int before = Score->CurrentScore;
    Score->AddScore(object, "", mechanic ? mechanic : Crush.get(), Play.Session->GetCommunication(),
                    Sequence.get());
    return Score->CurrentScore - before;
  }
  std::shared_ptr<MatchEvent> MakeMatch(int size, int combo) {
    MatchEvent::Tags tags;
    // The tag of one tile is repeated, so a match of five needs no five tiles on a board of three
    // cells.
    for (int i = 0; i < size; ++i)
      tags.push_back(Share(Board.At(0, 0).GetElement<Tile>()->GetTag<MatchableTag>()));
    auto match = std::make_shared<MatchEvent>(tags);
    match->MatchComboNumber = combo;
    return match;
  }
  std::shared_ptr<ElementClear> MakeClear(int column, std::shared_ptr<BoardEvent> origin, HitType type) {
    auto clear = std::make_shared<ElementClear>();
    clear->PreviousCellElement = Board.At(0, column).GetElementOnLayer<MainLayer>()->shared_from_this();
    // Without an origin the clear keeps no OriginEvent at all, which is a case of its own in the
    // tests.
    if (origin) {
      auto hit = std::make_shared<HitEvent>(std::move(origin));
      hit->HitType = type;
      clear->OriginEvent = hit;
    }
    return clear;
  }

  TextBoard Board{{"RG#"}};
  std::shared_ptr<KQScoringRulesProfile> Rules = std::make_shared<KQScoringRulesProfile>();
  std::shared_ptr<KQScoreModule> Score = std::make_shared<KQScoreModule>();
  std::shared_ptr<LevelMechanicSequence> Sequence = std::make_shared<LevelMechanicSequence>();
  std::shared_ptr<CrushMechanic> Crush = std::make_shared<CrushMechanic>();
  std::shared_ptr<OrderDeliveryMechanic> Delivery = std::make_shared<OrderDeliveryMechanic>();
  std::shared_ptr<Listener> Heard;
  PlayLevel Play;
};

TEST_F(ScoreTest, MatchesPayBySizeAndCombo) {
  EXPECT_EQ(Add(MakeMatch(3, 1)), 50);
  EXPECT_EQ(Add(MakeMatch(4, 3)), 300);
  EXPECT_EQ(Add(MakeMatch(5, 15)), 1800);
}

TEST_F(ScoreTest, MatchedPiecesAreNotPaidTwice) {
  const auto match = MakeMatch(3, 1);
  // The match has already paid for the pieces it goes through. The neighbour in column 2 was
  // merely hit from the side, so it still earns its 30.
  EXPECT_EQ(Add(MakeClear(0, match, HitType::Through)), 0);
  EXPECT_EQ(Add(MakeClear(2, match, HitType::Adjacent)), 30);
  EXPECT_EQ(Add(MakeClear(0, std::make_shared<BoardEvent>(), HitType::Through)), 20);
  EXPECT_EQ(Add(MakeClear(1, nullptr, HitType::Through)), 30);
  // A delivery is paid by its own table, even for a piece that was part of a match.
  EXPECT_EQ(Add(MakeClear(0, match, HitType::Through), Delivery.get()), 500);
  Score->IsNormalDeliveryInSpecialMode = [](const CellElement&) { return true; };
  EXPECT_EQ(Add(MakeClear(0, match, HitType::Through), Delivery.get()), 60);
}

TEST_F(ScoreTest, CombosAndBoosters) {
  auto combo = std::make_shared<ComboSwapEvent>();
  combo->ControllingPowerup = std::make_shared<ColourBomb>();
  combo->SecondaryPowerup = std::make_shared<Bomb>();
  EXPECT_EQ(Add(combo), 1000);
  combo->SecondaryPowerup = std::make_shared<ColourBomb>();
  EXPECT_EQ(Add(combo), 2000);
  EXPECT_EQ(Add(std::make_shared<HorizontalLineClearBooster>()), 10000);
  // Drops what the earlier calls have sent, so the next check concerns the last booster alone.
  Play.TakePackages();
  EXPECT_EQ(Add(std::make_shared<PlusMoveBooster>()), 0);
  EXPECT_TRUE(Play.TakePackages().empty());
  // Add was called four times, and the booster without points is reported like the others.
  EXPECT_EQ(Heard->Heard, 4);
}

TEST_F(ScoreTest, TellsScoreAndStars) {
  // The match adds 50 and makes 1500. That is past the first goal of 1000 and halfway to the
  // second: (1500 - 1000) / (2000 - 1000) = 0.5.
  Score->CurrentScore = 1450;
  Add(MakeMatch(3, 1));
  const auto packages = Play.TakePackages();
  ASSERT_EQ(packages.size(), 2u);
  EXPECT_EQ(static_cast<const ScorePackage&>(*packages[0]).Overall, 1500);
  EXPECT_EQ(static_cast<const StarPackage&>(*packages[1]).Stars, 1);
  EXPECT_FLOAT_EQ(static_cast<const StarPackage&>(*packages[1]).PercentageWithinStarRange, 0.5f);
}

}  // namespace
