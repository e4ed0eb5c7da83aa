/*
 * Plays the effects of powerups and checks that they appear, let the turn go on and are gone
 * afterwards. The parameterized test places two elements next to each other, swaps them and counts
 * the living effects in each frame. The tests after it play one effect directly or send a package
 * made by hand, and the last one checks the choice of effect without any board.
 */
#include "level/rules/powerups/ColorChangerPowerup.h"
#include "level/rules/powerups/ColorClearPowerup.h"
#include "level/rules/powerups/DoubleBurstPowerup.h"
#include "level/rules/powerups/LineClearPowerup.h"
#include "level/rules/powerups/RelaunchPowerupMechanic.h"
#include "level/view/BoardPlay.h"
#include "level/view/animation/PowerupViewExtension.h"
#include "level/view/vfx/VFXConstants.h"
#include "level/view/vfx/VFXContent.h"
#include "level/view/vfx/VFXView.h"

namespace {

const std::string LineClear = "element_cell_powerup_line-clear!direction_straight-horizontal!match_RED";
const std::string DoubleBurst = "element_cell_powerup_double-burst-clear!match_GRN";
const std::string ColorClear = "element_cell_powerup_color-clear";
const std::string ColorChanger = "element_cell_powerup_color-changer!match_BLU";
const std::string RainbowChanger = "element_cell_powerup_color-changer_pell";
const std::string Piece = "element_cell_tile!match_YLW";

struct Swapped {
  // Becomes part of the test's name, for which GoogleTest accepts only letters, digits and
  // underscores.
  const char* Name;
  std::string First, Second;
};
// GoogleTest finds this by argument-dependent lookup, so it has to stay in the namespace of
// Swapped. Without it, failures would print the bytes of the struct.
void PrintTo(const Swapped& swapped, std::ostream* out) {
  *out << swapped.Name;
}

class Effects : public BoardPlay, public testing::WithParamInterface<Swapped> {
 protected:
  size_t LivingEffects() const {
    // Counts the effects below the content's object. The content must still exist, as Instance is
    // dereferenced.
    return VFXContent::Instance()->Object().GetComponentsInChildren<VFXView>().size();
  }
};

}  // namespace

/// Each effect delays the turn only for its duration and is removed afterwards.
TEST_P(Effects, ATurnWithPowerupsComesToRest) {
  const CellPosition from{3, 3}, to{3, 4};
  Load("03");
  // Both elements are placed after loading and before the start, so the level begins with them.
  Place(from, GetParam().First);
  Place(to, GetParam().Second);
  Start();
  PlayUntilInput();
  // Anything left from the opening would be counted as an effect of the swap.
  ASSERT_EQ(LivingEffects(), 0u);
  Swap(from, to);
  RunSession();
  size_t most = 0;
  // Effects come and go during the turn, so the peak over 200 frames is taken; a single look could
  // fall between two of them.
  for (int frame = 0; frame < 200; ++frame) {
    Game->RunFrame();
    most = std::max(most, LivingEffects());
  }
  EXPECT_GT(most, 1u);
  PlayUntilInput();
  // The turn has already ended here. The extra time is for effects that outlast it.
  Run(3);
  EXPECT_EQ(LivingEffects(), 0u);
}

// Pairs with Piece have one powerup and an ordinary tile; the others combine two powerups.
INSTANTIATE_TEST_SUITE_P(Powerups, Effects,
                         testing::Values(Swapped{"LineAndBurst", LineClear, DoubleBurst},
                                         Swapped{"ColorClear", ColorClear, Piece},
                                         Swapped{"TwoColorClears", ColorClear, ColorClear},
                                         Swapped{"RainbowChanger", RainbowChanger, Piece},
                                         Swapped{"LineAndChanger", LineClear, ColorChanger}),
                         [](const auto& info) { return std::string(info.param.Name); });

