/*
 * Follows tutorials from the levels and gates that name them to the sequences that are shown,
 * using the shipped JSON files. A level or gate names a concept, the selection list turns it into
 * a sequence id, and the sequence must have the right trigger point, texts in both languages and
 * cells that exist on the board. Find notes each concept that passed in Taught, and the final loop
 * relies on it, so the levels and gates have to be visited first. A second test checks the trigger
 * conditions on their own, without files.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <set>

#include "guidance/tutorials/OverlayTutorialExtensions.h"
#include "guidance/tutorials/TutorialConceptOptions.h"
#include "guidance/tutorials/TutorialManagerService.h"
#include "level/TextBoard.h"
#include "level/match3/input/SwapAiResponder.h"
#include "level/match3/powerups/Powerup.h"
#include "level/rules/ai/AiAverageMoveScorer.h"
#include "level/rules/files/KQLevelProfileParser.h"
#include "level/rules/modes/ModeLevel.h"
#include "level/view/tutorials/BoardInteractionTutorialExtension.h"
#include "meta/PlayerWithMap.h"
#include "meta/catalogue/UniverseLoader.h"
#include "ui/tutorials/TutorialExtensionOptions.h"
#include "ui/tutorials/UiTutorialExtensions.h"

namespace {

using Texts = OrderedMap<std::string, std::string>;

// A file that can't be opened gives an empty text instead of an error, so a wrong name only shows
// in what is made of it.
std::string Read(const std::string& name) {
  std::ifstream file(std::string(GAME_SOURCE_FOLDER "/data/") + name);
  return {std::istreambuf_iterator<char>(file), {}};
}

/// Checks all shipped tutorials against the boards they are shown on.
class ShippedTutorials : public testing::Test {
 protected:
  // The converters have to be added before the first import, which needs them for the classes in
  // the files. A failed import or cast leaves a null pointer in All, Selection or Presets, which
  // the test checks first.
  ShippedTutorials() {
    ProfileParser::AddConverters(TutorialExtensionOptions::MakeConverters());
    ProfileParser::AddConverters(KQUniverseLoader::MakeConverters());
    ProfileParser::AddConverters(KQLevelProfileParser::Instance().MakeConverters());
    All = ReadContent<TutorialManagementDataProfile>("Data");
    Selection = ReadContent<TutorialManagementOptionSelectionProfile>("List");
    Presets = std::dynamic_pointer_cast<KQRequiredLevelDataProfile>(
        KQGlobalProfileParser().Import(Read("Presets/RequiredGlobalPresets.json")));
    for (const char* language : {"English", "German"}) {
      const std::string file = fmt::format("Localizations/{0}/{0}.json", language);
      Languages.push_back(*ReadProfile<Texts>(Read(file), {}));
    }
  }
  template <class T>
  static std::shared_ptr<T> ReadContent(const std::string& name) {
    return ProfileParser::ImportProfile<T>(Read("LiveOps/Defaults/Defaults_Tutorial-" + name + ".json"));
  }

  void ExpectText(const std::string& key) const {
    for (const Texts& language : Languages) EXPECT_TRUE(language.Contains(key)) << key;
  }
  // Popups and gifts don't carry their key but form it from an id: the booster "booster_tile-pop"
  // needs the text "DISPLAY_CLAIM_booster_tile-pop". The popups are searched in all extensions of
  // the step, so that several in one step are covered.
  void ExpectTexts(const TutorialStep& step) const {
    if (const auto banner = step.GetExtensionType<BannerTutorialExtension>())
      ExpectText(banner->CharacterChatData.Text.DefaultTitle);
    if (const auto button = step.GetExtensionType<ButtonTutorialExtension>())
      ExpectText(button->Text.DefaultTitle);
    for (const auto& [kind, extension] : step.Extensions) {
      if (const auto popup = std::dynamic_pointer_cast<PopupTutorialExtension>(extension))
        ExpectText("tutorial_static-3-panel_" + popup->Identifier + "_description");
    }
    if (const auto gift = step.GetExtensionType<ClaimBoosterTutorialExtension>())
      ExpectText("DISPLAY_CLAIM_" + gift->ClaimedBooster);
  }
  /// Returns the tutorial for the concept `idea`. The test fails if none starts at this trigger point.
  const TutorialSequence* Find(const std::string& idea, const char* triggerPoint) {
    // An empty id means that nothing is taught at this place, which is fine.
    if (idea.empty()) return nullptr;
    // Two lookups: the concept gives the id of a sequence, and the id gives the sequence. Its
    // ConceptKey is compared as well, since the list could lead to a sequence for another concept.
    const auto tutorial =
        All->TutorialSequencesByIdentifier.Get(Selection->TutorialSequenceIdentifiersByConceptKey.Get(idea));
    if (!tutorial || tutorial->ConceptKey != idea || tutorial->TriggerPoint != triggerPoint) {
      ADD_FAILURE() << "nothing explains " << idea << " at " << triggerPoint;
      return nullptr;
    }
    // Reached only after all checks, so a tutorial with the wrong trigger point doesn't count as
    // taught. The returned pointer is owned by All.
    Taught.insert(idea);
    return tutorial.get();
  }
  void ExpectCells(const MatchThreeBoardProfile& board, const TutorialSequence& tutorial) const {
    for (const auto& step : tutorial.Steps) {
      const auto cells = step->GetExtensionType<BoardInteractionTutorialExtension>();
      if (!cells) continue;
      for (const std::string& key : cells->ShowcaseDynamicPresets) {
        EXPECT_TRUE(Presets->ElementPresets.GetSetByName(Presets->ElementPresets.GetNameForKey(key))) << key;
      }
      // A copy, because the showcase locations are appended to it; the profile itself stays as it
      // was.
      auto shown = cells->TouchableBoardLocations;
      shown.insert(shown.end(), cells->ShowcaseBoardLocations.begin(), cells->ShowcaseBoardLocations.end());
      for (const CellPosition place : shown) {
        EXPECT_TRUE(std::ranges::any_of(board.Cells, [&](const auto& cell) {
          return cell->Position == place;
        })) << place.ToString();
      }
    }
  }
  static size_t CountPowerups(LevelSession& session) {
    const auto& cells = session.GetCommunicator<BoardCommunicator>()->CellRelationships().GetAllCells();
    return std::ranges::count_if(cells,
                                 [](const auto& cell) { return cell->template GetElement<Powerup>(); });
  }
  /// The swap shown by the tutorial must be possible at the start of the level. Unless it creates a powerup,
  /// its score must not be in the lowest third of all possible swaps.
  void ExpectGoodSwap(const std::shared_ptr<const KQSessionProfile>& profile,
                      const TutorialSequence& tutorial) const {
    // Collects the touchable cells of all steps without duplicates. CellPosition gets its order
    // here, by A and then by B, so the first and last entries are the two ends of the swap.
    std::set<CellPosition,
             decltype([](CellPosition a, CellPosition b) { return std::tie(a.A, a.B) < std::tie(b.A, b.B); })>
        shown;
    for (const auto& step : tutorial.Steps) {
      const auto cells = step->GetExtensionType<BoardInteractionTutorialExtension>();
      if (cells) shown.insert(cells->TouchableBoardLocations.begin(), cells->TouchableBoardLocations.end());
    }
    // Tutorials without touchable cells show no swap, so there is nothing to play.
    if (shown.empty()) return;
    ASSERT_EQ(shown.size(), 2u);
    // The seed changes how the level is set up, and the swap has to be good with each of the five.
    for (int seed = 1; seed <= 5; ++seed) {
      PlayLevel level(MakeLevelSession(*profile, std::make_shared<KQLevelAdditions>(), seed));
      level.Load(nullptr, profile, Presets);
      level.Start();
      // Leaves the opening sequences one by one until the level waits for the player. Only then do
      // the possible moves belong to the board that players see.
      while (level.Routine->GetAllActiveSequenceIDs().back() != KQLevelSession::SequencePlayerInput)
        level.ExitSequence(level.Routine->GetAllActiveSequenceIDs().back());
      std::optional<int> score;
      std::vector<int> scores;
      for (const auto& move : AiAverageMoveScorer().ComputeAllPossibleMoves(*level.Session)) {
        const auto& cells = static_cast<const SwapAiMove&>(*move).Cells;
        scores.push_back(move->Score);
        // The order of the two cells doesn't matter, as a swap works both ways.
        if (shown.contains(cells[0]->GetPosition()) && shown.contains(cells[1]->GetPosition()))
          score = move->Score;
      }
      ASSERT_TRUE(score) << "the shown swap matches nothing";
      std::ranges::sort(scores);
      // Has to be counted before the swap, for comparison with the board afterwards.
      const size_t powerups = CountPowerups(*level.Session);
      level.Swap(*shown.begin(), *shown.rbegin());
      // The scores are in ascending order: of 12 moves, the shown one must reach scores[4], the
      // fifth lowest, unless the swap has added a powerup.
      const bool isWorthIt = CountPowerups(*level.Session) > powerups || *score >= scores[scores.size() / 3];
      EXPECT_TRUE(isWorthIt) << *score << " of " << testing::PrintToString(scores);
    }
  }

  std::shared_ptr<TutorialManagementDataProfile> All;
  std::shared_ptr<TutorialManagementOptionSelectionProfile> Selection;
  std::shared_ptr<KQRequiredLevelDataProfile> Presets;
  std::vector<Texts> Languages;
  std::set<std::string> Taught;
};

}  // namespace

TEST_F(ShippedTutorials, AreWholeAndShowMovesThatAreThereAndWorthMaking) {
  ASSERT_TRUE(All && Selection && Presets);
  for (const auto& entry : std::filesystem::directory_iterator(GAME_SOURCE_FOLDER "/data/Universes/Levels")) {
    const std::string name = entry.path().stem().string();
    // Skips the MiniLevel files here. Each is read together with its level instead: "Level_02"
    // also needs "MiniLevel_02.json", whose Setup is an input for importing the level.
    if (!name.starts_with("Level_")) continue;
    SCOPED_TRACE(name);
    const auto mini =
        ProfileParser::ImportProfile<KQMiniLevelProfile>(Read("Universes/Levels/Mini" + name + ".json"));
    const auto level =
        std::dynamic_pointer_cast<KQSessionProfile>(KQLevelProfileParser::Instance().ImportLevel(
            mini->Setup, Read("Universes/Levels/" + name + ".json")));
    ASSERT_TRUE(level && level->TutorialProfile);
    const LevelTutorialProfile& taught = *level->TutorialProfile;
    Find(mini->PreLevelTutorialID, TutorialTriggerPoints::TapNode);
    Find(taught.AtLevelEndTutorialID, TutorialTriggerPoints::ExitLevel);
    if (const auto* later = Find(taught.InLevelTutorialConcept, TutorialTriggerPoints::MidLevel))
      ExpectCells(*level->Board, *later);
    // Only this tutorial meets the board as it is at the start, so only its swap is played.
    if (const auto* first = Find(taught.AtLevelBeginTutorialID, TutorialTriggerPoints::EnterLevel)) {
      ExpectCells(*level->Board, *first);
      ExpectGoodSwap(level, *first);
    }
  }
  const auto road = ProfileParser::ImportProfile<UniverseProfile>(Read("Universes/Universe_main.json"));
  for (const std::string& world : road->WorldUniqueIds) {
    const auto profile =
        ProfileParser::ImportProfile<KQWorldProfile>(Read(fmt::format("Universes/World_{}.json", world)));
    for (const auto& node : profile->Nodes) {
      const auto* gate = dynamic_cast<const GateNodeProfile*>(node.get());
      if (gate) Find(gate->TutorialID, TutorialTriggerPoints::TapNode);
    }
  }
  // The opposite direction: a sequence whose concept isn't in the list could not be found by any
  // level or gate.
  for (const auto& [id, tutorial] : All->TutorialSequencesByIdentifier) {
    EXPECT_TRUE(Selection->TutorialSequenceIdentifiersByConceptKey.Contains(tutorial->ConceptKey))
        << id << " never comes: Defaults_Tutorial-List.json has nothing for " << tutorial->ConceptKey;
  }
  for (const auto& [idea, id] : Selection->TutorialSequenceIdentifiersByConceptKey) {
    SCOPED_TRACE(idea);
    const auto tutorial = All->TutorialSequencesByIdentifier.Get(id);
    ASSERT_TRUE(tutorial);
    EXPECT_FALSE(tutorial->Steps.empty());
    for (const auto& step : tutorial->Steps) {
      const auto* own = dynamic_cast<const TutorialStep*>(step.get());
      ASSERT_TRUE(own);
      // The counts differ if an entry of Extensions doesn't come out as a tutorial extension.
      EXPECT_EQ(own->TutorialExtensions().size(), own->Extensions.Keys().size());
      ExpectTexts(*own);
    }
    // A tutorial with a connected level must be used by at least one level.
    const bool isOfALevel = !tutorial->ConnectedLevelID.empty();
    EXPECT_TRUE(!isOfALevel || Taught.contains(idea));
  }
}

using TutorialConditions = PlayerWithMap;

// Without level conditions, a missing level is accepted. With a limit of 5 moves, a level is
// needed, and the trigger holds at 5 and 4 moves but not at 6.
TEST_F(TutorialConditions, CountMovesAndTurnDownWhatIsOutsideOfLevels) {
  ConditionalTutorialTriggerOptions options;
  EXPECT_TRUE(options.AreConditionsMetForTrigger("ice", nullptr));
  options.OptionalLevelConditions.emplace().NumberMovesLeftAtWhichToTrigger = 5;
  EXPECT_FALSE(options.AreConditionsMetForTrigger("ice", nullptr)) << "there are no moves on the map";
  LevelConditionalTriggerDeterminationData level;
  for (const int moves : {6, 5, 4}) {
    level.NumMovesAtNow = moves;
    EXPECT_EQ(options.AreConditionsMetForTrigger("ice", &level), moves <= 5) << moves;
  }
  // The level still has 4 moves left, so the limit is met. The refusal comes from the missing
  // level id, without which "once per level" can't be decided.
  options.SetShowOncePerLevel();
  EXPECT_FALSE(options.AreConditionsMetForTrigger("ice", &level)) << "nobody knows which level";
}
