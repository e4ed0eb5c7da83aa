#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/utilities/SerializedDictionary.h"
#include "level/engine/profiles/ElementSet.h"
#include "level/view/vfx/VFXInput.h"

class EngineObjectPool;
class VFXView;

/// An entry of the catalogue.
struct VFXInfo {
  std::string Id;
  std::shared_ptr<ObjectTemplate> MainVfx;
  /// Additional effects that start at the same time and place. Only their particles are played.
  std::vector<std::shared_ptr<ObjectTemplate>> SubVfx;
  void Describe(Fields& fields);
};

/// Catalogue of all effects in a level, by key. Part of the board's template.
class VFXContent : public Component {
 public:
  static constexpr const char* ClassName = "VFXContent";
  static VFXContent* Instance() { return _instance.Get(); }
  void Describe(Fields& fields) override;

  /// Also plays the sound with this id. Returns null if there is no such effect or no catalogue; callers
  /// continue without it.
  static VFXView* PlayVfx(const std::string& key, const VFXInputPtr& input);
  /// Like above, for an effect on this board. The effect may hold the package.
  static VFXView* PlayVfx(const std::string& key, const VFXInputPtr& input, IBoardViewAccessor& board,
                          const WatcherPtr& watcher);

  /// White if no colour is set.
  Color GetVFXColorForMatchIdentifier(const std::string& matchIdentifier) const;
  Color GetVFXColorForCellElement(const CellElement& element) const;

  // Set by the template.
  // By the key of an element set.
  SerializedColorDictionary VFXTintColorsForElements;
  std::vector<VFXInfo> VFXPrefabs;

 protected:
  void OnCreate() override;
  void OnFirstFrame() override;
  void OnDestroy() override;

 private:
  void Load();
  void SetupPrefab(const std::shared_ptr<ObjectTemplate>& prefab);
  VFXView* GetVfx(const std::shared_ptr<ObjectTemplate>& prefab);
  Color GetVFXColorForOption(const ElementOption& option) const;

  static inline Handle<VFXContent> _instance;
  OrderedMap<std::string, const VFXInfo*> _data;
  std::vector<std::pair<ElementSet, Color>> _elementSetsForVFX;
  /// Null for templates that aren't pooled.
  OrderedMap<const ObjectTemplate*, std::shared_ptr<EngineObjectPool>> _pools;
};
