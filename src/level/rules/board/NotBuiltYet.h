#pragma once

#include <string_view>

/// The one list of elements that level files may name but this build can't play yet. Whoever builds a kind
/// registers it and takes it out of here.
namespace NotBuiltYet {

inline constexpr std::string_view ElementIds[] = {
    "element_cell_blank",
};

/// Throws and says which element it is, when it is one of the list.
void RefuseElement(std::string_view elementId);

}  // namespace NotBuiltYet
