/*
 * Decides which cell and board elements a level can use by registering them together with their
 * configurations. The cell factory's constructor makes a few configurations that several
 * registrations share, adds the common elements, then those tied to one mode, and finishes with
 * Build(). MakeCarryingDirections supplies the conveyor's directions and takes their picture
 * angles from GetSpecialAngleOfString. The board factory adds the controllers. Both constructors
 * accept a null setup but treat it differently: the cell factory then adds the elements of the
 * four modes it checks, while the board factory adds no generator controller.
 */
#include "level/rules/board/KQCellElementFactory.h"

#include "level/match3/board/MatchThreeSquareLayout.h"
#include "level/match3/cascade/CascadePushExtension.h"
#include "level/match3/cascade/DropLimiterController.h"
#include "level/match3/cascade/GeneratorController.h"
#include "level/match3/elements/DirectionalExtension.h"
#include "level/match3/elements/LayeredElementExtension.h"
#include "level/match3/elements/LayeredObstacles.h"
#include "level/match3/elements/OpaqueWrapper.h"
#include "level/match3/elements/RoutingElement.h"
#include "level/match3/elements/Tile.h"
#include "level/rules/difficulty/BlankDynamicElement.h"
#include "level/rules/elements/Box.h"
#include "level/rules/elements/GatherCollector.h"
#include "level/rules/elements/GatherGeneratorController.h"
#include "level/rules/elements/HarvestCollector.h"
#include "level/rules/elements/KQPlacementRulesBoardElement.h"
#include "level/rules/modes/CollectionSessionProfile.h"
#include "level/rules/modes/GatherModeSessionProfile.h"
#include "level/rules/modes/HarvestModeSessionProfile.h"
#include "level/rules/modes/UnpackingSessionProfile.h"
#include "level/rules/obstacles/BurstClearObstacle.h"
#include "level/rules/obstacles/ColorEnergizer.h"
#include "level/rules/obstacles/ConveyorBeltController.h"
#include "level/rules/obstacles/ConveyorSection.h"
#include "level/rules/obstacles/FlipperObstacle.h"
#include "level/rules/obstacles/FrostController.h"
#include "level/rules/obstacles/FrostSpread.h"
#include "level/rules/obstacles/KQElementDispenser.h"
#include "level/rules/obstacles/KQElementFarm.h"
#include "level/rules/obstacles/LineClearCannon.h"
#include "level/rules/obstacles/LockObstacle.h"
#include "level/rules/obstacles/ObstacleConfigurations.h"
#include "level/rules/powerups/ColorChangerPowerup.h"
#include "level/rules/powerups/ColorClearPowerup.h"
#include "level/rules/powerups/DoubleBurstPowerup.h"
#include "level/rules/powerups/LineClearPowerup.h"
#include "level/rules/session/KQSessionSetup.h"

const std::vector<std::string>& GetAllPossibleMatchColors() {
  // Built once on the first call and kept until the program ends, so the returned reference can
  // serve as a default argument.
  static const std::vector<std::string> colors = {"RED", "BLU", "GRN", "PRP", "ORG", "YLW"};
  return colors;
}

