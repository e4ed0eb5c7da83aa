#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/resources/ObjectLink.h"
#include "engine/resources/ObjectTemplate.h"
#include "level/view/stage/StageView.h"

/// The stage for a kind of level.
struct StageContainer {
  /// Id of the level's setup.
  std::string SessionType;
  /// Used if no template is set. Loaded on demand.
  std::string PrefabPath;
  std::shared_ptr<ObjectTemplate> PrefabStageView;

  void Describe(Fields& fields);
};

/// Creates the stage for the level's kind. A setting of `LevelViewBuilder`.
class StageExtender : public Describable {
 public:
  void Describe(Fields& fields) override;
  /// Does nothing if this kind has no stage.
  void LoadStageForLevel(const std::string& sessionId);
  ::StageView* GetStage() const { return StageView.Get(); }

  std::vector<StageContainer> StageOptions;
  Handle<EngineObject> ParentContainer;
  Handle<::StageView> StageView;
};
