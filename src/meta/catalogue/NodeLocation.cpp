/*
 * Converts addresses of nodes and levels to text and back, and sorts nodes. A level's text is its
 * node's text plus one more number, so parsing a level removes the last part and leaves the rest
 * to the node's constructor.
 */
#include "meta/catalogue/NodeLocation.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "framework/core/Text.h"
#include "meta/catalogue/NodeProfile.h"

namespace {

// The whole text must be a number that fits an int: "12" is accepted, while "", "12a" and
// "99999999999" throw.
int ToNumber(const std::string& text) {
  int number = 0;
  const char* end = text.data() + text.size();
  const auto [stop, error] = std::from_chars(text.data(), end, number);
  if (error != std::errc() || stop != end) {
    throw std::invalid_argument("'" + text + "' is no number of a location");
  }
  return number;
}

int CompareIgnoringCase(const std::string& one, const std::string& two) {
  const auto upper = [](unsigned char c) { return c >= 'a' && c <= 'z' ? c - 32 : c; };
  for (size_t i = 0; i < std::min(one.size(), two.size()); ++i) {
    if (const int difference = upper(one[i]) - upper(two[i])) return difference;
  }
  // If one text begins with the other, the shorter one comes first.
  return one.size() < two.size() ? -1 : one.size() > two.size();
}

}  // namespace

NodeLocation::NodeLocation(const NodeProfile* node) {
  if (!node) return;
  Universe = node->AssociatedUniverseId;
  World = node->AssociatedWorldId;
  Path = node->Path;
  Node = node->NumberId;
}

// Three parts mean the main path, four a named one: "main_2_shop_1" is node 1 on the path "shop"
// of world 2. Names must not contain an underscore, because it would add a part.
NodeLocation::NodeLocation(const std::string& exported) {
  const std::vector<std::string> parts = Split(exported, '_');
  if (parts.size() != 3 && parts.size() != 4) return;
  World = ToNumber(parts[1]);
  Node = ToNumber(parts.back());
  Universe = parts[0];
  if (parts.size() == 4) Path = parts[2];
}

std::string NodeLocation::Export() const {
  return Universe + "_" + std::to_string(World) + "_" + (Path.empty() ? "" : Path + "_") +
         std::to_string(Node);
}

void NodeLocation::Describe(Fields& fields) {
  fields("Level", Node);
  fields("World", World);
  fields("Universe", Universe);
  fields("Path", Path);
}

// Can return 0 for locations that `==` considers different, such as those in "Main" and "main".
int NodeLocation::CompareTo(const NodeLocation& other) const {
  if (const int order = CompareIgnoringCase(Universe, other.Universe)) return order;
  if (World != other.World) return World < other.World ? -1 : 1;
  // The main path is sorted first, because its name is empty.
  if (const int order = CompareIgnoringCase(Path, other.Path)) return order;
  return Node < other.Node ? -1 : Node > other.Node;
}

LevelLocation::LevelLocation(const NodeProfile* node, const std::string& uniqueId)
    : NodeLocation(node), LocationIndexInNode(node ? node->GetLevelLocationIndexInNode(uniqueId) : 0) {}

// "main_3_12_1" becomes index 1 and the node "main_3_12".
LevelLocation::LevelLocation(const std::string& exported) {
  const size_t last = exported.rfind('_');
  if (last == std::string::npos) return;
  LocationIndexInNode = ToNumber(exported.substr(last + 1));
  NodeLocation = ::NodeLocation(exported.substr(0, last));
}

std::string LevelLocation::Export() const {
  return NodeLocation.Export() + "_" + std::to_string(LocationIndexInNode);
}