TEST_F(BoardPlay, AnEffectThatIsTakenAwayLetsItsPackageGo) {
  const auto watcher = BaseUpdatePackageWatcher::Wrap(std::make_shared<BaseUpdatePackage>(), {});
  auto input = std::make_shared<VFXInput>();
  input->Watcher = watcher;
  ASSERT_TRUE(VFXContent::PlayVfx(VFXConstants::VFX_SnowConePowerupHitEffect, input));
  // The caller's own part is done, but the playing effect still holds the watcher, so the mark has
  // to wait.
  watcher->MarkCompleted();
  Run(0.1f);
  EXPECT_FALSE(watcher->IsMarkedForCompletion);
  // Takes the playing effect away with its content, which releases the watcher. From then on
  // PlayVfx returns null.
  VFXContent::Instance()->Object().Destroy();
  Run(0.1f);
  EXPECT_TRUE(watcher->IsMarkedForCompletion);
  EXPECT_EQ(VFXContent::PlayVfx(VFXConstants::VFX_SnowConePowerupHitEffect, input), nullptr);
}

TEST_F(BoardPlay, ABeamEndsAtItsPieceWhereverThatMoves) {
  auto input = std::make_shared<VFXInput>();
  Vec3 piece = input->EndingPoint = {1, 2, 0};
  // Captures the position by reference, so a later change of it moves the target of a beam that
  // already plays.
  input->FindTarget = [&] { return std::optional(piece); };
  const VFXView* beam = VFXContent::PlayVfx(VFXConstants::VFX_SnowConePowerupHitEffect, input);
  ASSERT_TRUE(beam);
  Run(0.3f);
  // A beam that kept to the EndingPoint from its start would now end 0.2 too low.
  piece.Y += 0.2f;
  Run(0.1f);
  EXPECT_EQ(beam->GetTransform().Position(), piece);
}

TEST_F(BoardPlay, AMoveThatIsLeftBecomesAPowerup) {
  Load("03");
  Place({3, 3}, Piece);
  Start();
  PlayUntilInput();
  const auto old = Board->GetElementOnCellOnLayer<MainLayer>(Board->GetCellView(CellPosition{3, 3}));
  auto move = std::make_shared<TransformedMoves>();
  move->CellPosition = CellPosition{3, 3};
  // The package describes both elements by profiles: the old one as it was last shown, and the
  // powerup that takes its cell.
  move->DeletedElement = old->LastElement->ExportProfile();
  move->PowerupToAdd = ColorClearPowerup().ExportProfile();
  // An id chosen here, by which the last check recognizes the new element.
  move->PowerupToAdd->SetUniqueId(9000);
  auto package = std::make_shared<TransformMovesIntoPowerupsUpdatePackage>();
  package->TransformedMoves = {move};
  Send(package);
  Settle();
  EXPECT_EQ(Board->GetElementView(old->UniqueId), nullptr);
  ASSERT_TRUE(ViewAt({3, 3}));
  EXPECT_EQ(ViewAt({3, 3})->LastElement->UniqueId, 9000);
}

TEST(PowerupHits, TheLeadingPowerupChoosesTheEffect) {
  const LineClearPowerup line;
  const DoubleBurstPowerup burst;
  const ColorClearPowerup clear;
  const ColorChangerPowerup changer;
  const RainbowChangerPowerup rainbow;
  // The primary element isn't always the one that decides. A line alone has no effect, which is an
  // empty name, but with a burst or a rainbow changer as its secondary it gets one.
  const struct {
    const CellElement *Primary, *Secondary;
    const char* Effect;
  } cases[] = {{&clear, nullptr, VFXConstants::VFX_SnowConePowerupHitEffect},
               {&clear, &clear, VFXConstants::VFX_SnowConeComboHitEffect},
               {&clear, &changer, VFXConstants::VFX_FaceSnowComboHitEffect},
               {&changer, nullptr, VFXConstants::VFX_FacePopPowerupHitEffect},
               {&changer, &changer, VFXConstants::VFX_FacePopComboHitEffect},
               {&rainbow, nullptr, VFXConstants::VFX_FaceSnowComboHitEffect},
               {&line, &rainbow, VFXConstants::VFX_FacePopComboHitEffect},
               {&line, &burst, VFXConstants::VFX_BombHitEffect},
               {&line, nullptr, ""}};
  for (const auto& it : cases) {
    EXPECT_EQ(PowerupViewExtension::GetCellHitEffect(it.Primary, it.Secondary), it.Effect);
  }
}
