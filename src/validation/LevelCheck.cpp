/*
 * Checks levels in two ways: it compares the names and numbers in their files with the presets and
 * tutorials, and it lets a computer player play them. The constructor reads the presets and sorts
 * the tutorial topics by trigger point; the other methods only read both. Each check fills a list
 * of findings through a ReferenceReporter, which also gets the place in the content, such as
 * "/Moves"; an empty list means that nothing was found. CheckCustomer and CheckBoss use _presets
 * without testing it, so their caller has to return first if it is null.
 */
#include "validation/LevelCheck.h"

#include <algorithm>
#include <functional>
#include <set>

#include "framework/values/ListUtils.h"
#include "guidance/tutorials/TutorialConceptOptions.h"
#include "guidance/tutorials/TutorialManagerService.h"
#include "level/engine/session/LevelLimitModule.h"
#include "level/match3/stages/OrderModule.h"
#include "level/rules/ai/AttentivePlayer.h"
#include "level/rules/boss/BossModule.h"
#include "level/rules/modes/BossModeSessionProfile.h"
#include "level/rules/modes/FulfillOrdersSessionProfile.h"
#include "level/rules/modes/UnattendedPlay.h"
#include "level/rules/session/KQRequiredLevelDataProfile.h"
#include "liveops/events/ReferenceReporter.h"
#include "meta/catalogue/WorldProfile.h"

namespace {

// The plays use the seeds 1 to 20, so a level meets the same seeds in each check.
constexpr int Plays = 20;
// Limit for the moves that TirelessPlayer adds. The finding about a level that can't be won quotes
// the same number.
constexpr int ManyMoves = 500;
/// Levels with fewer wins are too hard. The computer wins almost half of the plays of the hardest shipped
/// one.
constexpr int EnoughWins = 3;

/// Plays on after the level's last move, so that only an impossible goal stays unreached.
class TirelessPlayer : public AttentivePlayer {
 public:
  KIND(TirelessPlayer, AttentivePlayer)
  void Act() override {
    auto* limit = SessionCallbacks->GetCommunicator<MoveLimitCommunicator>();
    // At the last move, another one is added before the player acts, so the limit isn't reached
    // until 500 moves have been added. The order of the && matters: _moves grows only when one
    // move is left, so it counts added moves and not calls of Act.
    if (limit->GetMoves() == 1 && _moves++ < ManyMoves) limit->AddMoves(1, false);
    AttentivePlayer::Act();
  }

 private:
  int _moves = 0;
};

// Adds a player of the given class to the play's session and sets it up before Run starts the
// play. A play is meant for one run: Play builds a new one for each seed.
template <class Player>
UnattendedPlay::Result PlayToEnd(UnattendedPlay& play) {
  const auto player = play.Session->AddResponder<Player>();
  player->SequencePlayerInput = KQLevelSession::SequencePlayerInput;
  player->AiLevel = AiResponder::AiLevelToddler;
  player->Strength = AiResponder::MaxStrength;
  return play.Run();
}

/// Describes the goals that a play has missed: "bear-orange got 0 of 14".
std::string DescribeMissedGoals(const LevelCommunicationAccessor& session) {
  const auto* stage = session.GetCommunicator<StageCommunicator>();
  // A boss comes first and ends the method, so customers are only listed for stages without a
  // BossModule.
  if (const auto* boss = stage->GetModuleAs<BossModule>())
    return fmt::format("the boss keeps {} of {} health", boss->ActiveBoss.CurrentHealth,
                       boss->ActiveBoss.MaxHealth);
  std::vector<std::string> missed;
  if (const auto* orders = stage->GetModuleAs<OrderModule>()) {
    // Both lists are needed: customers who are still waiting when the play ends have missed their
    // orders too.
    for (const auto* customers : {&orders->ActiveCustomers, &orders->WaitingCustomers}) {
      for (const auto& customer : *customers) {
        if (customer->Order.GetAmountNeeded() > 0)
          missed.push_back(fmt::format("{} got {} of {}", customer->Name, customer->Order.Delivered,
                                       customer->Order.Amount));
      }
    }
  }
  // The text is empty if no order is open or the stage has no OrderModule.
  return fmt::format("{}", fmt::join(missed, ", "));
}

/// Presets of bosses are named after their character.
bool IsBoss(const KQRequiredLevelDataProfile& presets, const std::string& name) {
  // An unknown name has no preset and so isn't a boss. Neither is a preset whose CharacterName
  // differs from its own name: that is an ordinary customer.
  const auto preset = presets.CustomerPresets.GetCustomerByName(name);
  return preset && preset->CharacterName == name;
}

/// Reports cells in the same place. The board has only one of them.
void CheckPlaces(const BoardProfile& board, ReferenceReporter report) {
  std::set<std::pair<int, int>> places;
  // The `second` of emplace is false if the pair is already in the set. The first cell of a place
  // passes and each further one is reported, so three cells in row 2, column 5 give two findings.
  for (const auto& cell : board.Cells) {
    // Cells without a position are reported by the board.
    if (cell && cell->Position && !places.emplace(cell->Position->A, cell->Position->B).second)
      report.Fault("two cells are in row {}, column {}", cell->Position->A, cell->Position->B);
  }
}

// The cast gives null for content of another class as well as for null content, so callers need
// just one test.
std::shared_ptr<const KQRequiredLevelDataProfile> ReadPresets(const ContentFiles::Source& files) {
  return std::dynamic_pointer_cast<const KQRequiredLevelDataProfile>(
      ContentFiles::Read(LevelCheck::Presets, files).Content);
}

}  // namespace

