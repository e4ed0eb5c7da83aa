#include "level/view/BoardPlay.h"
#include "level/view/vfx/VFXContent.h"
#include "level/view/vfx/VFXView.h"

namespace {

const std::string lineClear = "element_cell_powerup_line-clear!direction_straight-horizontal!match_RED";
const std::string doubleBurst = "element_cell_powerup_double-burst-clear!match_GRN";
const std::string colorClear = "element_cell_powerup_color-clear";
const std::string colorChanger = "element_cell_powerup_color-changer!match_BLU";
const std::string rainbowChanger = "element_cell_powerup_color-changer_pell";
const std::string piece = "element_cell_tile!match_YLW";

struct Swapped {
  const char* Name;
  std::string First, Second;
};

class Effects : public BoardPlay, public testing::WithParamInterface<Swapped> {
 protected:
  size_t LivingEffects() const {
    return VFXContent::Instance()->Object().GetComponentsInChildren<VFXView>().size();
  }
};

}  // namespace

/// Each effect holds the turn only for its time, and none stays.
TEST_P(Effects, ATurnWithPowerupsComesToRest) {
  const CellPosition from{3, 3}, to{3, 4};
  Load("03");
  Place(from, GetParam().First);
  Place(to, GetParam().Second);
  Start();
  PlayUntilInput();
  ASSERT_EQ(LivingEffects(), 0u);
  Swap(from, to);
  RunSession();
  size_t most = 0;
  for (int frame = 0; frame < 200; ++frame) {
    Game->RunFrame();
    most = std::max(most, LivingEffects());
  }
  EXPECT_GT(most, 1u);
  PlayUntilInput();
  Run(3);
  EXPECT_EQ(LivingEffects(), 0u);
}

INSTANTIATE_TEST_SUITE_P(Powerups, Effects,
                         testing::Values(Swapped{"LineAndBurst", lineClear, doubleBurst},
                                         Swapped{"ColorClear", colorClear, piece},
                                         Swapped{"TwoColorClears", colorClear, colorClear},
                                         Swapped{"RainbowChanger", rainbowChanger, piece},
                                         Swapped{"LineAndChanger", lineClear, colorChanger}),
                         [](const auto& info) { return std::string(info.param.Name); });
