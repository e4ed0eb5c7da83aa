/*
 * Sets up a playable basic level from rows of text, so that a test can place single elements and
 * watch what the rules do with them. The constructor first creates the session with its board
 * factory, then adds a responder that checks each package, then builds a profile with generators
 * and goals, and loads it last. After that a test works on the loaded board through the small
 * accessors, and ends the level through a flag that the session shares with its goal.
 */
#pragma once

#include <gtest/gtest.h>

#include "level/PlayLevel.h"
#include "level/TextBoard.h"
#include "level/engine/session/EventCommunicator.h"
#include "level/engine/session/GoalCheckMechanic.h"
#include "level/match3/boosters/ContinueGameMechanic.h"
#include "level/match3/cascade/CascadingElementGenerator.h"
#include "level/match3/cascade/GeneratorController.h"
#include "level/match3/elements/DirectionalExtension.h"
#include "level/match3/elements/RoutingElement.h"
#include "level/match3/lifecycle/GameOverSummaryMechanic.h"
#include "level/rules/board/KQBoardFactory.h"
#include "level/rules/board/KQCellElementFactory.h"
#include "level/rules/elements/KQPlacementRulesBoardElement.h"
#include "level/rules/files/KQUpdatePackageConvertor.h"
#include "level/rules/obstacles/BurstClearObstacle.h"
#include "level/rules/obstacles/ColorEnergizer.h"
#include "level/rules/obstacles/FlipperObstacle.h"
#include "level/rules/obstacles/FrostController.h"
#include "level/rules/obstacles/FrostSpread.h"
#include "level/rules/obstacles/LockObstacle.h"
#include "level/rules/obstacles/ObstacleConfigurations.h"
#include "level/rules/powerups/ColorChangerPowerup.h"
#include "level/rules/powerups/ColorClearPowerup.h"
#include "level/rules/powerups/DoubleBurstPowerup.h"
#include "level/rules/powerups/KQBoardCommunicator.h"
#include "level/rules/powerups/LineClearPowerup.h"
#include "level/rules/session/KQGeneralLevelSession.h"
#include "level/rules/session/KQLevelAdditions.h"
#include "level/rules/session/KQRequiredLevelDataProfile.h"
#include "level/rules/session/KQSessionProfile.h"

/// Creates boards with the game's elements and the colours of the text boards.
class RulesBoardFactory : public KQBoardFactory {
 public:
  RulesBoardFactory() : KQBoardFactory(std::make_shared<KQSessionSetup>(KQSessionProfile::SessionId)) {
    // Assigned after the base constructor has run, so that new cells use this factory with the six
    // colour letters of the text boards.
    ElementFactory = std::make_shared<KQCellElementFactory>(
        nullptr, std::vector<std::string>{"R", "G", "B", "Y", "P", "O"});
  }
  std::shared_ptr<BoardProfile> MakeDefaultBoardProfile(Point, DefaultType) const override {
    return std::make_shared<MatchThreeBoardProfile>();
  }
  std::shared_ptr<BoardLayout> MakeBaseBoardLayout(Point size) const override {
    return MakeBaseBoardLayoutWithoutInstance(size);
  }
};

/// Checks that the class of every package is known to the reader of recordings.
class RecordingCheck : public SessionResponder {
 public:
  KIND(RecordingCheck, SessionResponder)
  void RespondToPackageContainer(const std::shared_ptr<BaseUpdatePackage>& container) override {
    // A container can hold several packages, so it is flattened first and a failure names the very
    // class that the reader can't convert.
    for (const auto& package : GetAllIndividualPackages(container)) {
      const std::string name(package->GetKind().Name());
      EXPECT_TRUE(_reader.ConvertType(name)) << name << " isn't in KQUpdatePackageConvertor";
    }
  }

 private:
  const KQUpdatePackageConvertor _reader;
};

/// A play of a basic level.
class RulesLevel : public PlayLevel {
 public:
  // Eight rows of nine free cells.
  static inline const std::vector<std::string> AnyBoard = std::vector<std::string>(8, ".........");
  struct Options {
    /// Free cells are filled when the level starts.
    std::vector<std::string> Rows = AnyBoard;
    std::vector<std::string> GeneratedColours = {"R", "G", "B", "Y", "P", "O"};
    int Moves = 10;
    int32_t Seed = 1;
    // The defaults are made anew for each Options object, so two levels don't share additions or a
    // tutorial unless a test passes the same pointer.
    std::shared_ptr<KQLevelAdditions> Additions = std::make_shared<KQLevelAdditions>();
    std::shared_ptr<LevelTutorialProfile> Tutorial = std::make_shared<LevelTutorialProfile>();
    std::vector<std::shared_ptr<BoardElementProfile>> BoardElements = {};
    /// Called before the session is loaded.
    std::function<void(LevelSession&)> Prepare = nullptr;
  };

