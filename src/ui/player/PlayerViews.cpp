/*
 * Registers the balance and lives views as component classes.
 */
#include "engine/core/ComponentClasses.h"
#include "ui/UiComponents.h"
#include "ui/player/BalanceView.h"
#include "ui/player/LivesView.h"

void AddPlayerViews(ComponentClasses& classes) {
  classes.Add<BalanceView>();
  classes.Add<LivesView>();
}
