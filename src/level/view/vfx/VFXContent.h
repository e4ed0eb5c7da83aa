#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/utilities/SerializedDictionary.h"
#include "level/engine/profiles/ElementSet.h"
#include "level/view/vfx/VFXInput.h"

class EngineObjectPool;
class VFXView;

/// An effect of the catalogue.
struct VFXInfo {
  std::string Id;
  std::shared_ptr<ObjectTemplate> MainVfx;
  /// They start with it, at the same place, and only play their particles.
  std::vector<std::shared_ptr<ObjectTemplate>> SubVfx;
  void Describe(Fields& fields);
};

/// All effects of a level, by key. It stands in the board's template; whoever wants an effect asks here.
class VFXContent : public Component {
 public:
  static constexpr const char* ClassName = "VFXContent";
  static VFXContent* Instance() { return _instance.Get(); }
  void Describe(Fields& fields) override;

  /// Also plays the sound of that id. Null when there is no such effect, or no catalogue: then nothing plays
  /// and the asking view goes on without.
  static VFXView* PlayVfx(const std::string& key, const VFXInputPtr& input);
  /// The same for an effect on that board, which may hold the package.
  static VFXView* PlayVfx(const std::string& key, const VFXInputPtr& input, IBoardViewAccessor& board,
                          const WatcherPtr& watcher);

  /// White when designers gave none.
  Color GetVFXColorForMatchIdentifier(const std::string& matchIdentifier) const;
  Color GetVFXColorForCellElement(const CellElement& element) const;

  // From the template.
  /// By the key of an element set.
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
  /// None for templates that want no pool.
  OrderedMap<const ObjectTemplate*, std::shared_ptr<EngineObjectPool>> _pools;
};
