/*
 * Turns the named objects of a scene into a lookup from place id to rectangle, and moves other
 * rectangles with its help. The static functions read the registered instance, so they work on
 * whichever component was created first.
 */
#include "guidance/tutorials/EmphasisPositionController.h"

#include "engine/resources/ObjectLink.h"

// Only the ids listed here are looked up in the scene's objects, so a new position constant must
// be added here too.
const std::vector<std::string> EmphasisPositionController::EmphasisPositionsIDs = {
    DefaultPosition,    TopMidPosition,       BotMidPosition,  LeftMidPosition,      RightMidPosition,
    StagePosition,      ButtonPosition,       Button2Position, UnderStagePosition,   PopupPosition,
    BossHealthPosition, BossWeaknessPosition, Popup2Position,  Popup2ButtonPosition, LivesPosition};

void EmphasisPositionController::Describe(Fields& fields) {
  fields("EmphasisPositions", EmphasisPositions);
}

void EmphasisPositionController::OnCreate() {
  // While an instance is registered, a further component destroys its own object and leaves the
  // registration alone.
  if (_instance) return Object().Destroy();
  _instance = this;
}

EmphasisPositionController::Placements EmphasisPositionController::MakePositionalOverrides(
    const SerializedEngineObjectDictionary& objects, const std::vector<std::string>& ids) {
  Placements placements;
  for (const std::string& id : ids) {
    // An id without an object is skipped too, so callers must expect missing keys.
    const Handle<EngineObject> object = objects.Get(id);
    if (object && object->GetRect()) placements.Set(id, object->GetRect());
  }
  return placements;
}

EmphasisPositionController::Placements
EmphasisPositionController::GetEmphasisComponentPlacementLocationOverrides() {
  return _instance ? MakePositionalOverrides(_instance->EmphasisPositions, EmphasisPositionsIDs)
                   : Placements();
}

void EmphasisPositionController::MovePosition(RectTransform& rect, const AdvancePlacement* placement,
                                              bool useDefaults, bool useSizes) {
  if (!_instance) return;
  const Placements places = GetEmphasisComponentPlacementLocationOverrides();
  const Handle<RectTransform> usual = places.Get(DefaultPosition);
  // This comes before the check of the placement, so a null placement can still move the rectangle
  // to the default place.
  if (useDefaults && usual) rect.SetAnchoredPosition(usual->AnchoredPosition());
  if (!placement) return;
  // Stays empty unless sizes are wanted. Otherwise it has one entry for each place found.
  OrderedMap<std::string, Vec2> sizes;
  if (useSizes) {
    for (const auto& [id, place] : places) sizes.Set(id, place->Size());
  }
  placement->MoveRectTransform(rect, places, sizes);
}
