/*
 * Carries out the three attacks of a boss. Each one changes the board first and then sends a
 * package describing the result, even if nothing was changed. The slap shuffles and reports
 * positions, the swipe removes pieces, and the throw puts new elements into cells picked by
 * ThrowSpots. Randomness comes from LevelSessionRandomManager.
 */
#include "level/rules/boss/BossAttack.h"

#include <cmath>
#include <deque>

#include "framework/core/SharedKind.h"
#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/engine/session/LevelSession.h"
#include "level/match3/elements/LayeredElementExtension.h"
#include "level/match3/powerups/Powerup.h"
#include "level/rules/boss/Boss.h"
#include "level/rules/elements/KQPlacementRulesBoardElement.h"
#include "level/rules/session/KQSwapLevelValidationWorker.h"

void BossElementReplacement::Describe(Fields& fields) {
  fields("OldElement", OldElement);
  fields("NewElement", NewElement);
  fields("TransformationCell", TransformationCell);
}

void BossAttackUpdatePackage::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("BossAttackType", BossAttackType);
  fields("Replacements", Replacements);
}

void BossSlapAttackUpdatePackage::Describe(Fields& fields) {
  BossAttackUpdatePackage::Describe(fields);
  fields("NewPositionsAfterTheShuffle", NewPositionsAfterTheShuffle);
}

// ---- Slap

void BossBoardSlapAttack::DoAttack(const Boss&, LevelCommunicationAccessor& access, LevelSequence& sequence) {
  auto& validation = *sequence.Session()->GetWorker<KQSwapLevelValidationWorker>();
  // Has to run before the loop below, which reads the positions that the tiles have after the
  // shuffle.
  validation.ShuffleUntilOneValidMoveFound();
  auto package = std::make_shared<BossSlapAttackUpdatePackage>();
  package->BossAttackType = GetType();
  const ICellRelationships& board = access.GetCommunicator<BoardCommunicator>()->CellRelationships();
  for (const Cell* cell : validation.FindAllShuffleAllowedTilesInCells(board.GetAllCells())) {
    const Tile* tile = cell->GetElement<Tile>();
    if (!tile || !cell->HasActiveTag<TouchableTag>()) continue;
    package->NewPositionsAfterTheShuffle.push_back({tile->UniqueId, cell->GetPosition()});
  }
  sequence.SendPackage(std::move(package), "");
}

// ---- Swipe

namespace {

/// Returns the option of the element's last layer, which is compared with the boss's weaknesses.
ElementOption MakeOptionOfLastLayer(const CellElement& element) {
  const ElementOption option(element);
  const auto* layers = element.GetExtension<LayeredElementExtension>();
  if (!layers) return option;
  std::vector<std::string> variants = option.OptionalVariantIds();
  // With an AmountOfLayers of 3, the variant "layer_3" becomes "layer_0" and the others stay. This
  // lets a piece with several layers match a weakness that names its last one.
  std::ranges::replace(variants, "layer_" + std::to_string(layers->AmountOfLayers), std::string("layer_0"));
  return {option.ElementPrefixId(), std::move(variants)};
}

}  // namespace

// Prefers pieces that the boss is weak to and falls back to plain tiles and powerups if there are
// none. The shuffle comes first, so taking pieces from the front of either list is a random
// choice.
std::vector<CellElementPtr> BossSwipeAttack::ChoosePieces(const Boss& boss,
                                                          const ICellRelationships& board) const {
  std::vector<Cell*> cells = board.GetAllCells();
  LevelSessionRandomManager::Shuffle(cells);
  std::vector<CellElementPtr> weaknesses;
  std::vector<CellElementPtr> plain;
  for (const Cell* cell : cells) {
    CellElement* element = cell->GetElementOnLayer<MainLayer>();
    // Leaves out empty cells and those where something blocks clearing on the main layer.
    if (!element || cell->IsBlockingTagOnLayer<ClearableTag>(MainLayer::ClassKind)) continue;
    if (boss.WouldBeHit(MakeOptionOfLastLayer(*element))) {
      // Not limited here, because the share further down needs the full number of weaknesses.
      weaknesses.push_back(element->shared_from_this());
    } else if (static_cast<int>(plain.size()) < GetProfile().NumberOfTilesToBeDestroyed &&
               (As<Tile>(element) || As<Powerup>(element))) {
      plain.push_back(element->shared_from_this());
    }
  }
  if (weaknesses.empty()) return plain;
  const float share = static_cast<float>(weaknesses.size()) * GetProfile().PercentageOfWeaknessesToDestroy;
  // Rounds up, so a small positive share still takes a piece: 5 weaknesses at 0.5 give 2.5 and
  // thus 3. Negative values are raised to 0 first, as converting them to an unsigned type is
  // undefined.
  const auto count = static_cast<size_t>(std::max(0.0f, std::ceil(share)));
  // The upper limit matters because a larger size would fill the list with null pointers.
  weaknesses.resize(std::min(count, weaknesses.size()));
  return weaknesses;
}

