// Plays each level 200 times with each of two computer players: one makes random valid swaps, the other plays
// towards the level's goal. The results are used for tuning the levels. Without level ids, all shipped levels
// are played.
//
// Usage: levels [--fingerprints] DATA_FOLDER [LEVEL_ID...]
//
// Fingerprints show whether all plays are identical in every move. Print them before and after a change that
// must not affect plays, and compare them.
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <numeric>

#include "framework/core/Json.h"
#include "framework/profiles/ReadingFile.h"
#include "level/engine/board/BoardCommunicator.h"
#include "level/match3/elements/MatchThreeElement.h"
#include "level/match3/stages/OrderModule.h"
#include "level/rules/ai/AttentivePlayer.h"
#include "level/rules/files/KQLevelProfileParser.h"
#include "level/rules/modes/UnattendedPlay.h"
#include "level/rules/session/KQRequiredLevelDataProfile.h"
#include "level/rules/session/KQSessionProfile.h"

namespace {

// Seeds run from 1 to this number, so each play weighs 0.5 % in the win rate and reruns use the
// same seeds.
constexpr int Plays = 200;

std::string ReadFile(const std::filesystem::path& path) {
  std::ifstream file(path);
  if (!file) throw std::runtime_error("cannot read " + path.string());
  return {std::istreambuf_iterator<char>(file), {}};
}

// Must be called before Run, as the session has no one to make moves until then. Player needs the
// members SequencePlayerInput, AiLevel and Strength.
template <class Player>
void AddPlayer(UnattendedPlay& play) {
  const auto player = play.Session->AddResponder<Player>();
  player->SequencePlayerInput = KQLevelSession::SequencePlayerInput;
  player->AiLevel = AiResponder::AiLevelToddler;
  player->Strength = AiResponder::MaxStrength;
}

/// Hashes every update package of a play, and the board at the time of each package.
class Fingerprint : public SessionResponder {
 public:
  KIND(Fingerprint, SessionResponder)
  void RespondToPackageContainer(const std::shared_ptr<BaseUpdatePackage>& container) override {
    Add(WriteJson(*container));
    std::string board;
    for (const Cell* cell : SessionCallbacks->GetCommunicator<BoardCommunicator>()->Layout().GetAllCells()) {
      cell->ForEachElement([&](const CellElement& element) {
        const CellPosition from = element.LastPosition.value_or(CellPosition{-9, -9});
        // The cast is unchecked, so every element on the board must be a MatchThreeElement. An
        // element without a last position is written with -9 -9, which keeps the number of fields
        // the same.
        board += fmt::format("{} {} {} {} {},", element.ElementId, element.UniqueId,
                             static_cast<const MatchThreeElement&>(element).MovementTick, from.A, from.B);
      });
      // Also written for empty cells, so the text shows which cell an element is in: of two cells,
      // "x,//" has it in the first and "/x,/" in the second.
      board += '/';
    }
    Add(board);
  }
  // Only the kind of the object enters the hash, not its content.
  void DirectUpdate(const std::shared_ptr<RuleObject>& object, const std::string&, LevelMechanic*,
                    LevelCommunicationAccessor*, LevelSequence*) override {
    Add(object->GetKind().Name());
  }
  // Continues the hash across calls without marking where one text ends: "ab" and then "c" gives
  // the same value as "abc". Callers put separators into the text where that matters.
  void Add(std::string_view text) {
    // FNV-1a: XOR comes before the multiplication, and the order of the letters matters. Without
    // the cast, letters above 127 would be sign-extended where char is signed, and the hash would
    // differ between platforms.
    for (const char letter : text) Value = (Value ^ static_cast<unsigned char>(letter)) * 0x100000001b3;
  }

