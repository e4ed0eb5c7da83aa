/*
 * Passes the fields of the launch packages to a Fields object under fixed names, with those of the
 * base class first. A field added to one of these types has to be listed here as well, or Fields
 * won't receive it.
 */
#include "level/rules/powerups/LineClearEffectPackage.h"

void LineEffect::Describe(Fields& fields) {
  fields("LineStartingLocation", LineStartingLocation);
  fields("LastCellAffectedByLineClear", LastCellAffectedByLineClear);
  fields("Direction", Direction);
}

void LineClearEffectPackage::Describe(Fields& fields) {
  PowerLaunchPackage::Describe(fields);
  fields("MatchableTag", MatchableTag);
  fields("LineEffects", LineEffects);
}

void DoubleBurstEffectPackage::Describe(Fields& fields) {
  PowerLaunchPackage::Describe(fields);
  fields("DepthOfClear", DepthOfClear);
  fields("LaunchesLeft", LaunchesLeft);
}

void SplatEffectPackage::Describe(Fields& fields) {
  PowerLaunchPackage::Describe(fields);
  fields("Color", Color);
}

void RandomLineClearPopEffectPackage::Describe(Fields& fields) {
  PowerLaunchPackage::Describe(fields);
  fields("ColorOfItemToSendFlying", ColorOfItemToSendFlying);
}
