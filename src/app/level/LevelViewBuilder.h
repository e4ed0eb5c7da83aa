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

/// Creates the views of a level and connects them with the session. Member of the level scene's controller,
/// configured in the scene's file.
class LevelViewBuilder : public Describable {
 public:
  Handle<KQViewController> Controller;
  Handle<::HudView> HudView;
  /// Shows the background for the level's kind. If there is none, the world's scenery is added as a child.
  Handle<SpriteRenderer> EnvironmentBackground;
  /// Theme whose scenery is used if the level's theme has none. Empty: no scenery.
  std::string UsualTheme;
  CanvasExtender Canvas;
  StageExtender Stage;
  /// Additional views that receive the session's packages.
  std::vector<Handle<ModuleView>> MoreViews;

  void Describe(Fields& fields) override;
  /// Runs the action when all views can show the level. If the theme has no scenery, that of `UsualTheme` is
  /// shown.
  void BuildViews(bool isReplay, const KQSessionProfile& level, const std::string& theme,
                  std::shared_ptr<const KQRequiredLevelDataProfile> global,
                  std::shared_ptr<BoardFactory> factory, std::function<void()> onReady);
  void BuildInput(ILevelSessionCallbacks& callbacks,
                  const std::vector<std::shared_ptr<LevelInputReceiver>>& inputReceivers);

 private:
  void BuildScenery(const std::string& setup, const std::string& theme);
  /// Preloads the panels of the tutorials at the level's start and end, so that their popups don't have to
  /// load them.
  static void LoadTutorials(const KQSessionProfile& level);
};
