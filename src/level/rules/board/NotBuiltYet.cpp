/*
 * Lets ids outside the ElementIds list pass and throws a runtime_error naming a listed one.
 */
#include "level/rules/board/NotBuiltYet.h"

void NotBuiltYet::RefuseElement(std::string_view elementId) {
  if (std::ranges::find(ElementIds, elementId) == std::end(ElementIds)) return;
  throw std::runtime_error(
      fmt::format("the level needs the element \"{}\", which is not built yet", elementId));
}
