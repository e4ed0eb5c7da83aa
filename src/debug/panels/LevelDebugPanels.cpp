/*
 * Provides rows that act on the running level, choose who plays the next levels, and move the
 * player's progress. The play option and the AI settings in the level additions belong together,
 * so changes go through SetPlayOption, which updates both. Cheats reach the level as input, while
 * a forced quit ends its sequences directly and returns to the map. The unlock page only forwards
 * its taps to DebugManager.
 */
#include "debug/panels/LevelDebugPanels.h"

#include <algorithm>

#include "app/level/LevelSceneController.h"
#include "context/Debugging.h"
#include "context/KQConstants.h"
#include "debug/DebugManager.h"
#include "debug/LazyAiPlayer.h"
#include "engine/core/Engine.h"
#include "framework/core/Services.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "level/rules/ai/KQPlayerAiResponder.h"
#include "level/rules/session/KQLevelAdditions.h"
#include "level/rules/session/KQLevelSession.h"
#include "level/view/input/LevelCommandInputExtension.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/PlaythroughManager.h"
#include "presentation/scenes/BaseSceneTransitionController.h"

using Debugging = KQConstants::Debugging;
using PlayOptions = Debugging::Debug_PlayOptions;

namespace {

/// Additions for all levels selected from now on.
KQLevelAdditions& Additions() {
  // The additions must exist and be of this type; a cast of a reference to the wrong type throws
  // std::bad_cast.
  return dynamic_cast<KQLevelAdditions&>(
      *Services::Need<UniverseAccessor>().GetManager().GetSelector().GetLevelAdditions());
}

void SetPlayOption(PlayOptions option) {
  Debugging::Debug_PlayOption = option;
  // Only Player switches the AI off; the other options need it.
  if (option == PlayOptions::Player) {
    Additions().DisableAi();
  } else {
    Additions().EnableAi();
  }
}

std::string PlayOptionTitle() {
  // Indexed by the value of the option, so the order must match the enumeration. End has no name,
  // and StepPlayOption never stores it.
  constexpr const char* names[] = {"Player", "AutoWatch", "AutoQuick"};
  return names[static_cast<size_t>(Debugging::Debug_PlayOption)];
}

void StepPlayOption() {
  const auto next = static_cast<PlayOptions>(static_cast<int>(Debugging::Debug_PlayOption) + 1);
  // End marks the position after the last option, so a step from AutoQuick reaches End and wraps
  // around to Player.
  SetPlayOption(next == PlayOptions::End ? PlayOptions::Player : next);
}

void StepAi() {
  // Without an AI, the first tap only turns one on and leaves its level alone. The maximum raises
  // Player to AutoWatch but keeps AutoQuick if that is already selected.
  if (!Additions().Ai) return SetPlayOption(std::max(Debugging::Debug_PlayOption, PlayOptions::AutoWatch));
  const std::vector<std::string> choices = KQPlayerAiResponder::GetAllAiOptionsWithoutInstance();
  std::string& level = Additions().Ai->AiLevel;
  // Position of the following choice. With three choices, index 1 leads to 2, while the last index
  // leads to 3, which is out of range and wraps to the first. An unknown level is found at the
  // end, giving 4, and also wraps. The list must not be empty.
  const auto next = std::ranges::find(choices, level) - choices.begin() + 1;
  level = next < std::ssize(choices) ? choices[static_cast<size_t>(next)] : choices.front();
}

/// Takes effect in the next level.
void SwitchDynamicDifficulty() {
  if (Additions().DynamicDifficulty) {
    Additions().DisableDynamicDifficulty();
  } else {
    Additions().EnableDynamicDifficulty();
  }
}

/// Sent like an input of the player, so that replays contain it.
void Cheat(LevelCheatType type) {
  // Without a level that takes cheat input, the tap is ignored.
  if (const auto level = InputManager::Find<LevelCheatInputExtension>()) level->SendCheatInput(type);
}

void ForceQuitLevel() {
  // Done before the checks, so a tutorial is ended even if no level session is found.
  TutorialViewManager::ForceQuitTutorial();
  const auto* scene = Engine::Current().FindComponent<LevelSceneController>();
  ILevelSessionCallbacks* session = scene ? scene->SessionBuilder.GetCallbacks() : nullptr;
  if (!session) return;
  // The level may be in its turn, after the game or at completion, so the exit is requested for
  // the three sequences without asking which one is running.
  for (const char* sequence : {KQLevelSession::SequencePlayerTurn, KQLevelSession::SequencePostGame,
                               KQLevelSession::SequenceComplete}) {
    session->ExitSequence(sequence);
  }
  // Otherwise the next start could take a life for the interrupted level.
  Services::Need<PlayerManager>().SavePlayerInSession(false);
  BaseSceneTransitionController::TransitionToScene(KQConstants::MapSceneName, false);
}

}  // namespace

void LevelDebugPanel::AddOptions() {
  AddPlaythrough();
  ActionOption("Force Level To 1 Move", [] { Cheat(LevelCheatType::LeaveOneMove); });
  ActionOption("Force Level Use A Move", [] { Cheat(LevelCheatType::UseMove); });
  ActionOption("Force Quit Level", ForceQuitLevel);
  ActionOption("LAZY AI", [] { LazyAiPlayer::Generate(Engine::Current()); });
  SelfTitledOption(PlayOptionTitle, StepPlayOption);
  // The title tests for an AI first, because AiLevel can only be read while there is one.
  SelfTitledOption([] { return Additions().Ai ? Additions().Ai->AiLevel : "None"; }, StepAi);
  DebugToggle(
      "Dynamic Difficulty", "NOT [Dynamic Difficulty]",
      [] { return Additions().DynamicDifficulty.has_value(); }, SwitchDynamicDifficulty);
}

void LevelDebugPanel::AddPlaythrough() {
  const auto playthrough = Services::Need<PlaythroughManager>().GetStartedPlaythrough();
  // Without a started playthrough the page simply begins with the cheats.
  if (!playthrough) return;
  for (const auto& [title, value] : {std::pair("Playthrough Id: ", playthrough->PlaythroughId),
                                     std::pair("Level Number: ", playthrough->LevelNumber),
                                     std::pair("Level Location: ", playthrough->Location),
                                     std::pair("Level Unique Id: ", playthrough->UniqueId),
                                     std::pair("Level Version: ", playthrough->LevelVersion)}) {
    // Unset values are skipped, so no row consists of a label alone.
    if (!value.empty()) ActionOption(title + value);
  }
}

void LevelUnlockDebugPanel::AddOptions() {
  DebugManager& cheats = Services::Need<DebugManager>();
  ActionOption("Beat this level", [&cheats] { cheats.BeatCurrentLevel(1); });
  // Makes a row from a member function without parameters. The row copies the member pointer and
  // refers to the service, not to locals of this function. BeatCurrentLevel takes an argument and
  // so needs its own row above.
  const auto add = [&](const char* title, void (DebugManager::*cheat)()) {
    ActionOption(title, [&cheats, cheat] { (cheats.*cheat)(); });
  };
  add("Fail this level", &DebugManager::FailCurrentLevel);
  add("Unlock to end of world", &DebugManager::UnlockToEndOfWorld);
  add("Unlock to end of game", &DebugManager::UnlockAllLevels);
  add("Unlock to next gate", &DebugManager::UnlockToNextGate);
  add("Revert to last gate", &DebugManager::RevertToLastGate);
  add("Unlock to 11 (ICS)", &DebugManager::UnlockToLevel11);
  add("Unlock to 21 (Deliveries)", &DebugManager::UnlockToLevel21);
}
