/*
 * Declares a colour kept outside MatchableTag, so that an element can belong to a colour without
 * being able to match. It reuses the tag's configuration type for the allowed colours.
 */
#pragma once

#include "level/engine/board/CellElementExtension.h"
#include "level/match3/elements/MatchableTag.h"

/// Gives a colour to an element that can't be matched.
class MatchAssociationExtension : public CellElementExtension {
 public:
  ELEMENT_EXTENSION(MatchAssociationExtension, CellElementExtension)
  std::unique_ptr<CellElementExtension> Copy() const override;
  void ImportVariants(const VariantMap& variants) override;
  void ExportVariants(VariantMap& variants) const override;
  void LoadConfig(const ElementConfiguration& config) override;
  std::vector<std::shared_ptr<CellElement>> BuildAllPossibleVariants() const override;
  // Prefer this to assigning MatchIdentifier, which leaves the element's variant ids outdated.
  void ChangeMatchIdentifierTo(const std::string& newId);
  const std::vector<std::string>& ValidMatchIdentifiers() const {
    // The reference points into the configuration, so don't keep it across LoadConfig.
    return (_configuration ? *_configuration : MatchableConfiguration::Empty()).ValidMatchIdentifiers;
  }

  std::string MatchIdentifier;

 private:
  /// Shared by all copies of the element.
  std::shared_ptr<const MatchableConfiguration> _configuration;
};
