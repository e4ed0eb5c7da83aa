#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/engine/board/CellElementExtension.h"
#include "level/rules/obstacles/ObstacleConfigurations.h"

class IElementCreator;

/// Its element makes new ones of one kind, which level files name as the variant "create".
class CreationExtension : public CellElementExtension {
 public:
  ELEMENT_EXTENSION(CreationExtension, CellElementExtension)
  std::unique_ptr<CellElementExtension> Copy() const override;
  void ImportVariants(const VariantMap& variants) override;
  void ExportVariants(VariantMap& variants) const override;
  void LoadConfig(const ElementConfiguration& config) override;
  std::vector<std::shared_ptr<CellElement>> BuildAllPossibleVariants() const override;
  /// None when the element was given nothing to make.
  std::shared_ptr<CellElement> MakeElement(IElementCreator& creator) const;

  std::optional<ElementOption> Option;

 private:
  /// Shared by all copies of the element; none until configured.
  std::shared_ptr<const KQElementCreationOptionsConfig> _configuration;
};