  /// Has a goal that the test can complete at any time.
  class Session : public KQGeneralLevelSession {
   public:
    using KQGeneralLevelSession::KQGeneralLevelSession;
    // The flag is shared with the goal rather than copied into it, so a test can set it after the
    // goal was made and the next check sees it.
    std::shared_ptr<bool> IsWon = std::make_shared<bool>(false);

   protected:
    class Goal : public GoalCheckMechanic {
     public:
      KIND(Goal, GoalCheckMechanic)
      bool CheckGoals() override { return *IsWon; }
      std::shared_ptr<bool> IsWon;
    };
    std::shared_ptr<GoalCheckMechanic> GetGoalCompletedCheckMechanic() override {
      auto goal = std::make_shared<Goal>();
      goal->IsWon = IsWon;
      return goal;
    }
  };

  // The responder is added before the load, so packages sent while loading are checked too.
  // MakeSession has already run by then, as part of constructing the base class.
  explicit RulesLevel(const Options& options) : PlayLevel(MakeSession(options)) {
    PlayLevel::Session->AddResponder<RecordingCheck>();
    auto profile = std::make_shared<KQSessionProfile>();
    profile->Board = MakeTextBoardProfile(options.Rows);
    for (const auto& cell : profile->Board->Cells) {
      const auto add = [&](const std::string& id) {
        cell->ElementExports.push_back(std::make_shared<CellElementProfile>());
        cell->ElementExports.back()->ClassId = id;
      };
      // This check has to come before the cascade generator is added, or the free cells of row 7
      // would no longer count as empty and would start without a piece.
      if (cell->ElementExports.empty()) add("element_cell_startup-generator");
      // Rows count from 0, so this is the top one of the default eight. A board with fewer rows
      // gets no generator here.
      if (cell->Position->A == 7) add("element_cell_cascade-generator");
    }
    auto controller = std::make_shared<GeneratorControllerProfile>();
    controller->ClassId = GeneratorController().ElementId;
    controller->ShortUniqueId = "default";
    // Only the profile of an option is set and its weight stays at the default, so all the colours
    // are equally weighted.
    for (const std::string& colour : options.GeneratedColours) {
      GenerationSetProfile& option = controller->WeightedOptions[colour];
      option.Profile = std::make_shared<CellElementProfile>();
      option.Profile->ClassId = "element_cell_tile";
      option.Profile->VariantObjects.Set("match", colour);
    }
    profile->Board->BoardElements.push_back(std::move(controller));
    for (const auto& element : options.BoardElements) profile->Board->BoardElements.push_back(element);
    profile->Moves = options.Moves;
    profile->StarGoals = {1000, 5000, 10000};
    profile->TutorialProfile = options.Tutorial;
    Load(nullptr, profile, std::make_shared<KQRequiredLevelDataProfile>());
  }

  // The cast holds because MakeSession creates this very class.
  Session& Rules() { return static_cast<Session&>(*PlayLevel::Session); }
  KQBoardCommunicator& Board() { return *PlayLevel::Session->GetCommunicator<KQBoardCommunicator>(); }
  // The position must belong to a cell of the board, since the result is dereferenced at once.
  Cell& At(int row, int column) { return *Board().Layout().GetCellForPosition(CellPosition{row, column}); }
  template <class T>
  std::shared_ptr<T> Make() {
    // A class that the factory can't make gives null. Throwing here names the class instead of
    // letting the test fail later on a null element.
    const auto element = Board().Layout().Make<T>();
    if (!element) throw std::logic_error(std::string(T::ClassKind.Name()) + " isn't in KQCellElementFactory");
    return element;
  }
  // Replaces what the cell has on the main layer with a new T. The colour is set before the
  // element is added, so the cell receives it in its final colour. With a colour given, T must
  // have a MatchableTag.
  template <class T>
  T& Put(int row, int column, const std::string& colour = "") {
    Cell& cell = At(row, column);
    cell.RemoveElement(cell.GetElementOnLayer<MainLayer>());
    const auto element = Make<T>();
    if (!colour.empty()) element->template GetTag<MatchableTag>()->ChangeMatchIdentifierTo(colour);
    cell.AddElement(element);
    return *element;
  }

 private:
  // Static because it runs while the base class is being constructed, before this object's own
  // part exists.
  static std::shared_ptr<LevelSession> MakeSession(const Options& options) {
    auto session = std::make_shared<Session>(std::make_shared<RulesBoardFactory>());
    session->Create(std::make_shared<KQSessionSetup>(KQSessionProfile::SessionId), options.Additions,
                    options.Seed);
    if (options.Prepare) options.Prepare(*session);
    return session;
  }
};
