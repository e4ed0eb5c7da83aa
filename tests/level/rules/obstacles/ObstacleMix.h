/*
 * Builds a board of 8 rows and 9 columns from a number and has the automated player play it. The
 * constructor turns the number into two obstacles and a powerup. MakeLevel then creates the cells,
 * puts groups of these three on them, drops belts that were damaged in the process and adds the
 * tiles to choose from. Elements enter a cell through the two Put functions: one chooses a variant
 * of an id, and the other makes room on the layer first. The random choices share _random, so an
 * extra draw changes those after it.
 */
#pragma once

#include "level/match3/cascade/GeneratorController.h"
#include "level/match3/input/SwapAiResponder.h"
#include "level/match3/powerups/Powerup.h"
#include "level/match3/stages/StageCommunicator.h"
#include "level/rules/board/KQBoardFactory.h"
#include "level/rules/files/KQLevelProfileParser.h"
#include "level/rules/modes/UnattendedPlay.h"
#include "level/rules/obstacles/ConveyorBeltController.h"
#include "level/rules/obstacles/LineClearCannon.h"
#include "level/rules/session/KQRequiredLevelDataProfile.h"
#include "level/rules/session/KQSessionProfile.h"

/// Random boards with groups of two obstacles and a powerup side by side. The board's number selects the
/// three elements, so a long series of boards covers all combinations.
class ObstacleMix {
 public:
  explicit ObstacleMix(int number) : _random(number) {
    const std::vector<std::string> obstacles = ListElements(false), powerups = ListElements(true);
    // Reads the number digit by digit, with the list size as the base, and leaves the rest for the
    // next call. With 10 obstacles and 4 powerups, 237 gives obstacle 7, then obstacle 3 from the
    // remaining 23, then powerup 2 from the remaining 2. The lists must not be empty. _random has
    // received the full number before this.
    const auto pick = [&number](const std::vector<std::string>& ids) {
      const std::string& id = ids[static_cast<size_t>(number) % ids.size()];
      number /= static_cast<int>(ids.size());
      return id;
    };
    _first = pick(obstacles);
    _second = pick(obstacles);
    _powerup = pick(powerups);
  }
  std::string Name() const { return _first + " beside " + _second + " and " + _powerup; }

  /// Plays with the automated player to the end. Throws if the board can't be played.
  void Play(int moves) {
    UnattendedPlay play(MakeLevel(moves), std::make_shared<KQRequiredLevelDataProfile>(),
                        _random.NextInt(1, 1 << 30));
    // Some obstacles become inactive when no goal is left.
    play.Session->GetCommunicator<StageCommunicator>()->AddModule(std::make_shared<UnmetGoal>());
    const auto player = play.Session->AddResponder<SwapAiResponder>();
    // The player needs its settings before Run, which plays the whole level.
    player->SequencePlayerInput = KQLevelSession::SequencePlayerInput;
    player->AiLevel = AiResponder::AiLevelToddler;
    play.Run();
  }

  // Continues the random series, so a second call on the same object makes another board.
  std::shared_ptr<const KQSessionProfile> MakeLevel(int moves) {
    auto level = std::make_shared<KQSessionProfile>();
    level->Moves = moves;
    for (int row = 0; row < 8; ++row) {
      for (int column = 0; column < 9; ++column) {
        // 3 % of the cells are holes.
        if (_random.NextInt(0, 100) < 3) continue;
        auto cell = std::make_shared<CellProfile>();
        cell->Position = {row, column};
        cell->ElementExports.push_back(MakeProfile("element_cell_startup-generator"));
        if (row == 7) cell->ElementExports.push_back(MakeProfile("element_cell_cascade-generator"));
        level->Board->Cells.push_back(std::move(cell));
      }
    }
    // NextInt excludes its upper bound, so this makes one to five groups.
    for (int group = _random.NextInt(1, 6); group > 0; --group) {
      // Rows 0 to 6 and columns 0 to 7 leave room for the neighbours: place.A + 1 is at most 7 and
      // place.B + 1 at most 8. Groups may overlap, and then a later element replaces an earlier
      // one on its layer.
      const PositionProfile place{_random.NextInt(0, 7), _random.NextInt(0, 8)};
      Put(*level, place, _first);
      Put(*level, {place.A, place.B + 1}, _second);
      Put(*level, {place.A + 1, place.B}, _powerup);
    }
    // Removes belts with a missing section: its cell is a hole, or another element has replaced it.
    std::erase_if(level->Board->BoardElements, [&](const auto& element) {
      // Other board elements give null here and are kept. Dropping a belt removes its controller;
      // a section that is left stays in its cell.
      const auto* belt = As<ConveyorBeltControllerProfile>(element.get());
      return belt && !std::ranges::all_of(belt->BeltPositions,
                                          [&](PositionProfile place) { return HasSection(*level, place); });
    });
    auto controller = std::make_shared<GeneratorControllerProfile>();
    controller->ClassId = GeneratorController().ElementId;
    controller->ShortUniqueId = "default";
    for (const CellElementPtr& tile : Elements().GetAllElementsWithPrefixElementId("element_cell_tile")) {
      // Takes the first five tile options that the factory lists and skips the rest.
      if (controller->WeightedOptions.size() < 5) {
        controller->WeightedOptions[ElementOption(*tile).GetKey()].Profile = tile->ExportProfile();
      }
    }
    level->Board->BoardElements.push_back(std::move(controller));
    return level;
  }

