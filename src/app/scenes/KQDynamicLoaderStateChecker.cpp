/*
 * Checks a pack's states against the current scene, level and world. States of the same kind are
 * alternatives, while the two kinds must both be met; a kind that isn't listed counts as met. In
 * world 3, a boss level meets "profile_level_boss", "world_2" and "world_3" together, because the
 * third makes up for the second.
 */
#include "app/scenes/KQDynamicLoaderStateChecker.h"

#include <charconv>
#include <optional>

#include "context/KQConstants.h"
#include "engine/core/Engine.h"
#include "engine/core/Scenes.h"
#include "framework/core/Services.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"

namespace {

/// Parses the number in a state such as "world_3". Returns nothing if there is none.
std::optional<int> WorldOf(const std::string& state) {
  // For "world_3" the separator is at 5 and parsing starts at 6, giving 3. The number has to reach
  // the end of the text, so "world_3b" and "world_" give nothing.
  const size_t separator = state.find('_');
  if (separator == std::string::npos) return std::nullopt;
  int number = 0;
  const char* end = state.data() + state.size();
  const auto [stop, error] = std::from_chars(state.data() + separator + 1, end, number);
  return error == std::errc() && stop == end ? std::optional(number) : std::nullopt;
}

}  // namespace

bool KQDynamicLoaderStateChecker::IsStateActive(const States& states) {
  const std::string scene = Engine::Current().GetScenes().Active().Name;
  return MeetsLevelRequirement(scene, states) && MeetsZoneRequirement(scene, states);
}

bool KQDynamicLoaderStateChecker::MeetsLevelRequirement(const std::string& scene, const States& states) {
  // Stays true if no state concerns the level. A mismatch sets it to false, but the loop goes on,
  // since a later state may match.
  bool isMet = true;
  for (const std::string& state : states) {
    if (!state.starts_with("profile_level")) continue;
    if (scene != KQConstants::LevelSceneName) return false;
    const auto selection =
        Services::Need<UniverseAccessor>().GetManager().GetSelector().GetActiveLevelSelection();
    if (!selection || !selection->Setup) return false;
    if (selection->Setup->Id == state) return true;
    isMet = false;
  }
  return isMet;
}

bool KQDynamicLoaderStateChecker::MeetsZoneRequirement(const std::string& scene, const States& states) {
  bool isMet = true;
  for (const std::string& state : states) {
    if (!state.starts_with("world")) continue;
    if (scene != KQConstants::LevelSceneName && scene != KQConstants::MapSceneName) return false;
    const auto progress =
        Services::Need<PlayerManager>().UniverseProgressModule.GetActiveSagaMapProgressProfile();
    if (!progress) return false;
    const int selected = Services::Need<UniverseAccessor>().GetManager().GetSelector().GetWorldSelection();
    // With a selection below 1, the world of the highest unlocked node counts instead. A state
    // without a readable number equals no world.
    if (WorldOf(state) == (selected < 1 ? progress->HighestNodeUnlocked->World : selected)) return true;
    isMet = false;
  }
  return isMet;
}
