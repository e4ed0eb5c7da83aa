/*
 * Lets prepared elements be handed out in a fixed order instead of being drawn at random. The
 * extension holds the elements during play, and its profile holds their saved form.
 */
#pragma once

#include <memory>
#include <vector>

#include "level/engine/board/BoardProfile.h"
#include "level/engine/board/CellElementExtension.h"
#include "level/match3/cascade/GenerationInformation.h"

class ElementQueueExtensionProfile : public CellElementExtensionProfile {
 public:
  KIND(ElementQueueExtensionProfile, CellElementExtensionProfile)
  std::shared_ptr<CellElementExtensionProfile> Make() const override {
    return std::make_shared<ElementQueueExtensionProfile>();
  }
  void Describe(Fields& fields) override;

  // In order of output. Null entries are skipped on import.
  std::vector<std::shared_ptr<CellElementProfile>> Queue;
};

/// Elements that a generator returns first, in order.
class ElementQueueExtension : public CellElementExtension {
 public:
  ELEMENT_EXTENSION(ElementQueueExtension, CellElementExtension)
  ElementQueueExtension() { AppendId("element-queue"); }
  std::unique_ptr<CellElementExtension> Copy() const override;
  void ImportProfile(const CellElementExtensionProfile& profile, IElementCreator& creator) override;
  std::shared_ptr<CellElementExtensionProfile> ExportProfile() const override;

  // Removes the first element and returns it, or returns null if the queue is empty.
  MatchThreeElementPtr Dequeue();

  // Entries must not be null, since ExportProfile dereferences them.
  std::vector<CellElementPtr> Queue;
};
