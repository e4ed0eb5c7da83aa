/*
 * Copies an order level and makes sure that its board has a gather queue.
 */
#include "level/rules/modes/GatherModeSessionProfile.h"

#include "level/rules/elements/GatherCollector.h"
#include "level/rules/elements/GatherGeneratorController.h"

void GatherModeSessionProfile::ReplaceDataWithProfile(const LevelProfile& other) {
  FulfillOrdersSessionProfile::ReplaceDataWithProfile(other);
  // Checked after the base copy, so the search sees the final elements. An existing queue is kept,
  // and without a board nothing is added.
  if (!Board || std::ranges::any_of(Board->BoardElements, [](const auto& element) {
        return As<GatherQueueControllerProfile>(element.get());
      })) {
    return;
  }
  GatherQueueController queue;
  queue.ShortUniqueId = "default";
  queue.Element = std::make_shared<GatherTarget>();
  Board->BoardElements.push_back(queue.ExportProfile());
}
