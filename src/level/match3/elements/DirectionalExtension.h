#pragma once

#include <memory>
#include <optional>
#include <string>

#include "level/engine/board/CellElementExtension.h"
#include "level/engine/board/ElementVariantConfiguration.h"
#include "level/engine/board/ParallelDirectionSet.h"

/// Allowed directions of an element, by name.
class DirectionConfiguration : public ElementVariantConfiguration {
 public:
  KIND(DirectionConfiguration, ElementVariantConfiguration)
  explicit DirectionConfiguration(OrderedMap<std::string, int> valid = {})
      : ValidDirections(std::move(valid)) {}
  OrderedMap<std::string, int> ValidDirections;
};

/// Gives its element a direction.
class DirectionalExtension : public CellElementExtension {
 public:
  ELEMENT_EXTENSION(DirectionalExtension, CellElementExtension)
  std::unique_ptr<CellElementExtension> Copy() const override;
  void ImportVariants(const VariantMap& variants) override;
  void ExportVariants(VariantMap& variants) const override;
  void LoadConfig(const ElementConfiguration& config) override;
  std::vector<std::shared_ptr<CellElement>> BuildAllPossibleVariants() const override;

  std::string DirectionKey;
  int DirectionValue = 0;

 private:
  /// Shared by all copies of the element. Null until configured.
  std::shared_ptr<const DirectionConfiguration> _configuration;
};

/// Allowed pairs of directions of an element, such as the two ends of an axis.
class ParallelDirectionConfiguration : public ElementVariantConfiguration {
 public:
  KIND(ParallelDirectionConfiguration, ElementVariantConfiguration)
  explicit ParallelDirectionConfiguration(std::vector<ParallelDirectionSet> valid = {})
      : ValidDirections(std::move(valid)) {}
  std::vector<ParallelDirectionSet> ValidDirections;
};

/// Gives its element a pair of directions, such as the two ends of an axis.
class ParallelDirectionalExtension : public CellElementExtension {
 public:
  ELEMENT_EXTENSION(ParallelDirectionalExtension, CellElementExtension)
  std::unique_ptr<CellElementExtension> Copy() const override;
  void ImportVariants(const VariantMap& variants) override;
  void ExportVariants(VariantMap& variants) const override;
  void LoadConfig(const ElementConfiguration& config) override;
  std::vector<std::shared_ptr<CellElement>> BuildAllPossibleVariants() const override;

  void SetDirection(const ParallelDirectionSet& set);
  /// Selects the first valid pair that contains this direction, if any.
  void LoadSingleDirection(int direction);
  void LoadDirectionKey(const std::string& key);
  /// Selects the first valid pair if none is selected. Otherwise restores a missing angle from the valid
  /// pairs.
  void Validate();
  const std::vector<ParallelDirectionSet>& ValidDirections() const;

  std::string DirectionKey;
  std::optional<ParallelDirectionSet> Direction;

 private:
  /// Shared by all copies of the element. Null until configured.
  std::shared_ptr<const ParallelDirectionConfiguration> _configuration;
};
