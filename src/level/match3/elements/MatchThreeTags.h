#pragma once

#include <string>
#include <vector>

#include "level/engine/board/ElementTag.h"
#include "level/engine/board/ElementVariantConfiguration.h"

/// The colours that elements of one kind may have.
class MatchableConfiguration : public ElementVariantConfiguration {
 public:
  KIND(MatchableConfiguration, ElementVariantConfiguration)
  explicit MatchableConfiguration(std::vector<std::string> valid = {}) : ValidMatchIdentifiers(std::move(valid)) {}
  std::vector<std::string> ValidMatchIdentifiers;
};

/// Gives an element its colour: elements with equal ones match.
class MatchableTag : public ElementTag {
 public:
  ELEMENT_TAG(MatchableTag, ElementTag)
  MatchableTag();
  std::unique_ptr<ElementTag> Copy() const override;
  void ImportVariants(const VariantMap& variants) override;
  void ExportVariants(VariantMap& variants) const override;
  void LoadConfig(const ElementConfiguration& config) override;
  std::vector<std::shared_ptr<CellElement>> BuildAllPossibleVariants() const override;
  void ChangeMatchIdentifierTo(const std::string& newId);

  std::string MatchIdentifier;
  std::vector<std::string> ValidMatchIdentifiers;
};

/// The element can be cleared; as a blocking tag it shields the elements below.
class ClearableTag : public ElementTag {
 public:
  ELEMENT_TAG(ClearableTag, ElementTag)
};

/// The element can be touched and swapped.
class TouchableTag : public ElementTag {
 public:
  ELEMENT_TAG(TouchableTag, ElementTag)
  TouchableTag();
};

/// The element falls.
class CascadableTag : public ElementTag {
 public:
  ELEMENT_TAG(CascadableTag, ElementTag)
  CascadableTag();
};

/// A marker that obstacle rules look for.
class MechanicTag : public ElementTag {
 public:
  ELEMENT_TAG(MechanicTag, ElementTag)
};

/// A matched cell with it sends no hits to its neighbours.
class IgnoreAdjacentHitsTag : public ElementTag {
 public:
  ELEMENT_TAG(IgnoreAdjacentHitsTag, ElementTag)
  IgnoreAdjacentHitsTag();
};
