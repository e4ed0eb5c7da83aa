/*
 * Makes the UI usable in an engine: it registers the component classes of the widgets, then
 * creates the service that draws them and handles their input.
 */
#include "engine/core/ComponentClasses.h"
#include "engine/core/Engine.h"
#include "engine/resources/Resources.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/DimmingPlane.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/RecyclingList.h"
#include "engine/widgets/TextField.h"
#include "engine/widgets/UiSkeleton.h"

UserInterface& UserInterface::Install(Engine& engine) {
  ComponentClasses& classes = engine.GetClasses();
  classes.Add<Canvas>();
  classes.Add<UiGroup>();
  classes.Add<UiImage>();
  classes.Add<Label>();
  classes.Add<Button>();
  classes.Add<Toggle>();
  classes.Add<TextField>();
  classes.Add<TouchBlocker>();
  classes.Add<DimmingPlane>();
  classes.Add<PlaneHole>();
  classes.Add<LayoutSize>();
  classes.Add<VerticalLayout>();
  classes.Add<HorizontalLayout>();
  classes.Add<ScrollView>();
  classes.Add<RecyclingList>();
  classes.Add<ListCell>();
  classes.Add<UiSkeleton>();
  // The constructor looks for Graphics just once, and subscribes to its Drawing signal if it is
  // there. This is why Graphics has to be added earlier.
  return engine.AddService<UserInterface>(engine);
}
