#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/engine/board/ElementTag.h"
#include "level/engine/board/ElementVariantConfiguration.h"
#include "level/match3/board/GeneratorLayer.h"

/// Allowed colours of a kind of element.
class MatchableConfiguration : public ElementVariantConfiguration {
 public:
  KIND(MatchableConfiguration, ElementVariantConfiguration)
  explicit MatchableConfiguration(std::vector<std::string> valid = {})
      : ValidMatchIdentifiers(std::move(valid)) {}
  std::vector<std::string> ValidMatchIdentifiers;

  static const MatchableConfiguration& Empty();
};

/// An ability that only elements on the main layer can have.
class MainLayerTag : public ElementTag {
 public:
  KIND(MainLayerTag, ElementTag)
  bool CanBeAddedToLayer(const Kind& layer) const override { return layer == MainLayer::ClassKind; }
};

/// Gives an element its colour. Elements of the same colour match.
class MatchableTag : public MainLayerTag {
 public:
  ELEMENT_TAG(MatchableTag, MainLayerTag)
  std::unique_ptr<ElementTag> Copy() const override;
  void ImportVariants(const VariantMap& variants) override;
  void ExportVariants(VariantMap& variants) const override;
  void LoadConfig(const ElementConfiguration& config) override;
  std::vector<std::shared_ptr<CellElement>> BuildAllPossibleVariants() const override;
  void ChangeMatchIdentifierTo(const std::string& newId);

  /// Colours that a variant can have.
  const std::vector<std::string>& ValidMatchIdentifiers() const {
    return _configuration->ValidMatchIdentifiers;
  }

  std::string MatchIdentifier;

 private:
  /// Points to the prototype's configuration. Not a shared pointer, because reference counting for every
  /// piece would slow down parallel sessions.
  const MatchableConfiguration* _configuration = &MatchableConfiguration::Empty();
  std::shared_ptr<const MatchableConfiguration> _ownConfiguration;
};

/// The element can be cleared. As a blocking tag it protects the elements below.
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

/// Ability of an obstacle to act on the board, for example to move pieces. As a blocking tag it disables this
/// ability of the obstacles below.
class MechanicTag : public ElementTag {
 public:
  ELEMENT_TAG(MechanicTag, ElementTag)
};

/// A matched cell with this tag doesn't hit its neighbours.
class IgnoreAdjacentHitsTag : public ElementTag {
 public:
  ELEMENT_TAG(IgnoreAdjacentHitsTag, ElementTag)
  bool CanBeAddedToLayer(const Kind& layer) const override { return layer == OverlayLayer::ClassKind; }
};
