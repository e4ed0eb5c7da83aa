#include "framework/core/JsonPatch.h"

#include <nlohmann/json.hpp>

#include "framework/core/Json.h"

namespace {

// Keeps the order of the members, which the player's maps rely on.
using Json = nlohmann::ordered_json;

template <class Work>
std::string Try(const Work& work) {
  try {
    return work().dump();
  } catch (const Json::exception& error) {
    throw JsonError(error.what());
  }
}

}  // namespace

std::string JsonPatch::Make(std::string_view from, std::string_view to) {
  return Try([&] { return Json::diff(Json::parse(from), Json::parse(to)); });
}

std::string JsonPatch::Apply(std::string_view text, std::string_view patch) {
  return Try([&] { return Json::parse(text).patch(Json::parse(patch)); });
}
