#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/resources/ObjectLink.h"
#include "engine/resources/ObjectTemplate.h"
#include "level/view/stage/StageView.h"

/// The stage of one kind of level.
struct StageContainer {
  /// The id of the level's setup.
  std::string SessionType;
  /// Loaded when it is first needed and no template is set.
  std::string PrefabPath;
  std::shared_ptr<ObjectTemplate> PrefabStageView;

  void Describe(Fields& fields);
};

/// Builds the stage that a level's kind has. A setting of the level scene's builder.
class StageExtender : public Describable {
 public:
  void Describe(Fields& fields) override;
  /// Kinds of levels without a stage get none.
  void LoadStageForLevel(const std::string& sessionId);
  ::StageView* GetStage() const { return StageView.Get(); }

  std::vector<StageContainer> StageOptions;
  Handle<EngineObject> ParentContainer;
  Handle<::StageView> StageView;
};
