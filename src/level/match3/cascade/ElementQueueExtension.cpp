/*
 * Keeps a first-in, first-out line of ready-made elements. Import builds them from profiles
 * through the creator, Dequeue hands them out one at a time, and export saves those still waiting.
 */
#include "level/match3/cascade/ElementQueueExtension.h"

#include "framework/core/SharedKind.h"
#include "level/engine/board/IElementCreator.h"

void ElementQueueExtensionProfile::Describe(Fields& fields) {
  CellElementExtensionProfile::Describe(fields);
  fields("Queue", Queue);
}

std::unique_ptr<CellElementExtension> ElementQueueExtension::Copy() const {
  auto copy = CellElementExtension::Copy();
  // Copies the pointers, so both queues refer to the same elements, but taking one from a queue
  // doesn't shorten the other.
  static_cast<ElementQueueExtension&>(*copy).Queue = Queue;
  return copy;
}

void ElementQueueExtension::ImportProfile(const CellElementExtensionProfile& profile,
                                          IElementCreator& creator) {
  const auto* stored = As<ElementQueueExtensionProfile>(&profile);
  if (!stored) return;
  Queue.clear();
  for (const auto& queued : stored->Queue) {
    CellElementPtr element = queued ? creator.Make(*queued) : nullptr;
    // Skips missing profiles and elements of other kinds, so that Dequeue can treat each imported
    // entry as a MatchThreeElement.
    if (As<MatchThreeElement>(element.get())) Queue.push_back(std::move(element));
  }
}

std::shared_ptr<CellElementExtensionProfile> ElementQueueExtension::ExportProfile() const {
  auto profile = std::make_shared<ElementQueueExtensionProfile>();
  profile->ClassId = ExtensionId;
  for (const CellElementPtr& element : Queue) profile->Queue.push_back(element->ExportProfile());
  return profile;
}

MatchThreeElementPtr ElementQueueExtension::Dequeue() {
  if (Queue.empty()) return nullptr;
  // Takes over the reference first, because erase drops this slot and moves the rest forward.
  const CellElementPtr first = std::move(Queue.front());
  Queue.erase(Queue.begin());
  return AsShared<MatchThreeElement>(first);
}
