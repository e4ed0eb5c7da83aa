/*
 * Finds objectives in an event that new players could hardly advance, by counting how many levels
 * of the first world would help with them. One visit goes through the event, and for each fitting
 * objective the levels are read and tested: for their moves, or by a second visit through the
 * level for one of the wanted pieces. Advice is given if fewer than half of the levels help.
 */
#include "validation/RarePieces.h"

#include <algorithm>

#include "guidance/missions/Objectives.h"
#include "level/engine/board/BoardProfile.h"
#include "level/engine/profiles/ElementSet.h"
#include "level/rules/session/KQSessionProfile.h"
#include "liveops/events/ReferenceReporter.h"
#include "validation/WorldCheck.h"

namespace {

/// Returns whether the objective counts only pieces. Obstacles may be rare, and players form powerups
/// themselves.
bool AsksForPieces(const BreakElementsObjective& task) {
  // The test for an empty list is needed, since all_of is true for one. A single set of another
  // kind is enough to leave the objective out.
  return !task.ElementSets.empty() && std::ranges::all_of(task.ElementSets, [](const std::string& set) {
    return set.starts_with("element_cell_tile");
  });
}

bool HasAnyOf(const std::vector<std::string>& sets, const Describable& level) {
  bool isThere = false;
  ContentReferences::Visit(level, [&](const Describable& object, const std::string&) {
    const auto* element = dynamic_cast<const CellElementProfile*>(&object);
    // The visit goes on after a match. isThere makes the remaining calls return at once, so a
    // later element can't overwrite the result.
    if (!element || isThere) return;
    const std::set<std::string> variants = element->BuildVariantIds();
    const ElementOption piece(element->ClassId, {variants.begin(), variants.end()});
    isThere = std::ranges::any_of(
        sets, [&](const std::string& set) { return ElementSet::MakeFromKey(set).ContainsOption(piece); });
  });
  return isThere;
}

}  // namespace

std::vector<ContentReferences::Finding> RarePieces::Find(const Describable& event,
                                                         const ContentFiles::Source& files) {
  std::vector<ContentReferences::Finding> findings;
  ContentReferences::Visit(event, [&](const Describable& object, const std::string& place) {
    const auto* pieces = dynamic_cast<const BreakElementsObjective*>(&object);
    const auto* moves = dynamic_cast<const FinishLevelWithMovesObjective*>(&object);
    // From here on either moves is set or pieces is. The code below tests moves before it uses one
    // of the two pointers.
    if (!moves && !(pieces && AsksForPieces(*pieces))) return;
    const std::vector<std::string> levels = WorldCheck::ListFirstLevels(files);
    const auto count = std::ranges::count_if(levels, [&](const std::string& path) {
      const auto level =
          std::dynamic_pointer_cast<const KQSessionProfile>(ContentFiles::Read(path, files).Content);
      // A level that can't be read doesn't help, but still counts in the total. The moves are
      // compared with > since winning takes at least one: a level with 20 moves can't be finished
      // with 20 left.
      return level && (moves ? level->Moves > moves->ReqMovesLeft : HasAnyOf(pieces->ElementSets, *level));
    });
    // Doubling the count avoids rounding half of an odd number: of 15 levels, 7 are too few (14 <
    // 15) and 8 are enough. Without levels there is no advice, since 0 < 0 is false.
    if (2 * count < std::ssize(levels))
      ReferenceReporter(findings, place)
          .Advice("new players make little progress: {} of the first world's {} levels have {}", count,
                  levels.size(),
                  moves ? fmt::format("more than {} moves", moves->ReqMovesLeft)
                        : fmt::format("{}", fmt::join(pieces->ElementSets, " or ")));
  });
  return findings;
}
