#include "engine/core/ComponentClasses.h"
#include "ui/UiComponents.h"
#include "ui/video/VideoController.h"

void AddVideos(ComponentClasses& classes) {
  classes.Add<VideoContent>();
  classes.Add<VideoController>();
}
