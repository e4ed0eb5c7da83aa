#pragma once

#include <memory>

#include "engine/utilities/PersistantBehaviour.h"
#include "presentation/scenes/DynamicPrefabLoader.h"

/// Clears the skeleton caches at each change of scene. Can also load template packs whose objects persist
/// across scenes.
class KQPersistantBehaviour : public PersistantBehaviour {
 public:
  static constexpr const char* ClassName = "KQPersistantBehaviour";
  DynamicPrefabLoader::PackList AvailableContent;

  void Describe(Fields& fields) override;

 protected:
  void OnFirstFrame() override;
  void OnFrame() override;
  void OnDestroy() override { _loader.reset(); }

 private:
  Routine StartLoader();

  std::unique_ptr<DynamicPrefabLoader> _loader;
  Subscription _onSceneChanged;
  bool _didInitializeContext = false;
};
