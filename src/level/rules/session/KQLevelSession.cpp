/*
 * Sets up a play of a level and hands its first state to the view. The setup methods register
 * input receivers and communicators, LoadCommunicators creates the board and its patterns, and
 * then the level's score goals, moves and board profile are loaded. BuildSession makes the board
 * valid and sends the packages. The later steps fetch communicators by type and use them without a
 * null check, so registration has to come first.
 */
#include "level/rules/session/KQLevelSession.h"

#include "level/engine/session/CellPositionInputEvent.h"
#include "level/engine/session/EventCommunicator.h"
#include "level/engine/session/LevelLimitModule.h"
#include "level/engine/session/LimitCheckMechanic.h"
#include "level/engine/session/ScorePackage.h"
#include "level/engine/session/SessionReadyUpdate.h"
#include "level/match3/board/MatchThreeSquareLayout.h"
#include "level/match3/boosters/ContinueGameMechanic.h"
#include "level/match3/boosters/MidGameBoosterInputMechanic.h"
#include "level/match3/input/LevelMoveValidationWorker.h"
#include "level/match3/lifecycle/LevelCheatInputMechanic.h"
#include "level/match3/lifecycle/QuitGameInputMechanic.h"
#include "level/match3/matching/MatchCommunicator.h"
#include "level/match3/powerups/PowerupCommunicator.h"
#include "level/match3/stages/StageCommunicator.h"
#include "level/rules/board/KQBoardFactory.h"
#include "level/rules/powerups/KQBoardCommunicator.h"
#include "level/rules/scoring/KQScoreModule.h"
#include "level/rules/session/KQGameStartMechanic.h"
#include "level/rules/session/KQLevelAdditions.h"
#include "level/rules/session/KQRequiredLevelDataProfile.h"
#include "level/rules/session/KQSessionProfile.h"

// Ties each receiver to the sequence whose id it requires: continuing the game belongs to
// INSERT_COIN_OR_LOSE, the other four to PLAYER_INPUT.
void KQLevelSession::SetupInputReceivers() {
  AddInputReceiver<CellPositionLevelInputReceiver>()->RequiredSequenceId = SequencePlayerInput;
  AddInputReceiver<ContinueGameInputReceiver>()->RequiredSequenceId = SequenceInsertCoinOrLose;
  AddInputReceiver<MidGameBoosterSelectionInputReceiver>()->RequiredSequenceId = SequencePlayerInput;
  AddInputReceiver<QuitGameInputReceiver>()->RequiredSequenceId = SequencePlayerInput;
  AddInputReceiver<LevelCheatInputReceiver>()->RequiredSequenceId = SequencePlayerInput;
}

void KQLevelSession::SetupCommunicators() {
  AddCommunicator<EventCommunicator>();
  AddCommunicator<MatchCommunicator>();
  const auto* powerups = AddCommunicator<PowerupCommunicator>();
  AddCommunicator<CellPositionInputCommunicator>();
  AddCommunicator<InitialCellTouchInputCommunicator>();
  AddCommunicator<ScoreCommunicator>();
  auto& board = *AddCommunicator<KQBoardCommunicator>();
  board.UsesMatchFormations = true;
  // The lambda keeps a plain pointer, so the powerup communicator has to be added before the board
  // and live as long as this callback. It looks up the rules when it's called, so it also sees
  // those that LoadCommunicators adds later.
  board.DoesMatchIdentifierResultInFormation = [powerups](const std::string& patternId) {
    return powerups->DoesHavePowerupForMatchType(patternId);
  };
  AddCommunicator<MoveLimitCommunicator>();
  AddCommunicator<QuitGameInputCommunicator>();
  AddCommunicator<LevelCheatInputCommunicator>();
  AddCommunicator<ContinueGameCommunicator>();
  AddCommunicator<MidGameBoosterSelectionCommunicator>();
  AddCommunicator<BoosterCommunicator>();
  AddCommunicator<StageCommunicator>();
}

