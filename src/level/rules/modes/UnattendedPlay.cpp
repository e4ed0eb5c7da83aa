/*
 * Plays a level from loading to the final summary without a view. The constructor creates the
 * session and attaches the routine; Run loads, builds and starts it, then drives it cycle by cycle
 * and answers the sequences that would wait for a player or a view. A responder gathers the result
 * from the update packages as they pass.
 */
#include "level/rules/modes/UnattendedPlay.h"

#include "level/engine/session/LevelLimitModule.h"
#include "level/engine/session/Ping.h"
#include "level/match3/boosters/ContinueGameMechanic.h"
#include "level/match3/lifecycle/GameOverSummaryMechanic.h"
#include "level/rules/modes/MakeLevelSession.h"
#include "level/rules/session/KQLevelAdditions.h"
#include "level/rules/session/KQRequiredLevelDataProfile.h"
#include "level/rules/session/KQSessionProfile.h"

namespace {

/// Turns of the shipped levels take up to 1200 cycles, those with only three colours more than 10,000.
constexpr int MaxBusyCycles = 100000;

/// Stores the result of the play.
class ResultReader : public SessionResponder {
 public:
  KIND(ResultReader, SessionResponder)
  void RespondToPackageContainer(const std::shared_ptr<BaseUpdatePackage>& container) override {
    for (const auto& package : GetAllIndividualPackages(container)) {
      if (As<GameWonUpdate>(package.get())) {
        // Read as soon as the win is reported, because the summary branch doesn't supply the
        // moves. Without a win the value stays 0.
        Result.MovesLeft = SessionCallbacks->GetCommunicator<MoveLimitCommunicator>()->GetMoves();
      } else if (const auto* summary = As<GameSummaryUpdate>(package.get())) {
        Result.HasWon = summary->HasWon;
        Result.HasNoMoveLeft = summary->HasNoMoveLeft;
        Result.Stars = summary->Stars;
        Result.Score = summary->FinalScore;
      }
    }
  }
  UnattendedPlay::Result Result;
};

}  // namespace

// Session is declared before _level, so *level is read before the pointer is moved away.
UnattendedPlay::UnattendedPlay(std::shared_ptr<const KQSessionProfile> level,
                               std::shared_ptr<const KQRequiredLevelDataProfile> data, int32_t seed)
    : Session(MakeLevelSession(*level, std::make_shared<KQLevelAdditions>(), seed)),
      _level(std::move(level)),
      _data(std::move(data)) {
  _routine->Attach(*Session);
}

UnattendedPlay::Result UnattendedPlay::Run() {
  // Added before loading, so that the reader is in place for all packages of the play.
  const auto reader = Session->AddResponder<ResultReader>();
  // Stays in force until Run returns, so it covers building the board as well as the turns.
  const LevelSessionRandomManager::Scope random(Session->GetRandom());
  Session->LoadSessionInformation();
  Session->PopulateWithLevelProfile(nullptr, _level, _data);
  Session->BuildSession(*_level, *_data);
  Session->PrepareForStart();
  Session->Start();
  for (int idleCycles = 0, busyCycles = 0;;) {
    const auto response = _routine->RunSessionCycle(*Session, true);
    if (response == LevelSessionRoutine::Response::Break) return reader->Result;
    if (response == LevelSessionRoutine::Response::Continue) {
      // Counts cycles without a pause: the 100,000th in a row still passes, the next one throws.
      if (++busyCycles > MaxBusyCycles) throw std::runtime_error("the turn never ends");
      idleCycles = 0;
      continue;
    }
    busyCycles = 0;
    const std::vector<std::string> active = _routine->GetAllActiveSequenceIDs();
    // The last active sequence is taken as the one that holds up the play.
    const std::string waiting = active.empty() ? "" : active.back();
    if (waiting == KQLevelSession::SequenceInsertCoinOrLose) {
      // Answers the offer to continue with false and no items, which declines it.
      _routine->Ping(std::make_shared<InputPing>(
          std::make_shared<ContinueGameEvent>(false, std::vector<std::string>())));
    } else if (waiting == KQLevelSession::SequenceGameDelay ||
               waiting == KQLevelSession::SequenceBlockInput || waiting == KQLevelSession::SequenceComplete) {
      // No view will report that it has finished, so the sequence is ended by hand.
      _routine->ExitSequence(waiting);
    } else if (++idleCycles > 1) {
      // A computer player would have made its move by the second idle cycle.
      throw std::runtime_error("nobody acts in the sequence \"" + waiting + "\"");
    }
  }
}
