#include "level/rules/modes/UnattendedPlay.h"

#include "level/engine/session/LevelLimitModule.h"
#include "level/engine/session/Ping.h"
#include "level/match3/boosters/ContinueGameMechanic.h"
#include "level/match3/lifecycle/GameOverSummaryMechanic.h"
#include "level/rules/board/KQBoardFactory.h"
#include "level/rules/files/KQLevelProfileParser.h"
#include "level/rules/modes/BossModeLevelSession.h"
#include "level/rules/modes/BossModeSessionProfile.h"
#include "level/rules/modes/CollectionLevelSession.h"
#include "level/rules/modes/CollectionSessionProfile.h"
#include "level/rules/modes/FulfillOrdersLevelSession.h"
#include "level/rules/modes/GatherModeLevelSession.h"
#include "level/rules/modes/GatherModeSessionProfile.h"
#include "level/rules/modes/HarvestModeLevelSession.h"
#include "level/rules/modes/HarvestModeSessionProfile.h"
#include "level/rules/modes/UnpackingLevelSession.h"
#include "level/rules/modes/UnpackingSessionProfile.h"
#include "level/rules/session/KQLevelAdditions.h"
#include "level/rules/session/KQRequiredLevelDataProfile.h"

std::shared_ptr<KQGeneralLevelSession> MakeLevelSession(const KQSessionProfile& level,
                                                        std::shared_ptr<const LevelAdditions> additions,
                                                        int32_t seed) {
  auto factory = std::static_pointer_cast<KQBoardFactory>(
      KQLevelProfileParser::Instance().GetFactoryForSessionSetup(level.GetSetup().get()));
  std::shared_ptr<KQGeneralLevelSession> session;
  // The modes with customers of their own before the one that they derive.
  if (dynamic_cast<const UnpackingSessionProfile*>(&level)) {
    session = std::make_shared<UnpackingLevelSession>(std::move(factory));
  } else if (dynamic_cast<const CollectionSessionProfile*>(&level)) {
    session = std::make_shared<CollectionLevelSession>(std::move(factory));
  } else if (dynamic_cast<const GatherModeSessionProfile*>(&level)) {
    session = std::make_shared<GatherModeLevelSession>(std::move(factory));
  } else if (dynamic_cast<const HarvestModeSessionProfile*>(&level)) {
    session = std::make_shared<HarvestModeLevelSession>(std::move(factory));
  } else if (dynamic_cast<const FulfillOrdersSessionProfile*>(&level)) {
    session = std::make_shared<FulfillOrdersLevelSession>(std::move(factory));
  } else if (dynamic_cast<const BossModeSessionProfile*>(&level)) {
    session = std::make_shared<BossModeLevelSession>(std::move(factory));
  } else {
    session = std::make_shared<KQGeneralLevelSession>(std::move(factory));
  }
  session->Create(level.GetSetup(), std::move(additions), seed);
  return session;
}

namespace {

/// Keeps what the packages say about the play's end.
class ResultReader : public SessionResponder {
 public:
  KIND(ResultReader, SessionResponder)
  void RespondToPackageContainer(const std::shared_ptr<BaseUpdatePackage>& container) override {
    for (const auto& package : GetAllIndividualPackages(container)) {
      if (As<GameWonUpdate>(package.get())) {
        Result.MovesLeft = SessionCallbacks->GetCommunicator<MoveLimitCommunicator>()->GetMoves();
      } else if (const auto* summary = As<GameSummaryUpdate>(package.get())) {
        Result.HasWon = summary->HasWon;
        Result.Stars = summary->Stars;
        Result.Score = summary->FinalScore;
      }
    }
  }
  UnattendedPlay::Result Result;
};

}  // namespace

UnattendedPlay::UnattendedPlay(std::shared_ptr<const KQSessionProfile> level,
                               std::shared_ptr<const KQRequiredLevelDataProfile> data, int32_t seed)
    : Session(MakeLevelSession(*level, std::make_shared<KQLevelAdditions>(), seed)),
      _level(std::move(level)),
      _data(std::move(data)) {
  _routine->Attach(*Session);
}

UnattendedPlay::Result UnattendedPlay::Run() {
  const auto reader = Session->AddResponder<ResultReader>();
  const LevelSessionRandomManager::Scope random(Session->GetRandom());
  Session->LoadSessionInformation();
  Session->PopulateWithLevelProfile(nullptr, _level, _data);
  Session->BuildSession(*_level, *_data);
  Session->PrepareForStart();
  Session->Start();
  for (int idleCycles = 0;;) {
    const auto response = _routine->RunSessionCycle(*Session, true);
    if (response == LevelSessionRoutine::Response::Break) return reader->Result;
    if (response == LevelSessionRoutine::Response::Continue) {
      idleCycles = 0;
      continue;
    }
    const std::vector<std::string> active = _routine->GetAllActiveSequenceIDs();
    const std::string waiting = active.empty() ? "" : active.back();
    if (waiting == KQLevelSession::SequenceInsertCoinOrLose) {
      _routine->Ping(std::make_shared<InputPing>(
          std::make_shared<ContinueGameEvent>(false, std::vector<std::string>())));
    } else if (waiting == KQLevelSession::SequenceGameDelay ||
               waiting == KQLevelSession::SequenceBlockInput || waiting == KQLevelSession::SequenceComplete) {
      _routine->ExitSequence(waiting);
    } else if (++idleCycles > 1) {
      // A player moves in the cycle after the session began to wait.
      throw std::runtime_error("nobody acts in the sequence \"" + waiting + "\"");
    }
  }
}
