/*
 * Converts the social network's answer into a flat map of texts and merges such maps from three
 * copies of the player's document. SyncData replaces the whole map, while Merge and HasSameValues
 * go through the requested fields only. The short name takes a separate way out, through
 * SyncData's second parameter.
 */
#include "meta/player/FacebookExtendedData.h"

#include <spdlog/fmt/ranges.h>

#include "framework/core/Json.h"
#include "framework/core/Log.h"
#include "framework/profiles/MergeUtils.h"

namespace {

const Logger logger("FacebookExtendedData");

// Strings are returned as they are, without the quotes that JSON would put around them; other
// values, such as numbers, become JSON text.
std::string ToText(const AnyValue& value) {
  if (value.IsNone()) return "";
  const std::string* text = value.As<std::string>();
  return text ? *text : WriteJson(value);
}

}  // namespace

std::vector<std::string> FacebookExtendedData::GetAllRequestFields() {
  return {Id, Name, ShortName, Email, Birthday, First, Gender, Last, Locale, Timezone};
}

std::string FacebookExtendedData::GetRequestFieldString() {
  return fmt::format("{}", fmt::join(GetAllRequestFields(), ","));
}

void FacebookExtendedData::SyncData(const AnyValue::Map& answer,
                                    std::optional<std::string>& facebookShortName) {
  // Built from scratch, so a field that is absent from this answer doesn't survive from an earlier
  // one.
  OrderedMap<std::string, std::string> data;
  for (const auto& [field, value] : answer) {
    const std::string text = ToText(value);
    if (field == ShortName) {
      facebookShortName = text;
      // The empty entry still shows that the field was in the answer.
      data.Set(field, "");
      continue;
    }
    // The profile's address is derived here, so it exists only if the answer had an id.
    if (field == Id) data.Set(Url, ProfileHost + text);
    data.Set(field, text);
  }
  // Only logs the names of the fields, since the values are personal data.
  logger.Debug("The social profile has: {}", fmt::join(data.Keys(), ", "));
  Data = std::move(data);
}

void FacebookExtendedData::Merge(const FacebookExtendedData& local, const FacebookExtendedData& cache,
                                 const FacebookExtendedData& remote) {
  OrderedMap<std::string, std::string> merged;
  for (const std::string& field : GetAllRequestFields()) {
    const auto told = [&field](const FacebookExtendedData& side) {
      const std::string text = side.GetField(field);
      // An empty text counts as no value, the same as a missing field, so the merge sees both
      // alike.
      return text.empty() ? std::nullopt : std::optional(text);
    };
    if (auto text = MergeUtils::MergeValue(told(local), told(cache), told(remote))) merged.Set(field, *text);
  }
  Data = std::move(merged);
}

bool FacebookExtendedData::HasSameValues(const FacebookExtendedData& other) const {
  const auto fields = GetAllRequestFields();
  return std::all_of(fields.begin(), fields.end(), [&](const std::string& field) {
    // GetField returns an empty text for a missing field too, so presence is compared separately
    // to tell the two apart.
    return Data.Contains(field) == other.Data.Contains(field) && GetField(field) == other.GetField(field);
  });
}

void FacebookExtendedData::Describe(Fields& fields) {
  fields("Data", Data);
}
