#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/engine/board/ElementTag.h"
#include "level/engine/board/ElementVariantConfiguration.h"
#include "level/match3/board/GeneratorLayer.h"

/// The colours that elements of one kind may have.
class MatchableConfiguration : public ElementVariantConfiguration {
 public:
  KIND(MatchableConfiguration, ElementVariantConfiguration)
  explicit MatchableConfiguration(std::vector<std::string> valid = {})
      : ValidMatchIdentifiers(std::move(valid)) {}
  std::vector<std::string> ValidMatchIdentifiers;

  static const MatchableConfiguration& Empty();
};

/// An ability of pieces: only an element on the main layer can have it.
class MainLayerTag : public ElementTag {
 public:
  KIND(MainLayerTag, ElementTag)
  bool CanBeAddedToLayer(const Kind& layer) const override { return layer == MainLayer::ClassKind; }
};

/// Gives an element its colour: elements with equal ones match.
class MatchableTag : public MainLayerTag {
 public:
  ELEMENT_TAG(MatchableTag, MainLayerTag)
  std::unique_ptr<ElementTag> Copy() const override;
  void ImportVariants(const VariantMap& variants) override;
  void ExportVariants(VariantMap& variants) const override;
  void LoadConfig(const ElementConfiguration& config) override;
  std::vector<std::shared_ptr<CellElement>> BuildAllPossibleVariants() const override;
  void ChangeMatchIdentifierTo(const std::string& newId);

  /// The colours that a variant may take.
  const std::vector<std::string>& ValidMatchIdentifiers() const {
    return _configuration->ValidMatchIdentifiers;
  }

  std::string MatchIdentifier;

 private:
  /// The registered example owns it. Its copies only refer to it: a count of owners, changed with every
  /// piece, would have the sessions of several threads wait for each other.
  const MatchableConfiguration* _configuration = &MatchableConfiguration::Empty();
  std::shared_ptr<const MatchableConfiguration> _ownConfiguration;
};

/// The element can be cleared; as a blocking tag it shields the elements below.
class ClearableTag : public ElementTag {
 public:
  ELEMENT_TAG(ClearableTag, ElementTag)
};

/// The element can be touched and swapped.
class TouchableTag : public MainLayerTag {
 public:
  ELEMENT_TAG(TouchableTag, MainLayerTag)
};

/// The element falls.
class CascadableTag : public MainLayerTag {
 public:
  ELEMENT_TAG(CascadableTag, MainLayerTag)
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
  bool CanBeAddedToLayer(const Kind& layer) const override { return layer == OverlayLayer::ClassKind; }
};
