/*
 * Launches powerup effects directly on a board of 8 rows and 9 columns and counts what they send.
 * An effect writes its hits to the session's event queue and its packages to Sequence. The events
 * are never handled, so no piece is cleared and the numbers show the effect alone. Both
 * collections keep growing during a test, so a count after a second launch includes the first.
 */
#include <gmock/gmock.h>

#include "level/match3/elements/DirectionalExtension.h"
#include "level/match3/hits/HitEvent.h"
#include "level/match3/powerups/PowerupCommunicator.h"
#include "level/rules/RulesLevel.h"
#include "level/rules/powerups/DestroyAllEffect.h"
#include "level/rules/powerups/EffectReport.h"
#include "level/rules/powerups/RandomCreatedLineClearPopEffect.h"

namespace {

using testing::ElementsAre;

/// Launches effects on a full board without reactions of other elements.
struct EffectPlay : RulesLevel {
  EffectPlay() : RulesLevel({}) {
    Sequence.SetSession(PlayLevel::Session.get(), nullptr);
    Sequence.PackageExportMode = SequencePackageExportMode::AfterSingleIteration;
  }
  template <class First, class Second>
  void Combine(CellPosition at, const std::string& firstColour = "R", const std::string& secondColour = "R") {
    // The two powerups exist just in the event and aren't put on the board. The communicator finds
    // the effect that belongs to the pair.
    auto combo = std::make_shared<ComboSwapEvent>();
    combo->ControllingPowerup = MakePowerup<First>(firstColour);
    combo->SecondaryPowerup = MakePowerup<Second>(secondColour);
    Controlling = combo->ControllingPowerup;
    auto launch = PlayLevel::Session->GetCommunicator<PowerupCommunicator>()->MakeLaunchableCombo(
        &At(at.A, at.B), combo);
    // Leaves Combine but not the calling test, which goes on with the launch missing.
    ASSERT_TRUE(launch);
    Launch(*launch);
  }
  template <class T>
  std::shared_ptr<T> MakePowerup(const std::string& colour) {
    auto powerup = Make<T>();
    powerup->LoadTags(colour, SquareDirection::Left);
    return powerup;
  }
  void Launch(const LaunchableItemInformation& info) {
    // Effects may choose at random, so the session's random source must be in scope during the
    // launch.
    const LevelSessionRandomManager::Scope random(PlayLevel::Session->GetRandom());
    info.Launchable->DoLaunchEffect(info, &Sequence, PlayLevel::Session->GetCommunication());
  }
  // Counts the queued hits of one type. A cell that is hit twice counts twice, which lets the
  // tests detect lines that overlap.
  size_t Hits(HitType type = HitType::Through) {
    const auto& events = PlayLevel::Session->GetCommunicator<EventCommunicator>()->AllEvents;
    return static_cast<size_t>(std::ranges::count_if(events, [type](const auto& event) {
      const auto* hit = As<HitEvent>(event.get());
      return hit && hit->HitType == type;
    }));
  }
  template <class T>
  std::vector<std::shared_ptr<T>> Sent() {
    return Sequence.GetQueuedPackagesOfType<T>();
  }
  // Needs a Tile in each cell, so the tests paint before they put other elements on the board.
  void Paint(const std::string& colour) {
    for (const Cell* cell : Board().Layout().GetAllCells()) Repaint(*cell->GetElement<Tile>(), colour);
  }

