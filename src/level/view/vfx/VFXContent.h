#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/utilities/SerializedDictionary.h"
#include "level/engine/profiles/ElementSet.h"
#include "level/view/vfx/VFXInput.h"

class EngineObjectPool;
class VFXView;

/// An effect in the catalogue, `VFXContent`.
struct VFXInfo {
  std::string Id;
  std::shared_ptr<ObjectTemplate> MainVfx;
  /// Additional effects that start at the same time and place. Their `Setup` isn't called.
  std::vector<std::shared_ptr<ObjectTemplate>> SubVfx;
  void Describe(Fields& fields);
};

/// Catalogue of all effects in a level, by key. Part of the board's template.
class VFXContent : public Component {
 public:
  static constexpr const char* ClassName = "VFXContent";
  static VFXContent* Instance() { return _instance.Get(); }
  void Describe(Fields& fields) override;

  /// Plays the effect, and the sound with the same id. Returns null if the effect can't be played.
  static VFXView* PlayVfx(const std::string& key, const VFXInputPtr& input);
  /// Like above, for an effect on this board. The effect may delay the completion of the watcher's package.
  static VFXView* PlayVfx(const std::string& key, const VFXInputPtr& input, IBoardViewAccessor& board,
                          const WatcherPtr& watcher);

  /// White if no colour is set.
  Color GetVFXColorForMatchIdentifier(const std::string& matchIdentifier) const;
  Color GetVFXColorForCellElement(const CellElement& element) const;

  // Set by the template. The keys of the colours are those of element sets.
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
  /// Pools by template. Effects that aren't pooled have no entry.
  OrderedMap<const ObjectTemplate*, std::shared_ptr<EngineObjectPool>> _pools;
};