  uint64_t Value = 0xcbf29ce484222325;
};

/// Prints a hash over all plays, including the state of each random generator at the end.
template <class Player>
void PrintFingerprint(const std::string& name, const std::shared_ptr<const KQSessionProfile>& level,
                      const std::shared_ptr<const KQRequiredLevelDataProfile>& data) {
  // Never joins a session; it only serves to combine the hashes of the single plays through Add.
  Fingerprint all;
  for (int seed = 1; seed <= Plays; ++seed) {
    UnattendedPlay play(level, data, seed);
    AddPlayer<Player>(play);
    const auto fingerprint = play.Session->AddResponder<Fingerprint>();
    play.Run();
    // Drawing one more number stands for the generator's state, so a play that consumed a
    // different amount of randomness is likely to show even if its packages are equal. The draw
    // changes the generator, so it has to come after Run.
    all.Add(fmt::format("{} {},", fingerprint->Value, play.Session->GetRandom().NextInt(0, 1 << 30)));
  }
  std::printf("%s %016llx\n", name.c_str(), static_cast<unsigned long long>(all.Value));
  std::fflush(stdout);
}

/// Best progress towards each goal in lost plays.
class Shortfalls {
 public:
  // Expects a session whose play is over and lost. Levels with orders are noted per customer, all
  // others as one goal in percent, where a missing stage or goal counts as 0.
  void Add(const LevelCommunicationAccessor& session) {
    const auto* stage = session.GetCommunicator<StageCommunicator>();
    const auto* orders = stage ? stage->GetModuleAs<OrderModule>() : nullptr;
    if (!orders) {
      const float progress = stage && stage->HasGoal() ? stage->GetGoalProgress() : 0;
      return Note("the goal", static_cast<int>(100 * progress), 100);
    }
    // A lost play can leave customers in any of these lists. The completed ones are needed too,
    // because they raise the best result to the full amount and so keep the goal out of Print.
    for (const auto* customers :
         {&orders->CompletedCustomers, &orders->ActiveCustomers, &orders->WaitingCustomers}) {
      for (const auto& customer : *customers) {
        Note(customer->UniqueId + " " + customer->Name, customer->Order.Delivered, customer->Order.Amount);
      }
    }
  }
  // Lists only goals that no lost play reached. If one play reached the first goal and another
  // play the second, nothing is printed, although no play was won.
  void Print(const std::string& name) const {
    for (const auto& [goal, best] : _bestByGoal) {
      if (best.Reached < best.Wanted)
        std::printf("%s_never_won %s: %d of %d at best\n", name.c_str(), goal.c_str(), best.Reached,
                    best.Wanted);
    }
  }

 private:
  struct Best {
    int Reached = 0, Wanted = 0;
  };
  // Keeps the maximum over all plays: 3, 7 and then 5 of 10 leaves 7 of 10. A new goal starts at
  // 0, and the wanted amount is the one noted last.
  void Note(const std::string& goal, int reached, int wanted) {
    Best& best = _bestByGoal[goal];
    best = {std::max(best.Reached, reached), wanted};
  }

  OrderedMap<std::string, Best> _bestByGoal;
};

// Has the same signature as PrintFingerprint, so that main can choose between the two with one
// expression.
template <class Player>
void PlayOften(const std::string& name, const std::shared_ptr<const KQSessionProfile>& level,
               const std::shared_ptr<const KQRequiredLevelDataProfile>& data) {
  int wins = 0;
  std::array<int, 4> stars{};
  std::vector<int> movesLeft, scores;
  Shortfalls shortfalls;
  for (int seed = 1; seed <= Plays; ++seed) {
    UnattendedPlay play(level, data, seed);
    AddPlayer<Player>(play);
    const UnattendedPlay::Result result = play.Run();
    if (!result.HasWon) {
      shortfalls.Add(play.Session->GetCommunication());
      continue;
    }
    ++wins;
    movesLeft.push_back(result.MovesLeft);
    // The index is the number of stars, 0 to 3. Any other number makes at() throw, which ends the
    // program through the handler of main.
    ++stars.at(static_cast<size_t>(result.Stars));
    scores.push_back(result.Score);
  }
  std::printf("%s_won %.1f %%\n", name.c_str(), 100.0 * wins / Plays);
  // Everything below divides by the wins or indexes lists that are empty without a win.
  if (wins == 0) return shortfalls.Print(name);
  std::ranges::sort(scores);
  std::printf("%s_moves_left %.1f moves\n", name.c_str(),
              static_cast<double>(std::accumulate(movesLeft.begin(), movesLeft.end(), 0)) / wins);
  // 95 % quantile: exceeded in 5 % of the wins.
  std::ranges::sort(movesLeft);
  // With 40 wins the index is 40 * 95 / 100 = 38, the second highest value. As the percentage is
  // below 100, the index stays within the list.
  std::printf("%s_moves_left_by_luck %d moves\n", name.c_str(), movesLeft[movesLeft.size() * 95 / 100]);
  // Wins without a star are left out here, but count in the divisor, so the shares can add up to
  // less than 100 %.
  for (size_t count = 1; count < stars.size(); ++count) {
    std::printf("%s_%zu_stars %.1f %%\n", name.c_str(), count, 100.0 * stars[count] / wins);
  }
  // Quantiles of the winning scores, in percent.
  for (const size_t percent : {2, 40, 80}) {
    // Relies on the scores being sorted above. With 150 wins the indices are 3, 60 and 120, so
    // about 98 %, 60 % and 20 % of the wins reach the printed scores.
    std::printf("%s_score_above_%zu %d points\n", name.c_str(), percent,
                scores[scores.size() * percent / 100]);
  }
}

}  // namespace

