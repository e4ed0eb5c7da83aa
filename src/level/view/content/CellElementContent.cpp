/*
 * Removes every entry of a key from the serialized sprites, duplicates included.
 */
#include "level/view/content/CellElementContent.h"

void SpriteCellElementContent::RemoveKeyFromSerializedData(const std::string& key) {
  std::erase_if(Sets, [&](const auto& entry) { return entry.Key == key; });
}
