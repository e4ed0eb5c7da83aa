/*
 * Supplies the parameters that the analytics events of a level have in common. The constructor
 * captures what is known about the level before play, and the rest is read from the session's
 * communicators when an event is prepared. The number of remaining moves can be frozen with
 * `SaveFinalMovesLeft`, after which later events use that number. Communicators for moves, goals
 * and extra moves are optional here, and what they would supply is left out or replaced by a
 * default.
 */
#include "meta/progress/KQStandardLevelAnalytics.h"

#include "context/KQAnalyticsOptions.h"
#include "level/engine/profiles/SessionSetup.h"
#include "level/engine/session/ILevelSessionAccessor.h"
#include "level/engine/session/LevelLimitModule.h"
#include "level/match3/boosters/ContinueGameMechanic.h"
#include "level/match3/stages/StageCommunicator.h"
#include "meta/catalogue/UniverseSelector.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/LevelProgressProfile.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"

using Parameters = KQAnalyticsParameterOptions;

KQStandardLevelAnalytics::KQStandardLevelAnalytics(const LevelSelection* selection) {
  // The defaults remain for a level that isn't on the map: not hard, not won before and without a
  // history.
  if (!selection || !selection->Node) return;
  _node = selection->Node;
  _location = LevelLocation(_node.get(), selection->UniqueIdentifier);
  const auto* mini = dynamic_cast<const KQMiniLevelProfile*>(selection->Mini().get());
  _isHard = mini && mini->IsHardLevel;
  const auto saga = Services::Need<PlayerManager>().UniverseProgressModule.GetActiveSagaMapProgressProfile();
  const auto level = saga ? saga->GetLevelProgress(_node.get(), selection->UniqueIdentifier, false) : nullptr;
  // Read once at construction. After a win is recorded the profile has stars, and a first win
  // would look like a replay.
  _hasWonBefore = level && level->DidComplete();
}

std::shared_ptr<LevelHistoryData> KQStandardLevelAnalytics::GetLevelHistory() const {
  if (!_node) return nullptr;
  return Services::Need<PlayerManager>().PlayerData().History.Game.GetLevelHistory(_node.get(), _location);
}

void KQStandardLevelAnalytics::SaveFinalMovesLeft(ILevelSessionAccessor& session) {
  _finalMovesLeft = session.GetCommunicator<MoveLimitCommunicator>()->GetMoves();
}

void KQStandardLevelAnalytics::AddStandardParametersIfMissing(AnalyticsParameters& data,
                                                              ILevelSessionAccessor& session) const {
  const auto setup = session.GetSessionSetup();
  // The helpers below write into this separate set with `Set`. Only the loop at the end merges it
  // into the caller's data, so the caller's values stay.
  AnalyticsParameters standard = {{Parameters::LevelMode, GetLevelMode(setup ? setup->Id : "")},
                                  {Parameters::LevelReplayed, _hasWonBefore ? "Yes" : "No"},
                                  {Parameters::LevelBoosterUsed, NumberOfBoostersUsedThisLevel.load()},
                                  {Parameters::LevelIsHard, _isHard ? "Yes" : "No"},
                                  {Parameters::LevelOOMNumber, Run->NumberOfOutOfMovesAttempts.load()}};
  AddMovesRelatedStandardParameters(standard, session);
  AddPercentCompleteParameterIfApplicable(standard, session);
  for (const auto& [key, value] : standard) data.Add(key, value);
}

void KQStandardLevelAnalytics::AddMovesRelatedStandardParameters(AnalyticsParameters& data,
                                                                 ILevelSessionAccessor& session) const {
  const auto* moves = session.GetCommunicator<MoveLimitCommunicator>();
  // A level without a move limit gets none of the move parameters.
  if (!moves || !moves->GetMoveModule()) return;
  // The saved number takes precedence, because the current one changes when the remaining moves
  // are converted. Until a number above 0 is saved, the current one is used. With 20 moves at the
  // start and 5 saved, 15 are reported as used.
  const int left = _finalMovesLeft > 0 ? _finalMovesLeft.load() : moves->GetMoves();
  const auto* more = session.GetCommunicator<ContinueGameCommunicator>();
  data.Set(Parameters::MovesUsed, moves->GetInitialNumberOfMoves() - left);
  data.Set(Parameters::LevelNumLeftoverMoves, left);
  data.Set(Parameters::LevelTotalExtraMovesAdded, more ? more->NumberOfContinuedMoves : 0);
}

void KQStandardLevelAnalytics::AddPercentCompleteParameterIfApplicable(AnalyticsParameters& data,
                                                                       ILevelSessionAccessor& session) {
  const float progress = GetLevelGoalProgress(session);
  // The value -1 means that there is no goal, so the parameter is left out. A progress of 0 is
  // still sent.
  if (progress >= 0) data.Set(BaseAnalytics::Parameters::PercentComplete, progress);
}

float KQStandardLevelAnalytics::GetLevelGoalProgress(ILevelSessionAccessor& session) {
  const auto* stage = session.GetCommunicator<StageCommunicator>();
  // A missing communicator and a stage without a goal give the same result, which callers
  // recognize by its being negative.
  return stage && stage->HasGoal() ? stage->GetGoalProgress() : -1;
}

std::string KQStandardLevelAnalytics::GetLevelMode(const std::string& setupId) {
  static const OrderedMap<std::string, std::string> modes = {
      {"profile_level_fulfill-orders", LevelModeOptions::Fulfill},
      {"profile_level_collection", LevelModeOptions::Collect},
      {"profile_level_unpacking", LevelModeOptions::Unpacking},
      {"profile_level_harvest", LevelModeOptions::Harvest},
      {"profile_level_gather", LevelModeOptions::Gather},
      {"profile_level_boss", LevelModeOptions::Boss}};
  // Setups that aren't in the table get `None` rather than an error. A new mode needs an entry
  // here, and one in the responder's table if it is to have its own event.
  return modes.Get(setupId, LevelModeOptions::None);
}
