#pragma once

#include <algorithm>
#include <vector>

#include "level/engine/board/CellElement.h"

/// Lists the tags of obstacles that don't affect this element.
class UnaffectedTag : public ElementTag {
 public:
  ELEMENT_TAG(UnaffectedTag, ElementTag)
  std::unique_ptr<ElementTag> Copy() const override {
    std::unique_ptr<ElementTag> copy = ElementTag::Copy();
    static_cast<UnaffectedTag&>(*copy).UnaffectedByTags = UnaffectedByTags;
    return copy;
  }
  /// Returns whether obstacles with this `Tag` ignore the element.
  template <class Tag>
  static bool IsUnaffected(const CellElement& element) {
    const auto* unaffected = element.GetTag<UnaffectedTag>();
    return unaffected && std::ranges::find(unaffected->UnaffectedByTags, &Tag::ClassKind) !=
                             unaffected->UnaffectedByTags.end();
  }

  std::vector<const Kind*> UnaffectedByTags;
};
