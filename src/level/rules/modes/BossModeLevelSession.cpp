/*
 * Runs a boss level by adding a boss module to the stage and boss mechanics to the sequences
 * inherited from the general session. Loading turns the level's boss data and the customer presets
 * into a BossModule, and building then sends the stage to the exporter. During play, the
 * overridden sequence methods first take the general version and then insert or append their own
 * steps. The inserted steps are placed relative to KQCrushMechanic and CustomMechanic.
 */
#include "level/rules/modes/BossModeLevelSession.h"

#include "framework/core/Log.h"
#include "level/engine/session/GoalCheckMechanic.h"
#include "level/match3/hits/CustomMechanic.h"
#include "level/rules/boss/BossAttack.h"
#include "level/rules/boss/BossMechanics.h"
#include "level/rules/boss/BossModule.h"
#include "level/rules/modes/BossModeSessionProfile.h"
#include "level/rules/powerups/CreatePowerupAttemptMechanic.h"
#include "level/rules/session/KQRequiredLevelDataProfile.h"

const Logger logger("BossModeLevelSession");

// The type test must stay first: it reads the profile before it is moved away, and a null or
// foreign profile gives false without touching the base class.
bool BossModeLevelSession::PopulateWithLevelProfile(std::shared_ptr<const NodeProfile> node,
                                                    std::shared_ptr<const LevelProfile> profile,
                                                    std::shared_ptr<const RequiredLevelDataProfile> data) {
  return dynamic_cast<const BossModeSessionProfile*>(profile.get()) &&
         KQGeneralLevelSession::PopulateWithLevelProfile(std::move(node), std::move(profile),
                                                         std::move(data));
}

void BossModeLevelSession::LoadCommunicatorsWithLevelProfile(const LevelProfile& profile,
                                                             const RequiredLevelDataProfile& data) {
  KQGeneralLevelSession::LoadCommunicatorsWithLevelProfile(profile, data);
  const auto* level = dynamic_cast<const BossModeSessionProfile*>(&profile);
  const auto* global = dynamic_cast<const KQRequiredLevelDataProfile*>(&data);
  // With a profile of another type the session gets no boss module.
  if (!level || !global) return;
  std::vector<ElementSet> weaknesses;
  for (const std::string& key : level->Boss->Weaknesses) weaknesses.push_back(ElementSet::MakeFromKey(key));
  // This preset only concerns taunting and may be missing. The warning covers null and values
  // below 1, and loading goes on in both cases.
  const auto preset = global->CustomerPresets.GetCustomerByName(GetDefaultBoss());
  if (!preset || preset->MaxIgnoredTurnsBeforeCustomerTaunt < 1)
    logger.Warn("The preset \"{}\" gives no turns after which the boss taunts: it never does.",
                GetDefaultBoss());
  auto stage = std::make_shared<BossModule>(preset, level->Boss, std::move(weaknesses));
  // A second lookup, by the name in the level, replaces the module's character name only if that
  // preset exists.
  const auto character = global->CustomerPresets.GetCustomerByName(level->Boss->CharacterName);
  if (character) stage->CharacterName = character->CharacterName;
  if (!stage->ActiveBoss.DefaultAttack)
    logger.Warn("The boss of level \"{}\" has no default attack.", level->UniqueIdentifier);
  // Ownership passes to the stage here, so the checks and changes on the module come before this
  // line.
  GetCommunicator<StageCommunicator>()->AddModule(std::move(stage));
}

// The package is made last, after the base class has finished building the session.
void BossModeLevelSession::BuildSession(const LevelProfile& profile, const RequiredLevelDataProfile& global) {
  KQGeneralLevelSession::BuildSession(profile, global);
  GetExporter().Send(GetCommunicator<StageCommunicator>()->MakeStageCreationPackage());
}

KQLevelSession::Steps BossModeLevelSession::MatchEventLoopingResponseSequence() {
  Steps response = KQGeneralLevelSession::MatchEventLoopingResponseSequence();
  // The place is found by type, so it depends on the general sequence containing KQCrushMechanic.
  response->InsertMechanicBeforeMechanicType<BossHitMechanic, KQCrushMechanic>();
  return response;
}

KQLevelSession::Steps BossModeLevelSession::PostResponseEventOptionsSequence(
    const std::string& endFullSequence) {
  Steps options = KQGeneralLevelSession::PostResponseEventOptionsSequence(endFullSequence);
  // Both go before CustomMechanic, and the order of the calls matters: the health drop is inserted
  // first and so comes ahead of the boss's AI.
  options->InsertMechanicBeforeMechanicType<BossRoundHealthDropMechanic, CustomMechanic>();
  options->InsertMechanicBeforeMechanicType<BossAiMechanic, CustomMechanic>();
  return options;
}

// Adds the health drop as a further sequence, after those of the general session.
KQLevelSession::Container BossModeLevelSession::GetPreGameDeterminationSequence() {
  Container determination = KQGeneralLevelSession::GetPreGameDeterminationSequence();
  auto steps = std::make_shared<LevelMechanicSequence>();
  steps->AddMechanic<BossRoundHealthDropMechanic>();
  determination->AddSequence(std::move(steps));
  return determination;
}

// Replaces the inherited check instead of extending it; the base version is not called.
std::shared_ptr<GoalCheckMechanic> BossModeLevelSession::GetGoalCompletedCheckMechanic() {
  return std::make_shared<GoalCheckMechanic>();
}

KQLevelSession::Container BossModeLevelSession::EndOfTurnSequence() {
  Container end = KQGeneralLevelSession::EndOfTurnSequence();
  auto steps = std::make_shared<LevelMechanicSequence>();
  // Appended after the general end of turn, so a taunt comes after its other steps.
  steps->AddMechanic<BossTauntMechanic>();
  end->AddSequence(std::move(steps));
  return end;
}
