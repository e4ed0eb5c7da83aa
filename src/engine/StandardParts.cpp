/*
 * Registers the engine's built-in services and component classes in one fixed order: the task
 * queue first, then utility classes, graphics, skeletons, widgets, sound and video.
 */
#include "engine/StandardParts.h"

#include "engine/audio/AudioOutput.h"
#include "engine/core/Engine.h"
#include "engine/graphics/Graphics.h"
#include "engine/skeleton/SkeletonClasses.h"
#include "engine/utilities/TaskQueueRunner.h"
#include "engine/utilities/UtilityComponents.h"
#include "engine/video/VideoPlayer.h"
#include "engine/widgets/Canvas.h"

void AddStandardParts(Engine& engine) {
  // Must be first, since the threads of other services queue tasks for it.
  engine.AddService<TaskQueueRunner>(engine);
  AddUtilityComponents(engine.GetClasses());
  // Filled in completely before the service is added, as that call is where the options are handed
  // over.
  GraphicsOptions graphics;
  graphics.Title = "Scoop Trail";
  graphics.Icon = "ui/game-icon";
  graphics.CacheFolder = engine.Options().CacheFolder;
  engine.AddService<Graphics>(engine, graphics);
  InstallSkeletons(engine);
  UserInterface::Install(engine);
  AudioOutput::Install(engine);
  VideoPlayer::Install(engine);
}
