/*
 * Counts the places on a world's painting from the JSON data alone, without creating the map. The
 * scene's WorldViewPaths give the name of the template, and the lists of places found at any depth
 * in that template are added up.
 */
#include "ui/map/RoadPlaces.h"

#include "framework/core/Json.h"
#include "framework/core/MapValue.h"
#include "framework/resources/TextResources.h"
#include "ui/map/MapViewForTwoD.h"

namespace {

/// Calls the action for each member with this key, at any depth.
template <class Action>
void ForEachMember(const AnyValue& value, const std::string& key, const Action& action) {
  if (const auto* list = value.As<AnyValue::List>()) {
    for (const AnyValue& item : *list) ForEachMember(item, key, action);
  } else if (const auto* map = value.As<AnyValue::Map>()) {
    for (const auto& [name, member] : *map) {
      // A matching member isn't searched further, so a list nested under the same key isn't
      // visited separately.
      name == key ? action(member) : ForEachMember(member, key, action);
    }
  }
}

AnyValue ReadTemplate(const std::string& path) {
  const auto text = TextResources::Load(path);
  // A missing text gives an empty value, in which no member is found.
  return text ? ParseJson(*text) : AnyValue();
}

size_t CountPlaces(const AnyValue& painting, const std::string& key) {
  size_t count = 0;
  ForEachMember(painting, key, [&](const AnyValue& places) {
    // Each section can have its own list: lists of 5 and 4 places give 9.
    if (const auto* list = places.As<AnyValue::List>()) count += list->size();
  });
  return count;
}

}  // namespace

std::optional<RoadPlaces> RoadPlaces::OfWorld(int number) {
  std::string name;
  ForEachMember(ReadTemplate("Data/scenes/2DMapScene"), "WorldViewPaths", [&](const AnyValue& paths) {
    if (const auto* map = paths.As<AnyValue::Map>())
      name = TextIn(*map, MapViewForTwoD::WORLD + std::to_string(number));
  });
  // The name also stays empty if the scene's data can't be loaded.
  if (name.empty()) return std::nullopt;
  const AnyValue painting = ReadTemplate("Data/templates/" + name);
  return RoadPlaces{CountPlaces(painting, "NodePlacementTransforms"),
                    CountPlaces(painting, "ShopNodePlacementTransforms")};
}
