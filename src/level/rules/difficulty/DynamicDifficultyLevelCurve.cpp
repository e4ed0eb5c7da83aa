/*
 * Stores a curve of adjustment strengths over the progress of a level and reads values between its
 * points. Edits go through a search for a nearly equal key, so rounding errors don't create double
 * points. VisitField converts the keys to text and back, since JSON object keys are strings.
 */
#include "level/rules/difficulty/DynamicDifficultyLevelCurve.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "framework/core/Log.h"

const Logger logger("DynamicDifficultyLevelCurve");

static constexpr float SamePoint = 0.0001f;

void CurvePointMap::AddOrModifyPoint(float fraction, float value) {
  const float similar = SearchForSimilarKey(fraction, SamePoint);
  // A fraction of 0.30001 changes an existing point at 0.3, whose key is kept. The -1 for "not
  // found" can't be confused with a fraction from 0 to 1.
  Set(similar < 0 ? fraction : similar, value);
}

float CurvePointMap::SearchForSimilarKey(float fraction, float tolerance) const {
  if (Contains(fraction)) return fraction;
  for (const auto& [key, value] : *this) {
    if (std::fabs(key - fraction) < tolerance) return key;
  }
  return -1;
}

bool CurvePointMap::RemovePoint(float fraction) {
  const float similar = SearchForSimilarKey(fraction, SamePoint);
  return similar >= 0 && Remove(similar);
}

// Uses to_chars and from_chars, because streams and std::to_string depend on the locale.
void VisitField(Fields& fields, CurvePointMap& points) {
  OrderedMap<std::string, float> texts;
  if (!fields.IsReading()) {
    for (const auto& [fraction, value] : points) {
      char text[32];
      // Without a precision, to_chars writes the shortest text that reads back as the same float,
      // which fits easily into the buffer.
      const auto written = std::to_chars(text, text + sizeof text, fraction);
      texts.Set(std::string(text, written.ptr), value);
    }
  }
  fields.Visit(texts);
  if (!fields.IsReading()) return;
  points.Clear();
  for (const auto& [text, value] : texts) {
    float fraction = 0;
    const char* end = text.data() + text.size();
    const auto read = std::from_chars(text.data(), end, fraction);
    // The whole text must be a number: "0.5x" stops before the end and is skipped with a warning.
    if (read.ec == std::errc() && read.ptr == end) {
      points.Set(fraction, value);
    } else {
      logger.Warn("A point of a curve has no number: \"{}\"", text);
    }
  }
}

CurvePointMap DynamicDifficultyLevelCurve::DefaultCurve() {
  return {{0.0f, 25.0f}, {0.1f, 25.0f}, {0.3f, 0.0f}, {0.7f, 0.0f}, {0.9f, 30.0f}, {1.0f, 30.0f}};
}

float DynamicDifficultyLevelCurve::GetCurveValueForProgressFraction(float progress) const {
  if (const float* value = CurvePointMap.Find(progress)) return *value;
  if (progress <= 0) return CurvePointMap.Get(0.0f);
  if (progress >= 1) return CurvePointMap.Get(1.0f);
  const std::pair<const float, float>* lower = nullptr;
  const std::pair<const float, float>* upper = nullptr;
  // Looks through all points for the nearest neighbour on either side, so their order in the map
  // doesn't matter.
  for (const auto& point : CurvePointMap) {
    if (point.first <= progress && (!lower || point.first > lower->first)) lower = &point;
    if (point.first >= progress && (!upper || point.first < upper->first)) upper = &point;
  }
  if (!lower) return upper ? upper->second : 0.0f;
  if (!upper || std::fabs(upper->first - lower->first) < 0.00001f) return lower->second;
  // With the default curve, a progress of 0.2 lies halfway between 0.1 and 0.3, so 25 and 0 give
  // 12.5.
  const float t = (progress - lower->first) / (upper->first - lower->first);
  return (1 - t) * lower->second + t * upper->second;
}

std::vector<float> DynamicDifficultyLevelCurve::GetAllProgressFractionsInOrder() const {
  std::vector<float> fractions = CurvePointMap.Keys();
  std::ranges::sort(fractions);
  return fractions;
}
