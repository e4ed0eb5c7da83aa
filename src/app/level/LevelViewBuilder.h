#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/graphics/SpriteRenderer.h"
#include "level/view/hud/HudView.h"
#include "level/view/playback/CanvasExtender.h"
#include "level/view/playback/KQViewController.h"
#include "level/view/stage/StageExtender.h"

class BoardFactory;
class ILevelSessionCallbacks;
class KQRequiredLevelDataProfile;
class KQSessionProfile;
class LevelInputReceiver;

/// Builds what a level shows, and what it listens to. A setting of the level scene's controller, which fills
/// it from the scene's file.
class LevelViewBuilder : public Describable {
 public:
  Handle<KQViewController> Controller;
  Handle<::HudView> HudView;
  Handle<SpriteRenderer> EnvironmentBackground;
  CanvasExtender Canvas;
  StageExtender Stage;

  void Describe(Fields& fields) override;
  /// Runs the action once all views can show the level.
  void BuildViews(bool isReplay, const KQSessionProfile& level,
                  std::shared_ptr<const KQRequiredLevelDataProfile> global,
                  std::shared_ptr<BoardFactory> factory, std::function<void()> onReady);
  void BuildInput(ILevelSessionCallbacks& callbacks,
                  const std::vector<std::shared_ptr<LevelInputReceiver>>& inputReceivers);
};
