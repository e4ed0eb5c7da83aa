#pragma once

#include <string>
#include <vector>

#include "framework/core/OrderedMap.h"
#include "level/engine/profiles/ElementSet.h"

/// Named element presets. Only the map from set key to name is stored; the map from name to set is rebuilt on
/// loading.
class ElementSetProfile : public Describable {
 public:
  /// Reading throws if two sets have the same name.
  void Describe(Fields& fields) override;

  const OrderedMap<std::string, std::string>& KeyToPreset() const { return _keyToPreset; }
  const OrderedMap<std::string, ElementSet>& GetPresets() const { return _presets; }
  std::string GetNameForKey(const std::string& key) const { return _keyToPreset.Get(key); }
  std::vector<std::string> GetAllElementPresetNames() const { return _presets.Keys(); }
  const ElementSet* GetSetByName(const std::string& name) const { return _presets.Find(name); }
  void AddPreset(const std::string& name, const ElementSet& set);
  void DeletePreset(const std::string& name);
  void DeleteKey(const std::string& key);
  void ReplacePresetWith(const std::string& from, const std::string& to);

 private:
  OrderedMap<std::string, std::string> _keyToPreset;
  OrderedMap<std::string, ElementSet> _presets;
};

/// Data shared by all levels. Games subclass it to add their own presets.
class RequiredLevelDataProfile : public Describable {
 public:
  void Describe(Fields& fields) override;

  ElementSetProfile ElementPresets;
};
