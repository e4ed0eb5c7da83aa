#pragma once

#include "engine/core/EngineObject.h"
#include "engine/utilities/SerializedDictionary.h"

/// Moves one of several sibling objects in front of a marker, such as a dimming plane, and the others behind
/// it.
class DynamicHierarchyViewSwitcher : public Component {
 public:
  static constexpr const char* ClassName = "DynamicHierarchyViewSwitcher";
  Handle<EngineObject> Marker;
  SerializedEngineObjectDictionary MoveableObjects;

  void Describe(Fields& fields) override {
    fields("Marker", Marker, FieldRule::Required);
    fields("MoveableObjects", MoveableObjects);
  }
  /// Ignores unknown keys.
  void EnsureItemIsOnlyItemInFrontOfMarker(const std::string& itemKey) {
    const Handle<EngineObject> item = MoveableObjects.Get(itemKey);
    if (!item) return;
    SetAllItemsBehindMarker();
    BringToFront(*item);
  }
  void SetAllItemsBehindMarker() { BringToFront(*Marker); }

 private:
  static void BringToFront(EngineObject& object) {
    object.SetSiblingIndex(static_cast<int>(object.Parent()->Children().size()));
  }
};