KQCellElementFactory::KQCellElementFactory(const KQSessionSetup* setup,
                                           const std::vector<std::string>& matchColors) {
  // One object serves the tile, the wrapper, the energizer and three powerups, so they work with
  // the same colour list.
  const auto colors = std::make_shared<MatchableConfiguration>(matchColors);
  const auto lines = std::make_shared<ParallelDirectionConfiguration>(
      MatchThreeSquareLayout().GetParallelSectionedMatchDirections());
  // Makes a new configuration at each call, so elements with an equal count don't share an object.
  const auto layers = [](int count) { return std::make_shared<LayeredConfiguration>(count); };

  // Keep this order: lists and random choices depend on it.
  Add<BlankDynamicElement>();
  // Kept in a variable because the dispenser's options are built from it further down.
  const auto tile = AddWithConfig<Tile>({colors});
  Add<RandomPhysicalElementGenerator>();
  AddWithConfig<OpaqueWrapper>({colors});
  // A null setup takes the else branch, so exactly one of the two cascading generators is
  // registered.
  if (setup && setup->IsPushEnabled) {
    Add<PushCascadingElementGenerator>();
  } else {
    Add<CascadingElementGenerator>();
  }
  AddWithConfig<Rock>({layers(5)});
  AddWithConfig<MovableRock>({layers(3)});
  AddWithConfig<EncaseObstacle>({layers(3)});
  AddWithConfig<LockObstacle>({layers(1)});
  AddWithConfig<BurstClearObstacle>({layers(3)});
  AddWithConfig<ConveyorSection>(
      {std::make_shared<ParallelDirectionConfiguration>(MakeCarryingDirections())});
  Add<ConveyorHood>();
  Add<FlipperObstacle>();
  // Turns registered elements into the list of options that a farm or dispenser can create.
  const auto options = [](const std::vector<CellElementPtr>& elements) {
    std::vector<ElementOption> options;
    for (const CellElementPtr& element : elements) options.emplace_back(*element);
    return std::make_shared<KQElementCreationOptionsConfig>(std::move(options));
  };
  // The argument is evaluated before the call, so FarmItem is registered ahead of the farm that
  // offers it. Moving the inner Add changes the registration order.
  AddWithConfig<KQElementFarm>({options({Add<FarmItem>()})});
  AddWithConfig<KQElementDispenser>({options(tile->BuildAllPossibleVariants())});
  AddWithConfig<LineClearCannon>({std::make_shared<DirectionConfiguration>(
      OrderedMap<std::string, int>{{"Top", SquareDirection::Top},
                                   {"Bottom", SquareDirection::Bottom},
                                   {"Left", SquareDirection::Left},
                                   {"Right", SquareDirection::Right}})});
  AddWithConfig<ColorEnergizer>({std::make_shared<MultiCellConfiguration>(Point(2, 2)),
                                 std::make_shared<LayeredSelectionConfiguration>(std::vector<int>{4, 8}),
                                 colors});
  Add<PhysicalRoutingElement>();
  Add<FrostHint>();
  Add<FrostSpread>();
  AddWithConfig<LineClearPowerup>({colors, lines});
  AddWithConfig<DoubleBurstPowerup>({colors});
  Add<ColorClearPowerup>();
  AddWithConfig<ColorChangerPowerup>({colors});
  Add<RainbowChangerPowerup>();
  // Without a setup this is true for any id, so the elements of the modes below are registered
  // side by side. With a setup, an id has to equal the setup's.
  const auto isOfMode = [&](const char* id) { return !setup || setup->Id == id; };
  if (isOfMode(CollectionSessionProfile::SessionId)) AddWithConfig<UnderlayCollectable>({layers(3)});
  if (isOfMode(UnpackingSessionProfile::SessionId)) AddWithConfig<Box>({layers(3)});
  if (isOfMode(GatherModeSessionProfile::SessionId)) {
    Add<GatherTarget>();
    Add<GatherCollector>();
  }
  if (isOfMode(HarvestModeSessionProfile::SessionId)) {
    Add<HarvestZone>();
    Add<HarvestCollector>();
  }
  Build();
}

// Looks for parts anywhere in the name, so their order doesn't matter. A name without "angled"
// gives 0. Otherwise "up", "cc" and "left" select the quarter turn, and a missing part selects the
// opposite branch. For example, "angled-up-left" gives 0 and "angled-up-left-cc" gives 90, while
// "angled-down-right" gives 180.
int KQCellElementFactory::GetSpecialAngleOfString(const std::string& name) {
  const auto has = [&](const char* part) { return name.find(part) != std::string::npos; };
  if (!has("angled")) return 0;
  if (has("up")) return has("cc") ? (has("left") ? 90 : 0) : (has("left") ? 0 : 270);
  return has("cc") ? (has("left") ? 180 : 270) : (has("left") ? 90 : 180);
}

std::vector<ParallelDirectionSet> KQCellElementFactory::MakeCarryingDirections() {
  std::vector<ParallelDirectionSet> directions;
  const MatchThreeSquareLayout board;
  // The loop variable is a copy, so it can be changed and then moved into the result.
  for (ParallelDirectionSet there : board.GetClockwiseMovementDirections()) {
    there.Angle = static_cast<float>(GetSpecialAngleOfString(there.Name));
    // Must be built before the move below, which leaves the name of the forward direction
    // unspecified. The angle starts at 0 because it depends on the finished name:
    // "angled-up-right" gets 270, but its reverse gets 0.
    ParallelDirectionSet back{there.Name + "-cc", there.K, there.H, 0};
    back.Angle = static_cast<float>(GetSpecialAngleOfString(back.Name));
    directions.push_back(std::move(there));
    directions.push_back(std::move(back));
  }
  return directions;
}

KQBoardElementFactory::KQBoardElementFactory(const KQSessionSetup* setup) {
  Add<ConveyorBeltController>();
  Add<KQPlacementRulesBoardElement>();
  // The gather mode has its own generator controller.
  const bool isGathering = setup && setup->Id == GatherModeSessionProfile::SessionId;
  // With a setup, either this controller or the gather pair below is added, so the two kinds don't
  // meet on one board.
  if (setup && !isGathering) Add<GeneratorController>();
  if (isGathering) {
    Add<GatherQueueController>();
    Add<GatherGeneratorController>();
  }
  Add<FrostController>();
  Add<DropLimiterController>();
}