LevelCheck::LevelCheck(const ContentFiles::Source& files) : _presets(ReadPresets(files)) {
  const auto all = std::dynamic_pointer_cast<const TutorialManagementDataProfile>(
      ContentFiles::Read("LiveOps/Defaults/Defaults_Tutorial-Data.json", files).Content);
  const auto list = std::dynamic_pointer_cast<const TutorialManagementOptionSelectionProfile>(
      ContentFiles::Read("LiveOps/Defaults/Defaults_Tutorial-List.json", files).Content);
  if (!all || !list) return;
  // Joins the two files: the list says which tutorial id belongs to a topic, and the data says at
  // which point that tutorial starts. A topic whose id isn't in the data is left out, so a level
  // that names it gets a finding.
  for (const auto& [topic, id] : list->TutorialSequenceIdentifiersByConceptKey) {
    if (const auto tutorial = all->TutorialSequencesByIdentifier.Get(id))
      _tutorials[tutorial->TriggerPoint].push_back(topic);
  }
}

LevelCheck::Findings LevelCheck::ComparePresets(const ContentFiles::Source& shipped) const {
  Findings findings;
  const auto before = ReadPresets(shipped);
  if (!_presets || !before) return findings;
  // Compares in one direction only. Keys that the checked presets have in addition to the shipped
  // ones are fine.
  for (const std::string& key : before->ElementPresets.KeyToPreset().Keys()) {
    if (!_presets->ElementPresets.KeyToPreset().Contains(key))
      ReferenceReporter(findings, "/ElementPresets/KeyToPreset")
          .Fault("the preset of \"{}\" is missing: copy the whole file from the data folder, then change it",
                 key);
  }
  return findings;
}

void LevelCheck::CheckTutorial(const std::string& topic, const char* triggerPoint,
                               ReferenceReporter report) const {
  // An empty topic means that there is no tutorial. A topic that exists but starts at another
  // point counts as unknown as well, so the finding lists only the topics for this point.
  const std::vector<std::string> valid = _tutorials.Get(triggerPoint);
  if (!topic.empty() && !ListUtils::Contains(valid, topic)) report.Unknown("tutorial", topic, valid);
}

void LevelCheck::CheckCustomer(const std::string& name, ReferenceReporter report) const {
  // The element set alone decides whether the name passes. The list below is only built for the
  // finding, and since bosses are among the customer presets, they are taken out of it.
  if (_presets->GetElementSetForCustomer(name)) return;
  std::vector<std::string> valid = _presets->CustomerPresets.Customers.Keys();
  std::erase_if(valid, [&](const std::string& other) { return IsBoss(*_presets, other); });
  report.Unknown("customer", name, valid);
}

void LevelCheck::CheckBoss(const std::string& name, ReferenceReporter report) const {
  if (IsBoss(*_presets, name)) return;
  // The reverse of the list in CheckCustomer: here only the bosses are kept.
  std::vector<std::string> valid = _presets->CustomerPresets.Customers.Keys();
  std::erase_if(valid, [&](const std::string& other) { return !IsBoss(*_presets, other); });
  report.Unknown("boss", name, valid);
}

LevelCheck::Findings LevelCheck::CheckReferences(const KQMiniLevelProfile& entry) const {
  Findings findings;
  CheckTutorial(entry.PreLevelTutorialID, TutorialTriggerPoints::TapNode, {findings, "/PreLevelTutorialID"});
  return findings;
}

LevelCheck::Findings LevelCheck::CheckReferences(const KQWorldProfile& world) const {
  Findings findings;
  // Themes are compared only if the presets could be read. The tutorials of gates are checked in
  // any case.
  if (_presets && !ListUtils::Contains(_presets->ThemeIds, world.ThemeName))
    ReferenceReporter(findings, "/ThemeName").Unknown("theme", world.ThemeName, _presets->ThemeIds);
  for (size_t i = 0; i < world.Nodes.size(); ++i) {
    // The cast is null for nodes of other kinds. They still count for i, since the finding has to
    // give the index in the whole list of nodes.
    const auto* gate = dynamic_cast<const GateNodeProfile*>(world.Nodes[i].get());
    if (gate)
      CheckTutorial(gate->TutorialID, TutorialTriggerPoints::TapNode,
                    {findings, fmt::format("/Nodes/{}/TutorialID", i)});
  }
  return findings;
}