void BossSwipeAttack::DoAttack(const Boss& boss, LevelCommunicationAccessor& access,
                               LevelSequence& sequence) {
  auto package = std::make_shared<BossAttackUpdatePackage>();
  package->BossAttackType = GetType();
  const ICellRelationships& board = access.GetCommunicator<BoardCommunicator>()->CellRelationships();
  // The list shares ownership of the pieces, so a piece still exists for the export after its cell
  // has let go of it.
  for (const CellElementPtr& piece : ChoosePieces(boss, board)) {
    if (!piece->ParentCell) continue;
    piece->ParentCell->RemoveElement(piece.get());
    package->Replacements.push_back({piece->ExportProfile(), nullptr, std::nullopt});
  }
  sequence.SendPackage(std::move(package), "");
}

// ---- Throw

const std::string& BossThrowAttack::BoardElementLink() {
  // Joins the element id of the placement rules with a suffix; DoAttack looks the rules up by this
  // id.
  static const std::string link = PlacementRulesBoardElement::GetElementId() + "!boss-throw";
  return link;
}

// An element for the main layer may land on an empty cell or replace a tile, and a powerup just as
// a last resort. An element for another layer needs something on the main layer and its own layer
// free.
BossThrowAttack::LegalThrowSpotValidation BossThrowAttack::IsValidCellForAttack(const Cell& cell,
                                                                                const CellElement& item) {
  using enum LegalThrowSpotValidation;
  if (cell.IsBlockingTagForElement<ClearableTag>(item)) return Invalid;
  const bool isMainLayerEmpty = !cell.HasElementOnLayer<MainLayer>();
  if (item.IsOnLayerKind(MainLayer::ClassKind)) {
    if (isMainLayerEmpty || cell.GetElement<Tile>()) return Valid;
    return cell.GetElement<Powerup>() ? LastResort : Invalid;
  }
  return !isMainLayerEmpty && !cell.GetElementOnLayer(*item.AllowedLayer) ? Valid : Invalid;
}

namespace {

/// Provides target cells for thrown elements, best first.
class ThrowSpots {
 public:
  explicit ThrowSpots(const std::vector<Cell*>& candidates)
      : _candidates(candidates.begin(), candidates.end()) {}

  /// Returns null if no suitable cell is left.
  Cell* Take(const CellElement& item) {
    using enum BossThrowAttack::LegalThrowSpotValidation;
    // Cells leave the queue when they are rated, so an unsuitable one is dropped for good. That
    // fits DoAttack, whose items come from the same profile. With a powerup cell in front of a
    // tile cell, the first call returns the tile cell and the second the powerup cell.
    while (!_candidates.empty()) {
      Cell* cell = _candidates.front();
      _candidates.pop_front();
      const auto rating = BossThrowAttack::IsValidCellForAttack(*cell, item);
      if (rating == Valid) return cell;
      if (rating == LastResort) _lastResorts.push_back(cell);
    }
    if (_lastResorts.empty()) return nullptr;
    Cell* cell = _lastResorts.front();
    _lastResorts.pop_front();
    return cell;
  }

 private:
  std::deque<Cell*> _candidates;
  // Cells set aside in rating order, used when the candidates have run out.
  std::deque<Cell*> _lastResorts;
};

}  // namespace

void BossThrowAttack::DoAttack(const Boss&, LevelCommunicationAccessor& access, LevelSequence& sequence) {
  const BossThrowAttackProfile& profile = GetProfile();
  BoardLayout& board = access.GetCommunicator<BoardCommunicator>()->Layout();
  // A maximum below the minimum is raised to it. A minimum of 3 and a maximum of 1 pass 3 and 4 to
  // the call; 2 and 5 pass 2 and 6.
  const int hits = LevelSessionRandomManager::RandNumber(
      profile.MinNumberOfHitsPerAttack,
      std::max(profile.MinNumberOfHitsPerAttack, profile.MaxNumberOfHitsPerAttack) + 1);
  std::vector<Cell*> cells = board.GetAllCells();
  // Must come before the arranging steps, since a later shuffle would destroy their order.
  LevelSessionRandomManager::Shuffle(cells);
  cells = KQPlacementRulesBoardElement::ArrangeLocationsByPriority(cells);
  if (const auto rules =
          AsShared<PlacementRulesBoardElement>(board.BoardElementAccess.GetElement(BoardElementLink()))) {
    // Applied last, on top of the general priority. Without such rules on the board, that priority
    // stands.
    cells = rules->ArrangeCellsByRules(cells);
  }

  auto package = std::make_shared<BossAttackUpdatePackage>();
  package->BossAttackType = GetType();
  ThrowSpots spots(cells);
  for (int hit = 0; hit < hits; ++hit) {
    // A new element for each hit, made before the cell is chosen because the rating depends on its
    // layer.
    const CellElementPtr item = profile.AttackItem ? board.Make(*profile.AttackItem) : nullptr;
    Cell* cell = item ? spots.Take(*item) : nullptr;
    // A hit without an item or a free spot is skipped, so the package can list fewer replacements
    // than hits.
    if (!cell) continue;
    BossElementReplacement& replacement = package->Replacements.emplace_back();
    // Clears the layer that the item is about to occupy. OldElement stays null if nothing was
    // removed.
    if (const CellElementPtr old = cell->RemoveElement(cell->GetElementOnLayer(*item->AllowedLayer)))
      replacement.OldElement = old->ExportProfile();
    cell->AddElement(item);
    replacement.NewElement = item->ExportProfile();
    replacement.TransformationCell = cell->GetPosition();
  }
  sequence.SendPackage(std::move(package), "");
}
