#pragma once

#include <string_view>

/// The one list of what level files may name but this build can't play yet: modes by their session id,
/// elements by their element id. Whoever builds a kind registers it and takes it out of here.
namespace NotBuiltYet {

inline constexpr const char* GatherSessionId = "profile_level_gather";
inline constexpr const char* HarvestSessionId = "profile_level_harvest";

inline constexpr std::string_view SessionIds[] = {GatherSessionId, HarvestSessionId};

inline constexpr std::string_view ElementIds[] = {
    "element_cell_blank",
    "element_cell_flipper",
    "element_cell_color-energizer",
    "element_cell_frost-hint",
    "element_cell_frost-spread",
    "element_cell_gather-target",
    "element_cell_gather-collector",
    "element_cell_harvest-zone",
    "element_cell_harvest-collector",
    "element_board_drop-controller",
    "element_board_frost-controller",
};

/// Throws and says which element it is, when it is one of the list.
void RefuseElement(std::string_view elementId);

}  // namespace NotBuiltYet