void KQLevelSession::LoadCommunicators() {
  const auto* factory = As<KQBoardFactory>(Factory.get());
  if (!factory) return;
  auto& board = *GetCommunicator<KQBoardCommunicator>();
  // The level isn't known yet, so the size comes from a default profile, which gives 9 columns and
  // 8 rows. The patterns are made afterwards because they need the cell relationships of the
  // created board.
  board.Create(Factory->MakeBaseBoardLayout(KQSessionProfile().GetBoardSize()), *Factory);
  MakeBaseMatchAndPowerupPatterns(board.CellRelationships());
  GetCommunicator<BoosterCommunicator>()->Factory = factory->Boosters;
}

bool KQLevelSession::PopulateWithLevelProfile(std::shared_ptr<const NodeProfile> node,
                                              std::shared_ptr<const LevelProfile> profile,
                                              std::shared_ptr<const RequiredLevelDataProfile> data) {
  // The type is tested before the pointers are moved. For a null profile or one of another game,
  // && stops here and the base class never receives the data.
  return dynamic_cast<const KQSessionProfile*>(profile.get()) &&
         LevelSession::PopulateWithLevelProfile(std::move(node), std::move(profile), std::move(data));
}

void KQLevelSession::LoadCommunicatorsWithLevelProfile(const LevelProfile& profile,
                                                       const RequiredLevelDataProfile& data) {
  const auto* level = dynamic_cast<const KQSessionProfile*>(&profile);
  const auto* factory = As<KQBoardFactory>(Factory.get());
  const auto* global = dynamic_cast<const KQRequiredLevelDataProfile*>(&data);
  if (!level || !factory || !global) return;

  auto score = std::make_shared<KQScoreModule>();
  // This pointer shares ownership of the whole global profile but points to its ScoreRules, so the
  // rules aren't copied and stay alive with the module. It requires that data is the object that
  // GetGlobalProfile holds.
  score->LoadProfile(std::shared_ptr<const KQScoringRulesProfile>(GetGlobalProfile(), &global->ScoreRules));
  score->LoadStars(level->StarGoals);
  GetCommunicator<ScoreCommunicator>()->AddModule(std::move(score));
  auto moves = std::make_shared<MoveLimitationModule>();
  moves->LoadMoves(level->Moves);
  GetCommunicator<MoveLimitCommunicator>()->AddModule(std::move(moves));
  GetCommunicator<KQBoardCommunicator>()->Load(level->GetBoardProfile());

  const auto* additions = dynamic_cast<const KQLevelAdditions*>(GetAdditions().get());
  if (!additions) return;
  // Boosters come last, when score, moves and board are loaded. An id that the factory can't make
  // is skipped, and an id listed twice is used twice. The game start mechanic has to exist by now,
  // as it collects the boosters.
  for (const std::string& id : additions->IncludedPreBoosters) {
    const auto booster = factory->Boosters->Make(id);
    if (!booster) continue;
    _gameStartMechanic->PreBoosters.push_back(booster);
    booster->Use(Booster::Time::Pre, nullptr, GetCommunication(), GetWorkers(), nullptr, "");
  }
}

void KQLevelSession::BuildSession(const LevelProfile& profile, const RequiredLevelDataProfile& global) {
  LevelSession::BuildSession(profile, global);
  if (!dynamic_cast<const KQSessionProfile*>(&profile)) return;
  // The board has to be final before the creation package at the end is made from it.
  CreateValidBoard();

  auto ready = std::make_shared<SessionReadyUpdate>();
  ready->Setup = profile.GetSetup();
  ready->Node = GetNodeProfile();
  ready->Level = GetLevelProfile();
  GetExporter().Send(std::move(ready));
  GetExporter().Send(std::make_shared<ScorePackage>());
  auto moves = std::make_shared<MoveUpdate>();
  moves->Moves = GetCommunicator<MoveLimitCommunicator>()->GetMoves();
  GetExporter().Send(std::move(moves));
  const auto& board = *GetCommunicator<KQBoardCommunicator>();
  auto creation = std::make_shared<MatchThreeBoardCreationUpdate>();
  // The package gets its own EdgeRules object. The cast to a reference throws std::bad_cast if the
  // layout doesn't implement IEdgeRulesLayout.
  creation->Edges =
      std::make_shared<EdgeRules>(dynamic_cast<const IEdgeRulesLayout&>(board.Layout()).GetEdges());
  GetExporter().Send(board.MakeBoardCreationPackage(std::move(creation)));
}

void KQLevelSession::CreateValidBoard() {
  GetLevelValidationWorker()->CreateValidBoard();
}