LevelCheck::Findings LevelCheck::CheckReferences(const KQSessionProfile& level) const {
  Findings findings;
  ReferenceReporter report(findings, "");
  if (level.Moves < 1) report.At("/Moves").Fault("the level needs at least one move");
  // The size is tested first, because an empty list has no StarGoals[0]. Then adjacent_find looks
  // for a score that is at least as high as the next: 100, 200, 300 pass, while 100, 200, 200 are
  // reported. Since the first score is above 0 and the others rise, it is enough to compare the
  // first one with 1.
  if (level.StarGoals.size() != 3 || level.StarGoals[0] < 1) {
    report.At("/StarGoals").Fault("the level needs scores above 0 for three stars");
  } else if (std::ranges::adjacent_find(level.StarGoals, std::greater_equal()) != level.StarGoals.end()) {
    report.At("/StarGoals").Fault("each star needs a higher score than the one before");
  }
  CheckPlaces(*level.Board, report.At("/Board/Cells"));
  // Each field has its own trigger point, so a topic that is valid at the start of a level can be
  // unknown at its end.
  if (const auto tutorials = level.TutorialProfile) {
    using Points = TutorialTriggerPoints;
    const ReferenceReporter at = report.At("/TutorialProfile");
    CheckTutorial(tutorials->AtLevelBeginTutorialID, Points::EnterLevel, at.At("/AtLevelBeginTutorialID"));
    CheckTutorial(tutorials->InLevelTutorialConcept, Points::MidLevel, at.At("/InLevelTutorialConcept"));
    CheckTutorial(tutorials->AtLevelEndTutorialID, Points::ExitLevel, at.At("/AtLevelEndTutorialID"));
  }
  // The checks below need the presets. What was found so far is still returned.
  if (!_presets) return findings;
  if (const auto* orders = dynamic_cast<const FulfillOrdersSessionProfile*>(&level)) {
    for (size_t i = 0; i < orders->Customers.size(); ++i) {
      const auto& customer = *orders->Customers[i];
      ReferenceReporter at = report.At("/Customers/" + std::to_string(i));
      CheckCustomer(customer.CustomerName, at);
      if (customer.AmountRequested < 1)
        at.Fault("the customer \"{}\" orders nothing: AmountRequested is missing", customer.CustomerName);
    }
  }
  if (const auto* fight = dynamic_cast<const BossModeSessionProfile*>(&level)) {
    CheckBoss(fight->Boss->CharacterName, report.At("/Boss"));
    if (fight->Boss->Health < 1) report.At("/Boss").Fault("the boss lacks its Health");
  }
  return findings;
}

// Plays the level with one seed after the other and stops at the third win: wins with the seeds 2,
// 5 and 9 end it after nine plays, without a finding. One or two wins in all 20 plays give advice.
// Without a win, one more play by TirelessPlayer, with seed 1, tells a hard level from an
// impossible one.
LevelCheck::Findings LevelCheck::Play(const std::shared_ptr<const KQSessionProfile>& level) const {
  Findings findings;
  if (!_presets) return findings;
  ReferenceReporter report(findings, "");
  try {
    int won = 0;
    for (int seed = 1; seed <= Plays; ++seed) {
      UnattendedPlay play(level, _presets, seed);
      won += PlayToEnd<AttentivePlayer>(play).HasWon ? 1 : 0;
      if (won == EnoughWins) return findings;
    }
    if (won > 0) {
      report.Advice("the computer has won only {} of {} plays with {} moves", won, Plays, level->Moves);
      return findings;
    }
    UnattendedPlay play(level, _presets, 1);
    const UnattendedPlay::Result result = PlayToEnd<TirelessPlayer>(play);
    if (result.HasWon) {
      report.Advice("the computer has won none of {} plays with {} moves", Plays, level->Moves);
    } else if (result.HasNoMoveLeft) {
      // This is about the board and not about the limit of moves, so additional moves wouldn't
      // help and the missed goals aren't listed.
      report.Fault("the level can't be won: the board runs out of possible moves");
    } else {
      report.Fault("the level can't be won, even with {} more moves: {}", ManyMoves,
                   DescribeMissedGoals(play.Session->GetCommunication()));
    }
  } catch (const std::exception& error) {
    // An exception while the level is set up or played becomes a finding of this level, so the
    // caller can go on with others.
    report.Fault("the level can't be played: {}", error.what());
  }
  return findings;
}
