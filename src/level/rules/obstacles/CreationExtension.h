#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/engine/board/CellElementExtension.h"
#include "level/rules/obstacles/ObstacleConfigurations.h"

class IElementCreator;

/// Lets its element create elements of one kind, given by the variant "create" in level files.
class CreationExtension : public CellElementExtension {
 public:
  ELEMENT_EXTENSION(CreationExtension, CellElementExtension)
  std::unique_ptr<CellElementExtension> Copy() const override;
  void ImportVariants(const VariantMap& variants) override;
  void ExportVariants(VariantMap& variants) const override;
  void LoadConfig(const ElementConfiguration& config) override;
  std::vector<std::shared_ptr<CellElement>> BuildAllPossibleVariants() const override;
  /// Returns null if no kind is set.
  std::shared_ptr<CellElement> MakeElement(IElementCreator& creator) const;

  std::optional<ElementOption> Option;

 private:
  /// Shared by all copies of the element. Null until configured.
  std::shared_ptr<const KQElementCreationOptionsConfig> _configuration;
};