 private:
  static constexpr const char* Section = "element_cell_conveyor";

  // A goal that is never complete and whose progress stays at 0, so that the level can't be won
  // early.
  class UnmetGoal : public StageModule {
   public:
    std::shared_ptr<UpdatePackage> MakeStageCreationPackage() const override {
      return std::make_shared<UpdatePackage>();
    }
    bool HasGoal() const override { return true; }
    bool IsGoalComplete() const override { return false; }
    float GetGoalProgress() const override { return 0; }
  };

  static const CellElementFactory& Elements() {
    const KQSessionSetup setup(KQSessionProfile::SessionId);
    // Created in the first call and kept until the program ends, so the returned reference stays
    // valid.
    static const auto factory = KQLevelProfileParser::Instance().GetFactoryForSessionSetup(&setup);
    return *factory->ElementFactory;
  }
  // The order of this list decides which elements a number selects. A new element in the factory
  // therefore gives the same number another combination.
  static std::vector<std::string> ListElements(bool arePowerups) {
    std::vector<std::string> ids;
    for (const CellElementPtr& element : Elements().GetAllElements()) {
      const std::string& id = element->ElementId;
      // MakeLevel adds generators and tiles itself, so they must not be picked as obstacles.
      const bool isForTheRulesOnly =
          id.ends_with("generator") || id.ends_with("tile") || id.ends_with("routing-physical");
      if (!isForTheRulesOnly && (As<Powerup>(element.get()) != nullptr) == arePowerups) ids.push_back(id);
    }
    return ids;
  }

  static std::shared_ptr<CellElementProfile> MakeProfile(const std::string& id) {
    auto profile = std::make_shared<CellElementProfile>();
    profile->ClassId = id;
    return profile;
  }

  /// Adds a belt of two sections that transports pieces from the cell above down to this cell.
  static void PutBelt(const KQSessionProfile& level, PositionProfile place) {
    auto belt = std::make_shared<ConveyorBeltControllerProfile>();
    belt->ClassId = ConveyorBeltController().ElementId;
    // Belts are added but not removed while groups are being placed, so the current size is a new
    // id for each belt.
    belt->ShortUniqueId = std::to_string(level.Board->BoardElements.size());
    // The belt runs in the order of its positions, so the upper section comes first. The caller
    // keeps place.A at 6 or less, which puts the upper section in row 7 at most.
    for (const int row : {place.A + 1, place.A}) {
      auto section = MakeProfile(Section);
      section->VariantObjects.Set("direction", std::string("straight-vertical"));
      Put(level, {row, place.B}, section);
      belt->BeltPositions.push_back({row, place.B});
    }
    level.Board->BoardElements.push_back(std::move(belt));
  }
  // Gives false for a hole too, because a hole has no cell in the list.
  static bool HasSection(const KQSessionProfile& level, PositionProfile place) {
    return std::ranges::any_of(level.Board->Cells, [&](const auto& cell) {
      return cell->Position == place && std::ranges::any_of(cell->ElementExports, [](const auto& element) {
               return element->ClassId == Section;
             });
    });
  }

  /// Adds the element in a random variant.
  void Put(const KQSessionProfile& level, PositionProfile place, const std::string& id) {
    if (id == Section) return PutBelt(level, place);
    const auto variants = Elements().GetAllElementsWithPrefixElementId(id);
    // The upper bound is excluded, so the last index is size - 1. The id comes from the same
    // factory, so there is at least one variant.
    const int variant = _random.NextInt(0, static_cast<int>(variants.size()));
    const auto profile = variants[static_cast<size_t>(variant)]->ExportProfile();
    // A cannon needs to know what to collect and how many: here five tiles, without naming a
    // colour.
    if (auto* cannon = As<LineClearCannonProfile>(profile.get()))
      cannon->Components = {"element_cell_tile", 5};
    Put(level, place, profile);
  }
  /// Puts the element in the cell and removes any other element on its layer.
  static void Put(const KQSessionProfile& level, PositionProfile place,
                  const std::shared_ptr<CellElementProfile>& profile) {
    // The layer is looked up by ClassId, so each profile in a cell must have an id that the
    // factory knows.
    const auto layerOf = [](const CellElementProfile& element) {
      return Elements().Search(element.ClassId, false)->AllowedLayer;
    };
    // Nothing happens if the place is a hole, since no cell matches.
    for (const auto& cell : level.Board->Cells) {
      if (cell->Position != place) continue;
      // This can also remove a section of a belt, which is why MakeLevel checks the belts after
      // the last group.
      std::erase_if(cell->ElementExports,
                    [&](const auto& other) { return layerOf(*other) == layerOf(*profile); });
      cell->ElementExports.push_back(profile);
    }
  }

  Random _random;
  std::string _first, _second, _powerup;
};
