#pragma once

#include <string>
#include <vector>

#include "framework/core/Fields.h"

class CellElement;

/// An element preset: an element id and the variants it asks for. Its key is the id and the variants joined
/// with
/// "!". A value that is complete once made; equal when the keys are.
class ElementOption {
 public:
  ElementOption() = default;
  ElementOption(std::string elementPrefixId, std::vector<std::string> variantIds);
  explicit ElementOption(const CellElement& element);
  static ElementOption MakeFromKey(const std::string& key);
  void Describe(Fields& fields);

  const std::string& ElementPrefixId() const { return _elementPrefixId; }
  const std::vector<std::string>& OptionalVariantIds() const { return _optionalVariantIds; }
  const std::string& GetKey() const { return _key; }
  /// The other's id contains this one's anywhere, and the other has all of this one's variants.
  bool ContainsOption(const ElementOption& other) const;
  /// The same for the element's own preset, which isn't built.
  bool ContainsElement(const CellElement& element) const;
  float CalculatePercentageContains(const ElementOption& other) const;
  bool operator==(const ElementOption& other) const { return _key == other._key; }

 private:
  void BuildKey();

  std::string _elementPrefixId;
  std::vector<std::string> _optionalVariantIds;
  std::string _key;
};

/// Alternative presets. The key is the sorted keys of the options joined with ";", or the text it was made
/// from.
class ElementSet {
 public:
  ElementSet() = default;
  explicit ElementSet(std::vector<ElementOption> options);
  explicit ElementSet(const CellElement& element);
  static ElementSet MakeFromKey(const std::string& key);
  void Describe(Fields& fields);

  const std::vector<ElementOption>& Options() const { return _options; }
  const std::string& GetKey() const { return _key; }
  bool IsSingleElementSet() const { return _options.size() == 1; }
  std::string GetCategory() const { return IsSingleElementSet() ? _options[0].ElementPrefixId() : "default"; }
  bool ContainsOption(const ElementOption& option) const;
  bool ContainsElement(const CellElement& element) const;
  bool ContainsSet(const ElementSet& other) const;
  float CalculatePercentageContains(const ElementSet& other) const {
    return ContainsSet(other) ? 0.0f : -1.0f;
  }
  bool operator==(const ElementSet& other) const { return _key == other._key; }

 private:
  void BuildKey();

  std::vector<ElementOption> _options;
  std::string _key;
};

template <>
struct std::hash<ElementSet> {
  size_t operator()(const ElementSet& set) const noexcept { return std::hash<std::string>()(set.GetKey()); }
};
