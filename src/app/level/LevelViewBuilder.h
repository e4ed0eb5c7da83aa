#pragma once

#include <functional>
#include <memory>
#include <string>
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
  /// Shows the picture of the level's kind where there is one, else carries the scenery of its world.
  Handle<SpriteRenderer> EnvironmentBackground;
  /// Whose scenery stands in where a level's theme has none. None: there is never any.
  std::string UsualTheme;
  CanvasExtender Canvas;
  StageExtender Stage;
  /// Others that are told what happens.
  std::vector<Handle<ModuleView>> MoreViews;

  void Describe(Fields& fields) override;
  /// Runs the action once all views can show the level. Without a known theme, the first scenery is shown.
  void BuildViews(bool isReplay, const KQSessionProfile& level, const std::string& theme,
                  std::shared_ptr<const KQRequiredLevelDataProfile> global,
                  std::shared_ptr<BoardFactory> factory, std::function<void()> onReady);
  void BuildInput(ILevelSessionCallbacks& callbacks,
                  const std::vector<std::shared_ptr<LevelInputReceiver>>& inputReceivers);

 private:
  void BuildScenery(const std::string& setup, const std::string& theme);
  /// The panels of the tutorials that explain the level, so that no popup has to load them while it runs.
  static void LoadTutorials(const KQSessionProfile& level);
};