// The try block spans the whole function, so an unreadable file or an exception during a play ends
// the run with a message and exit code 1.
int main(int argc, char** argv) try {
  const bool printsFingerprints = argc > 1 && std::string_view(argv[1]) == "--fingerprints";
  // Skips the program's name and, if given, the option. The minimum keeps the range valid even if
  // argc is 0.
  const std::vector<std::string> arguments(argv + (printsFingerprints ? 2 : std::min(argc, 1)), argv + argc);
  const std::filesystem::path folder = arguments.empty() ? "data" : arguments[0];
  const KQLevelProfileParser& parser = KQLevelProfileParser::Instance();
  ProfileParser::AddConverters(parser.MakeConverters());
  const auto data = std::static_pointer_cast<KQRequiredLevelDataProfile>(
      KQGlobalProfileParser().Import(ReadFile(folder / "Presets/RequiredGlobalPresets.json")));
  // The negation adds 1 if a folder was given and 0 otherwise, so the range is valid for an empty
  // list, too.
  std::vector<std::string> ids(arguments.begin() + !arguments.empty(), arguments.end());
  const std::filesystem::path levels = folder / "Universes/Levels";
  if (ids.empty()) {
    for (const auto& entry : std::filesystem::directory_iterator(levels)) {
      const std::string name = entry.path().stem().string();
      // The prefix also excludes the MiniLevel_ files, which are read together with their level
      // below. Six is the length of "Level_".
      if (name.starts_with("Level_")) ids.push_back(name.substr(6));
    }
    // The order of a directory iterator is unspecified; sorting makes the outputs of two runs
    // comparable. Ids are compared as text, so "10" comes before "2".
    std::ranges::sort(ids);
  }
  for (const std::string& id : ids) {
    const ReadingFile file("level " + id);
    // Read first, because importing the level needs its Setup. If this import fails, or the level
    // isn't a KQSessionProfile, the level is null and the run stops.
    const auto entry =
        ProfileParser::ImportProfile<MiniLevelProfile>(ReadFile(levels / ("MiniLevel_" + id + ".json")));
    const auto level = entry ? std::dynamic_pointer_cast<KQSessionProfile>(parser.ImportLevel(
                                   entry->Setup, ReadFile(levels / ("Level_" + id + ".json"))))
                             : nullptr;
    // The reason was logged.
    if (!level || !data) return 1;
    const auto playAnySwap =
        printsFingerprints ? PrintFingerprint<SwapAiResponder> : PlayOften<SwapAiResponder>;
    const auto playFairly =
        printsFingerprints ? PrintFingerprint<AttentivePlayer> : PlayOften<AttentivePlayer>;
    playAnySwap("level_" + id + "_any_swap", level, data);
    playFairly("level_" + id + "_fair", level, data);
  }
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
