/*
 * Registers the component classes of the map, among them the node buttons, the truck and the world
 * views. Add is given nothing but the type, so a class has to bring its own name, as
 * GateNodeButton does with ClassName.
 */
#include "engine/core/ComponentClasses.h"
#include "ui/UiComponents.h"
#include "ui/map/BadgesHudView.h"
#include "ui/map/BezierMap.h"
#include "ui/map/BezierSpline.h"
#include "ui/map/DebugWorldView.h"
#include "ui/map/DiamondFragmentToInventoryAnimatedBehavior.h"
#include "ui/map/MainPathNodeButton.h"
#include "ui/map/MapSceneController.h"
#include "ui/map/MapVFXContent.h"
#include "ui/map/ParallaxLayer.h"
#include "ui/map/SagaMapWorldView.h"
#include "ui/map/ShopNodeButton.h"
#include "ui/map/TruckView.h"

// A new map component needs a line here. MainPathNodeButton has none because it is abstract; its
// two subclasses are added instead.
void AddMap(ComponentClasses& classes) {
  classes.Add<BadgeView>();
  classes.Add<BadgesHudView>();
  classes.Add<BezierCurve>();
  classes.Add<BezierMap>();
  classes.Add<BezierSpline>();
  classes.Add<DebugWorldView>();
  classes.Add<DiamondFragmentToInventoryAnimatedBehavior>();
  classes.Add<GateNodeButton>();
  classes.Add<LevelNodeButton>();
  classes.Add<MapSceneController>();
  classes.Add<MapVFXContent>();
  classes.Add<MapViewForTwoD>();
  classes.Add<ParallaxLayer>();
  classes.Add<SagaMapWorldView>();
  classes.Add<ShopNodeButton>();
  classes.Add<TruckView>();
  classes.Add<WorldSectionView>();
}
