/*
 * Stores a level's placement preferences and orders candidate cells by them. Positions are kept in
 * one ignored list and in a list per preference tier, and ArrangeCellsByRules applies them to
 * cells that the caller has already shuffled. Copying, importing and exporting carry both lists
 * along, so they must be extended together when a new field is added.
 */
#include "level/match3/hits/PlacementRulesBoardElement.h"

#include <algorithm>

namespace {

bool Contains(const std::vector<PositionProfile>& positions, const Cell* cell) {
  return std::find(positions.begin(), positions.end(), cell->GetPosition()) != positions.end();
}

}  // namespace

void PlacementRulesBoardElementProfile::Describe(Fields& fields) {
  BoardElementProfile::Describe(fields);
  fields("Ignored", Ignored);
  fields("Rules", Rules);
}

// Three allowed tiers give two lists in Rules: index 0 for Guaranteed and index 1 for Suggested,
// matching the enum values.
PlacementRulesBoardElement::PlacementRulesBoardElement() {
  AppendId("placement-rules");
  // One less, because ignored positions have their own list.
  Rules.resize(PlacementRulesBoardElement::GetTiersAllowed().size() - 1);
}

// The delegated constructor runs first, so ElementId is already set when it is searched for. If
// ElementId is "placement-rules", then "placement-rules!abc" is reduced to "abc", while a plain
// "abc" stays as it is.
PlacementRulesBoardElement::PlacementRulesBoardElement(std::string type) : PlacementRulesBoardElement() {
  if (const size_t start = type.find(ElementId); start != std::string::npos) {
    type.erase(start, ElementId.size());
    std::erase(type, '!');
  }
  ShortUniqueId = std::move(type);
  BuildUniqueId();
}

const std::string& PlacementRulesBoardElement::GetElementId() {
  // The id is put together during construction, so a temporary object is built once to read it.
  static const std::string id = PlacementRulesBoardElement().ElementId;
  return id;
}

std::vector<Cell*> PlacementRulesBoardElement::ArrangeCellsByRules(
    const std::vector<Cell*>& shuffledCells) const {
  std::vector<Cell*> arranged;
  std::vector<Cell*> rest = shuffledCells;
  // Ignored cells go first, so being ignored wins over being listed in a tier.
  std::erase_if(rest, [&](const Cell* cell) { return Contains(Ignored, cell); });
  for (const auto& tier : Rules) {
    std::copy_if(rest.begin(), rest.end(), std::back_inserter(arranged),
                 [&](const Cell* cell) { return Contains(tier, cell); });
  }
  // Cells in no tier go last. With cells 1, 2, 3, 4, cell 2 ignored, cell 4 guaranteed and cell 1
  // suggested, the result is 4, 1, 3.
  std::copy_if(rest.begin(), rest.end(), std::back_inserter(arranged), [&](const Cell* cell) {
    return std::none_of(Rules.begin(), Rules.end(), [&](const auto& tier) { return Contains(tier, cell); });
  });
  return arranged;
}

std::shared_ptr<BoardElement> PlacementRulesBoardElement::Copy() const {
  std::shared_ptr<BoardElement> copy = BoardElement::Copy();
  auto& rules = static_cast<PlacementRulesBoardElement&>(*copy);
  rules.Rules = Rules;
  rules.Ignored = Ignored;
  return copy;
}

void PlacementRulesBoardElement::ImportProfile(const BoardElementProfile& profile, IElementCreator& creator) {
  BoardElement::ImportProfile(profile, creator);
  // A profile of another type leaves the current lists unchanged.
  if (const auto* rules = As<PlacementRulesBoardElementProfile>(&profile)) {
    Rules = rules->Rules;
    Ignored = rules->Ignored;
  }
}

std::shared_ptr<BoardElementProfile> PlacementRulesBoardElement::MakeProfile() const {
  return std::make_shared<PlacementRulesBoardElementProfile>();
}

std::shared_ptr<BoardElementProfile> PlacementRulesBoardElement::ExportProfile() const {
  std::shared_ptr<BoardElementProfile> profile = BoardElement::ExportProfile();
  // The cast needs the base export to return the type that MakeProfile creates.
  auto& rules = static_cast<PlacementRulesBoardElementProfile&>(*profile);
  rules.Rules = Rules;
  rules.Ignored = Ignored;
  return profile;
}
