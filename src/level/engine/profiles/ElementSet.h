#pragma once

#include <string>
#include <vector>

#include "framework/core/Fields.h"

class CellElement;

/// A filter for elements: part of an element id, and required variants. The key joins them with "!"; options
/// are compared by key.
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
  /// Returns true if the other's id contains this id and the other has all variants of this one.
  bool ContainsOption(const ElementOption& other) const;
  /// Like `ContainsOption(ElementOption(element))`, but without creating the option.
  bool ContainsElement(const CellElement& element) const;
  float CalculatePercentageContains(const ElementOption& other) const;
  bool operator==(const ElementOption& other) const { return _key == other._key; }

 private:
  void BuildKey();

  std::string _elementPrefixId;
  std::vector<std::string> _optionalVariantIds;
  std::string _key;
};

/// Alternative options. The key joins their sorted keys with ";"; `MakeFromKey` keeps the given key instead.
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
