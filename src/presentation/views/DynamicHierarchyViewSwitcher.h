#pragma once

#include "engine/core/EngineObject.h"
#include "engine/utilities/SerializedDictionary.h"

/// Of several objects below one parent, brings one in front of a marker, such as a dimming plane. All others
/// lie behind it.
class DynamicHierarchyViewSwitcher : public Component {
 public:
  static constexpr const char* ClassName = "DynamicHierarchyViewSwitcher";
  Handle<EngineObject> Marker;
  SerializedEngineObjectDictionary MoveableObjects;

  void Describe(Fields& fields) override {
    fields("Marker", Marker, FieldRule::Required);
    fields("MoveableObjects", MoveableObjects);
  }
  /// An unknown key changes nothing.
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
