#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/Fields.h"
#include "framework/core/OrderedMap.h"

/// Character, order and patience of a customer. Also used for bosses.
class CustomerPreset : public Describable {
 public:
  void Describe(Fields& fields) override;

  std::string CharacterName;
  /// Name of the element preset that the customer orders.
  std::string ElementName;
  /// Below 1: the customer never taunts.
  int MaxIgnoredTurnsBeforeCustomerTaunt = 0;
};

/// Presets of all customers and bosses, by name.
class CustomerPresetsProfile : public Describable {
 public:
  void Describe(Fields& fields) override;
  std::shared_ptr<const CustomerPreset> GetCustomerByName(const std::string& name) const {
    return Customers.Get(name);
  }
  void AddCustomerPreset(const std::string& name, std::shared_ptr<CustomerPreset> preset) {
    Customers.Set(name, std::move(preset));
  }
  void DeleteCustomerPreset(const std::string& name) { Customers.Remove(name); }
  /// Renames the preset `from`. In all presets, also replaces fields with the value `from`.
  void ReplacePresetWith(const std::string& from, const std::string& to);

  OrderedMap<std::string, std::shared_ptr<CustomerPreset>> Customers;
};

class ICustomerPresetsAccessor {
 public:
  virtual ~ICustomerPresetsAccessor() = default;
  virtual const CustomerPresetsProfile& GetCustomerPresets() const = 0;
  virtual const std::vector<std::string>& GetCustomerList() const = 0;
};