  LevelSequence Sequence;
  // Keeps the controlling powerup of the last combination alive after Combine has returned.
  std::shared_ptr<Powerup> Controlling;
};

TEST(LineClear, ReachesEachCellOfItsLinesOnce) {
  EffectPlay wide;
  wide.Combine<LineClearPowerup, DoubleBurstPowerup>({4, 4});
  // Three rows of 9 and three columns of 8 are 51 cells, less the 9 where they cross: 42. The
  // packages leave out one cell, hence 41.
  EXPECT_EQ(wide.Hits(), 42u);
  EXPECT_EQ(wide.Sent<CellHitByEffectUpdate>().size(), 41u);
  ASSERT_EQ(wide.Sent<LineClearEffectPackage>().size(), 1u);
  // Each of the three rows and three columns is drawn as two lines, one to each side.
  EXPECT_EQ(wide.Sent<LineClearEffectPackage>()[0]->LineEffects.size(), 12u);

  EffectPlay corner;
  corner.Combine<LineClearPowerup, LineClearPowerup>({0, 0});
  // A row of 9 and a column of 8 share the corner, which makes 16. In the corner two of the four
  // directions have no cells, so two lines remain, one to the right and one upwards.
  EXPECT_EQ(corner.Hits(), 16u);
  EXPECT_EQ(corner.Sent<CellHitByEffectUpdate>().size(), 15u);
  const auto lines = corner.Sent<LineClearEffectPackage>().at(0)->LineEffects;
  ASSERT_EQ(lines.size(), 2u);
  EXPECT_EQ(lines[0].LastCellAffectedByLineClear, (CellPosition{0, 8}));
  EXPECT_EQ(lines[1].LastCellAffectedByLineClear, (CellPosition{7, 0}));

  EffectPlay single;
  single.Board().Layout().RemoveCellAtPosition({2, 5});
  auto& line = single.Put<LineClearPowerup>(2, 0);
  line.LoadPowerupDirectionalEffects(SquareDirection::Right);
  single.Launch({&single.At(2, 0), std::make_shared<AreaEvent>(),
                 std::static_pointer_cast<Powerup>(line.shared_from_this()), ""});
  // Columns 1 to 8 are eight cells, less the hole at column 5.
  EXPECT_EQ(single.Sent<CellHitByEffectUpdate>().size(), 7u) << "the line goes on behind the hole";
  EXPECT_EQ(single.Sent<LineClearEffectPackage>().at(0)->LineEffects.size(), 1u);
}

TEST(ColorChanger, RepaintsTheOtherColourOrTheMostCommonOne) {
  EffectPlay play;
  play.Paint("G");
  Repaint(*play.At(0, 1).GetElement<Tile>(), "B");
  auto& changer = play.Put<ColorChangerPowerup>(0, 0, "R");
  // Gets the event from the changer itself, as a real swap would, and launches it. The changer
  // stays at {0, 0}, so the test can swap again and again.
  const auto swapWith = [&](int column) {
    const auto swap =
        changer.DoesControlSwapEffectWithElement(&play.At(0, column), play.At(0, column).GetElement<Tile>());
    ASSERT_TRUE(As<PowerSwapEvent>(swap.get()));
    play.Launch({&play.At(0, 0), swap, std::static_pointer_cast<Powerup>(changer.shared_from_this()), ""});
  };
  swapWith(1);
  EXPECT_EQ(play.Sent<GlowingTransformElement>().size(), 1u);
  EXPECT_EQ(GetColor(play.At(0, 1).GetElement<Tile>()), "R");
  EXPECT_EQ(play.Hits(), 1u) << "repainted pieces stay";
  swapWith(1);
  // The piece at {0, 1} is now red like the changer, so the 70 green pieces are repainted. With
  // the first one that makes 71.
  EXPECT_EQ(play.Sent<GlowingTransformElement>().size(), 71u) << "its own colour: the most common other one";
  Repaint(*play.At(0, 3).GetElement<Tile>(), "Y");
  swapWith(1);
  // Everything is red except the yellow piece at {0, 3}. Red is far more common, but it is the
  // changer's own colour, so the single yellow piece is chosen.
  EXPECT_EQ(play.Sent<GlowingTransformElement>().size(), 72u) << "even where its own is more common";
  swapWith(1);
  EXPECT_EQ(play.Sent<SplatEffectPackage>().size(), 3u) << "nothing left to repaint";
}

TEST(PowerupMultiplier, MakesEveryPieceOfTheColourSuchAPowerup) {
  EffectPlay lightning;
  lightning.Paint("G");
  for (int column : {1, 3}) Repaint(*lightning.At(0, column).GetElement<Tile>(), "R");
  lightning.Put<DoubleBurstPowerup>(5, 5, "R");
  lightning.Combine<ColorClearPowerup, LineClearPowerup>({4, 4});
  // Two red tiles and the red DoubleBurstPowerup at {5, 5} are affected. The tiles become line
  // clears, while the existing powerup keeps its kind.
  EXPECT_EQ(lightning.Sent<LightningEffectPackage>().at(0)->CellsAffectedByLaunch->size(), 3u);
  EXPECT_TRUE(lightning.At(0, 1).GetElement<LineClearPowerup>());
  EXPECT_TRUE(lightning.At(5, 5).GetElement<DoubleBurstPowerup>());
  EXPECT_EQ(lightning.Hits(), 3u);

  EffectPlay splat;
  splat.Paint("G");
  Repaint(*splat.At(0, 1).GetElement<Tile>(), "B");
  Repaint(*splat.At(0, 3).GetElement<Tile>(), "R");
  splat.Combine<DoubleBurstPowerup, ColorChangerPowerup>({4, 4}, "R", "B");
  // The changer's blue wins: the red piece at {0, 3} is painted blue, and then both blue pieces
  // become bursts. These are the two hits.
  EXPECT_EQ(splat.Sent<SplatEffectPackage>().at(0)->Color, "B");
  EXPECT_EQ(GetColor(splat.At(0, 3).GetElement<DoubleBurstPowerup>()), "B");
  EXPECT_EQ(splat.Hits(), 2u);
}

TEST(DestroyAll, HitsTheWholeBoardAndMayRepaintIt) {
  EffectPlay plain;
  plain.Combine<ColorClearPowerup, ColorClearPowerup>({4, 4}, "", "");
  // The whole board is 8 times 9 cells, and each is hit once.
  EXPECT_EQ(plain.Hits(), 72u);
  EXPECT_EQ(plain.Sent<LightningEffectPackage>().size(), 1u);

  EffectPlay mega;
  mega.Put<DoubleBurstPowerup>(5, 5, "R");
  mega.Combine<ColorChangerPowerup, ColorChangerPowerup>({4, 4}, "Y", "B");
  EXPECT_EQ(mega.Hits(), 72u);
  // Of the two colours, the one of the controlling powerup is used. The powerup at {5, 5} isn't
  // replaced and has one launch left.
  EXPECT_EQ(GetColor(mega.At(7, 8).GetElement<Tile>()), "Y");
  EXPECT_EQ(mega.At(5, 5).GetElement<DoubleBurstPowerup>()->NumberOfLaunchesLeft, 1);

  // Two powerups without a colour choose a colour of the level.
  EffectPlay colourless;
  colourless.Combine<RainbowChangerPowerup, RainbowChangerPowerup>({4, 4}, "", "");
  EXPECT_NE(GetColor(colourless.At(0, 0).GetElement<Tile>()), "");
  EXPECT_EQ(colourless.Hits(), 72u);
}

// A pop is an effect without a piece of its own, so a swap can't combine it with a rainbow. The test launches
// the combination directly.
TEST(DestroyAll, RepaintsTheBoardForARainbowAndAPop) {
  EffectPlay play;
  auto combo = std::make_shared<ComboSwapEvent>();
  combo->ControllingPowerup = play.MakePowerup<RainbowChangerPowerup>("");
  combo->SecondaryPowerup = play.MakePowerup<LineClearPowerup>("B");
  const auto& effects =
      play.PlayLevel::Session->GetCommunicator<PowerupCommunicator>()->EffectsForPowerupCombos;
  // The key names the pop, whereas the event carries a LineClearPowerup, which supplies the
  // colour. The rainbow has none, so the board turns blue.
  const auto effect = effects.Get(PowerupCommunicator::CreateComboEffectsKey(
      RandomCreatedLineClearPopEffect::ClassKind, RainbowChangerPowerup::ClassKind));
  ASSERT_TRUE(effect);
  play.Launch(PowerupCommunicator::CreateLaunchInfo(effect, &play.At(4, 4), combo));
  EXPECT_EQ(play.Hits(), 72u);
  EXPECT_EQ(GetColor(play.At(7, 8).GetElement<Tile>()), "B");
}

TEST(RandomPop, PrefersTheColourAmongThePlacesThatTheDesignerAllows) {
  EffectPlay play;
  play.Paint("G");
  for (int column = 0; column < 3; ++column) Repaint(*play.At(0, column).GetElement<Tile>(), "R");
  // The effect looks for two cells. Three pieces are red, but the search starts from {0, 0} and
  // leaves it out, so exactly {0, 1} and {0, 2} remain.
  const RandomCreatedLineClearPopEffect effect(2);
  const auto find = [&] {
    std::vector<std::string> places;
    for (const Cell* cell : effect.FindAffectedCells(play.Board().Layout(), play.At(0, 0), "R")) {
      places.push_back(cell->GetPosition().ToString());
    }
    return places;
  };
  EXPECT_THAT(find(), testing::UnorderedElementsAre("0, 1", "0, 2"));
  play.At(0, 2).AddElement(play.Make<LockObstacle>());
  EXPECT_THAT(find(), testing::Not(testing::Contains("0, 2"))) << "locked pieces stay";
  play.At(0, 2).RemoveElement<LockObstacle>();
  // Ignores each cell but {7, 7}. That place comes first although its piece is green. No other
  // place is allowed, so the second falls back to a red piece in an ignored cell.
  auto rules = std::make_shared<KQPlacementRulesBoardElement>("push-pop");
  for (const Cell* cell : play.Board().Layout().GetAllCells()) {
    if (cell->GetPosition() != CellPosition{7, 7}) rules->Ignored.push_back(cell->GetPosition());
  }
  play.Board().Layout().AddBoardElement(rules);
  const auto places = find();
  ASSERT_EQ(places.size(), 2u);
  EXPECT_EQ(places[0], "7, 7");
  EXPECT_THAT(places[1], testing::AnyOf("0, 1", "0, 2"));
}

}  // namespace
