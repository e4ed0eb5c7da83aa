/*
 * Registers the three video component classes in the table that the caller passes in.
 */
#include "engine/core/ComponentClasses.h"
#include "ui/UiComponents.h"
#include "ui/video/VideoController.h"
#include "ui/video/VideoTrigger.h"

void AddVideos(ComponentClasses& classes) {
  classes.Add<VideoContent>();
  classes.Add<VideoController>();
  classes.Add<VideoTrigger>();
}
