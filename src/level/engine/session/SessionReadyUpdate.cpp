/*
 * Names the level and setup for serialization, after the base fields.
 */
#include "level/engine/session/SessionReadyUpdate.h"

void SessionReadyUpdate::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("Level", Level);
  fields("Setup", Setup);
}
