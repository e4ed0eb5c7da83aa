/*
 * Matches board elements against filters and gives each filter a text key for comparing, hashing
 * and storing. A set asks its options in turn, and one matching option is enough; an option needs
 * both its id part and all its variants to match. Keys are cached, so code that changes an option
 * or a set must also renew its key.
 */
#include "level/engine/profiles/ElementSet.h"

#include <algorithm>

#include "framework/core/Text.h"
#include "framework/values/TextOrder.h"
#include "level/engine/board/CellElement.h"

ElementOption::ElementOption(std::string elementPrefixId, std::vector<std::string> variantIds)
    : _elementPrefixId(std::move(elementPrefixId)), _optionalVariantIds(std::move(variantIds)) {
  BuildKey();
}

ElementOption::ElementOption(const CellElement& element)
    : ElementOption(element.ElementId, {element.VariantIds.begin(), element.VariantIds.end()}) {}

// Empty variants are dropped and the key is built anew, so "a!!b" becomes id part "a" with variant
// "b" and the key "a!b". Split must return at least one part, because the first is taken without a
// check.
ElementOption ElementOption::MakeFromKey(const std::string& key) {
  std::vector<std::string> parts = Split(key, '!');
  std::string prefix = std::move(parts.front());
  parts.erase(parts.begin());
  std::erase(parts, "");
  return ElementOption(std::move(prefix), std::move(parts));
}

void ElementOption::Describe(Fields& fields) {
  fields("ElementPrefixId", _elementPrefixId);
  fields("OptionalVariantIds", _optionalVariantIds);
  // The key isn't among the fields, so it has to be derived again after reading.
  if (fields.IsReading()) BuildKey();
}

bool ElementOption::ContainsOption(const ElementOption& other) const {
  // The id part may occur anywhere, not just at the start: "red" matches "dark_red". An empty id
  // part matches every id, and an option without variants accepts any variants.
  if (other._elementPrefixId.find(_elementPrefixId) == std::string::npos) return false;
  return std::all_of(_optionalVariantIds.begin(), _optionalVariantIds.end(), [&](const std::string& variant) {
    const auto& theirs = other._optionalVariantIds;
    return std::find(theirs.begin(), theirs.end(), variant) != theirs.end();
  });
}

bool ElementOption::ContainsElement(const CellElement& element) const {
  return element.ElementId.find(_elementPrefixId) != std::string::npos &&
         std::all_of(_optionalVariantIds.begin(), _optionalVariantIds.end(),
                     [&](const std::string& variant) { return element.VariantIds.contains(variant); });
}

float ElementOption::CalculatePercentageContains(const ElementOption& other) const {
  // Partial matches aren't rated.
  return ContainsOption(other) ? 1.0f : -1.0f;
}

void ElementOption::BuildKey() {
  _key = _elementPrefixId;
  for (const std::string& variant : _optionalVariantIds) _key += "!" + variant;
}

ElementSet::ElementSet(std::vector<ElementOption> options) : _options(std::move(options)) {
  BuildKey();
}

ElementSet::ElementSet(const CellElement& element) : ElementSet(std::vector{ElementOption(element)}) {}

ElementSet ElementSet::MakeFromKey(const std::string& key) {
  ElementSet set;
  for (const std::string& part : Split(key, ';')) set._options.push_back(ElementOption::MakeFromKey(part));
  // The text is kept as given, even if its options aren't sorted. ElementSetProfile relies on this
  // when it compares a set's key with the key under which it was stored.
  set._key = key;
  return set;
}

void ElementSet::Describe(Fields& fields) {
  fields("Options", _options);
  if (fields.IsReading()) BuildKey();
}

bool ElementSet::ContainsOption(const ElementOption& option) const {
  return std::any_of(_options.begin(), _options.end(),
                     [&](const ElementOption& mine) { return mine.ContainsOption(option); });
}

bool ElementSet::ContainsElement(const CellElement& element) const {
  return std::any_of(_options.begin(), _options.end(),
                     [&](const ElementOption& mine) { return mine.ContainsElement(element); });
}

// Each option of the other set must be covered by a single option of this one. An empty other set
// is therefore contained in any set, while an empty set contains no options.
bool ElementSet::ContainsSet(const ElementSet& other) const {
  return std::all_of(other._options.begin(), other._options.end(),
                     [&](const ElementOption& option) { return ContainsOption(option); });
}

void ElementSet::BuildKey() {
  std::vector<std::string> keys;
  for (const ElementOption& option : _options) keys.push_back(option.GetKey());
  // Sorting makes the key independent of the order of the options, so sets built from the same
  // options in a different order are equal and have the same hash.
  std::sort(keys.begin(), keys.end(), TextOrder());
  _key.clear();
  for (size_t i = 0; i < keys.size(); ++i) _key += (i == 0 ? "" : ";") + keys[i];
}
