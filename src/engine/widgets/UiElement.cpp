/*
 * Passes the fields of elements and groups by name to a `Fields` object.
 */
#include "engine/widgets/UiElement.h"

void UiElement::Describe(Fields& fields) {
  fields("Color", Color);
  fields("TakesTouches", TakesTouches);
}

void UiGroup::Describe(Fields& fields) {
  fields("Alpha", Alpha);
  fields("TakesTouches", TakesTouches);
}
