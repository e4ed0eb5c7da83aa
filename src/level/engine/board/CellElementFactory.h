#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/engine/board/CellElement.h"
#include "level/engine/board/ElementVariantConfiguration.h"
#include "level/engine/board/IElementCreator.h"
#include "level/engine/session/ComponentFactory.h"

class CellElementExtensionProfile;

/// Lists the ids and all their prefixes that end before a "_", without duplicates, in order of appearance.
std::vector<std::string> ListAllIdPrefixes(const std::vector<std::string>& ids);

/// Registry of the prototypes of cell elements, by element id. The subclass's constructor registers them and
/// calls `Build`. Afterwards the registry is read-only, so threads can share it.
class CellElementFactory : public ComponentFactory<CellElement>, public IElementCreator {
 public:
  KIND_ROOT(CellElementFactory)
  std::string GetComponentId(const CellElement& element) const override { return element.ElementId; }
  std::shared_ptr<CellElement> CreateCopiedComponent(const CellElement& element) const override {
    return element.Copy();
  }

  template <class T>
  std::shared_ptr<T> AddWithConfig(const ElementConfiguration& configuration) {
    std::shared_ptr<T> example = Add<T>();
    example->LoadConfig(configuration);
    return example;
  }
  template <class T>
  std::shared_ptr<T> AddWithConfig(std::vector<std::shared_ptr<ElementVariantConfiguration>> configurations) {
    ElementConfiguration all;
    for (auto& configuration : configurations) all.AddConfig(std::move(configuration));
    return AddWithConfig<T>(all);
  }

  std::shared_ptr<CellElement> Make(const CellElementProfile& profile) override;
  std::shared_ptr<CellElement> Make(const CellElement& example) override;
  std::shared_ptr<CellElement> Make(const std::string& classId) override;
  std::shared_ptr<CellElement> MakeOfKind(const Kind& kind) override;
  std::shared_ptr<CellElement> MakeFromSet(const ElementSet& set) override;
  using IElementCreator::Make;

  /// Collects all variants, prefixes and extension profiles. Call it after registering all kinds.
  void Build();
  std::vector<CellElementPtr> GetAllElements() const { return EligibleComponents.Values(); }
  const std::vector<CellElementPtr>& GetAllElementsWithVariants() const { return _allElements; }
  std::vector<CellElementPtr> GetElementsOnLayer(const Kind& layer) const;
  /// Returns the variants whose element id contains the text.
  std::vector<CellElementPtr> GetAllElementsWithPrefixElementId(const std::string& elementId) const;
  std::vector<CellElementPtr> GetAllElementsWithParentSet(const ElementSet& set) const;
  std::vector<std::string> MakeAllPossibleElementIds() const;
  std::vector<std::string> MakeAllPossibleVariantIdsForPrefixElementId(const std::string& elementId) const;
  const std::vector<std::string>& GetAllPossibleElementIdPrefixes() const { return _allElementPrefixes; }
  std::vector<std::string> GetAllPossibleVariantIdsForElementIdPrefix(const std::string& prefix) const {
    return _allVariantsPerElementPrefix.Get(prefix);
  }
  const OrderedMap<std::string, std::shared_ptr<CellElementExtensionProfile>>& RequiredExtensionProfiles()
      const {
    return _extensionProfiles;
  }

 protected:
  void PrepareExample(CellElement& example) override { example.LoadTags(); }

 private:
  std::vector<CellElementPtr> _allElements;
  std::vector<std::string> _allElementPrefixes;
  OrderedMap<std::string, std::vector<std::string>> _allVariantsPerElementPrefix;
  OrderedMap<std::string, std::shared_ptr<CellElementExtensionProfile>> _extensionProfiles;
};
