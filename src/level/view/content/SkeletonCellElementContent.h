/*
 * Supplies skeletons to the lookup in CellElementContent, which indexes Sets by category and
 * element set.
 */
#pragma once

#include "engine/skeleton/SkeletonData.h"
#include "level/view/content/CellElementContent.h"

/// Skeletons by element set, from "Sets" in the template.
class SkeletonCellElementContent : public CellElementContent<std::shared_ptr<SkeletonData>> {
 public:
  static constexpr const char* ClassName = "SkeletonCellElementContent";
  using SerializedKeySkeleton = ElementKeyImage<std::shared_ptr<SkeletonData>>;
  std::vector<SerializedKeySkeleton> Sets;

  void Describe(Fields& fields) override { fields("Sets", Sets); }
  void LoadInstance() override {}
  // Returns a copy, so the index is built from a snapshot of the list.
  std::vector<SerializedKeySkeleton> GetAvailableSerializedImageSets() const override { return Sets; }
  void RemoveKeyFromSerializedData(const std::string& key) override {
    // Removes every entry with the key. AddVariant relies on this to replace a skeleton instead of
    // listing it twice.
    std::erase_if(Sets, [&](const SerializedKeySkeleton& entry) { return entry.Key == key; });
  }
  void AddToSerializedData(const SerializedKeySkeleton& entry) override { Sets.push_back(entry); }
};
