#include "app/start/KQLiveOpsVariableParser.h"

#include "meta/catalogue/UniverseAccessor.h"

// Their defaults are loaded in this order, from data/LiveOps/Defaults.
// `AddContent<StoreProductsProfile>("Key")` serves a class that stands behind several keys.
KQLiveOpsVariableParser::KQLiveOpsVariableParser() {
  AddContent<MapSettingsProfile>();
}
