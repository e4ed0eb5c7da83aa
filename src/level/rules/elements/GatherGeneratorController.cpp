/*
 * Feeds a limited supply of targets into normal piece generation. The queue holds the element to
 * drop, the amount left and the number of targets wanted on the board. Linking connects a
 * generator to the queue stored under the default key. Both Generate overloads then ask the queue
 * first and fall back to the base generator if nothing is due.
 */
#include "level/rules/elements/GatherGeneratorController.h"

#include <algorithm>

#include "framework/core/SharedKind.h"
#include "level/engine/board/BoardLayout.h"
#include "level/rules/elements/GatherCollector.h"

void GatherQueueControllerProfile::Describe(Fields& fields) {
  BoardElementProfile::Describe(fields);
  fields("Element", Element);
  fields("Amount", Amount);
  fields("NumberOfTurnsBetweenDrops", NumberOfTurnsBetweenDrops);
  fields("NumberOfItemsRequired", NumberOfItemsRequired);
}

std::shared_ptr<BoardElement> GatherQueueController::Copy() const {
  auto copy = std::make_shared<GatherQueueController>();
  // The element is copied too, so the two queues don't share a target.
  if (Element) copy->Element = AsShared<GatherTarget>(Element->Copy());
  copy->Amount = Amount;
  copy->NumberOfTurnsBetweenDrops = NumberOfTurnsBetweenDrops;
  copy->NumberOfItemsRequired = NumberOfItemsRequired;
  return copy;
}

void GatherQueueController::ImportProfile(const BoardElementProfile& profile, IElementCreator& creator) {
  BoardElement::ImportProfile(profile, creator);
  const auto* queue = As<GatherQueueControllerProfile>(&profile);
  // A profile of another type leaves the fields below unchanged.
  if (!queue) return;
  Element = queue->Element ? AsShared<GatherTarget>(creator.Make(*queue->Element)) : nullptr;
  // Without an element the amount is 0. Otherwise customers would wait forever for targets that can't be
  // generated.
  Amount = Element ? queue->Amount : 0;
  NumberOfTurnsBetweenDrops = queue->NumberOfTurnsBetweenDrops;
  NumberOfItemsRequired = queue->NumberOfItemsRequired;
}

std::shared_ptr<BoardElementProfile> GatherQueueController::MakeProfile() const {
  return std::make_shared<GatherQueueControllerProfile>();
}

std::shared_ptr<BoardElementProfile> GatherQueueController::ExportProfile() const {
  auto profile = BoardElement::ExportProfile();
  // The unchecked cast requires the base export to return the type that MakeProfile creates here.
  auto& queue = static_cast<GatherQueueControllerProfile&>(*profile);
  if (Element) queue.Element = Element->ExportProfile();
  queue.Amount = Amount;
  queue.NumberOfTurnsBetweenDrops = NumberOfTurnsBetweenDrops;
  queue.NumberOfItemsRequired = NumberOfItemsRequired;
  return profile;
}

const std::string& GatherQueueController::GetDefaultKey() {
  // Built once from a temporary queue, so the key follows the id set by the constructor.
  static const std::string key = GatherQueueController().ElementId + "!default";
  return key;
}

bool GatherQueueController::AreThePresetRequirementsAlreadyMet(const ICellRelationships& board) const {
  // A requirement of 0 is never met, so drops continue until the amount runs out.
  if (NumberOfItemsRequired <= 0) return false;
  const auto& cells = board.GetAllCells();
  // Counts cells that hold a target. With 2 required, one such cell gives 1 >= 2, so another
  // target is due; two cells stop the drops.
  return std::ranges::count_if(cells, [](const Cell* cell) { return cell->GetElement<GatherTarget>(); }) >=
         NumberOfItemsRequired;
}

// The amount falls when the element is handed out, before a piece is made from it. With an amount
// of 2 and 1 required, an empty board gives the first target and leaves 1. Nothing more comes
// while that target is on the board. Once it is gone, the second is handed out, the amount is 0
// and later calls return null.
std::shared_ptr<GatherTarget> GatherQueueController::DropItem(const ICellRelationships& board) {
  if (Amount <= 0 || AreThePresetRequirementsAlreadyMet(board)) return nullptr;
  --Amount;
  return Element;
}

void GatherGeneratorControllerProfile::Describe(Fields& fields) {
  GeneratorControllerProfile::Describe(fields);
  fields("HasDropQueue", HasDropQueue);
}

std::shared_ptr<BoardElement> GatherGeneratorController::Copy() const {
  auto copy = GeneratorController::Copy();
  auto& controller = static_cast<GatherGeneratorController&>(*copy);
  controller.HasDropQueue = HasDropQueue;
  // The copy gets its own queue, so its drops don't reduce the original's amount.
  // LinkBoardElements replaces this queue.
  if (GatherQueue) controller.GatherQueue = AsShared<GatherQueueController>(GatherQueue->Copy());
  return copy;
}

void GatherGeneratorController::ImportProfile(const BoardElementProfile& profile, IElementCreator& creator) {
  GeneratorController::ImportProfile(profile, creator);
  if (const auto* gather = As<GatherGeneratorControllerProfile>(&profile))
    HasDropQueue = gather->HasDropQueue;
}

std::shared_ptr<BoardElementProfile> GatherGeneratorController::MakeProfile() const {
  return std::make_shared<GatherGeneratorControllerProfile>();
}

std::shared_ptr<BoardElementProfile> GatherGeneratorController::ExportProfile() const {
  auto profile = GeneratorController::ExportProfile();
  static_cast<GatherGeneratorControllerProfile&>(*profile).HasDropQueue = HasDropQueue;
  return profile;
}

void GatherGeneratorController::LinkBoardElements(const BoardElementMap& elements) {
  GeneratorController::LinkBoardElements(elements);
  // Without the flag or a queue in the map, the pointer becomes null and only the base generator
  // is used.
  const auto queue = HasDropQueue ? elements.Get(GatherQueueController::GetDefaultKey()) : nullptr;
  GatherQueue = queue ? AsShared<GatherQueueController>(queue) : nullptr;
}

MatchThreeElementPtr GatherGeneratorController::Generate(const GenerationInformation& info,
                                                         const GenerationDeltas* deltas) {
  const MatchThreeElementPtr dropped = Drop(info);
  return dropped ? dropped : GeneratorController::Generate(info, deltas);
}

MatchThreeElementPtr GatherGeneratorController::Generate(const GenerationInformation& info,
                                                         const ::Weights& percentages) {
  // The percentages have no influence on a due target; they count only for the fallback.
  const MatchThreeElementPtr dropped = Drop(info);
  return dropped ? dropped : GeneratorController::Generate(info, percentages);
}

MatchThreeElementPtr GatherGeneratorController::Drop(const GenerationInformation& info) {
  // Generate falls back only on null, so GenerateOption has to pass on a null from DropItem.
  return GatherQueue ? GenerateOption(info, GatherQueue->DropItem(info.Data->Layout())) : nullptr;
}
