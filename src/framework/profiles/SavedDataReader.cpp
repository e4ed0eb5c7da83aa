/*
 * Accepts numbers that were stored as text, logs every problem while keeping the first, and has
 * `UnknownMembers` keep members that the object doesn't know.
 */
#include "framework/profiles/SavedDataReader.h"

#include <charconv>

#include "framework/core/Log.h"
#include "framework/core/UnknownMembers.h"

namespace {
const Logger logger("SavedData");
}

void SavedDataReader::Report(std::string_view problem) {
  if (_problem.empty()) _problem = problem;
  logger.Error("{}", problem);
}

template <class T>
void SavedDataReader::VisitNumber(T& value) {
  if (const auto* text = Here().As<std::string>()) {
    T number = 0;
    const char* end = text->data() + text->size();
    const auto read = std::from_chars(text->data(), end, number);
    // The whole text must be a number that fits: "12" is accepted, while "12a", or "3000000000"
    // for 32 bits, goes to the lenient reader.
    if (read.ec == std::errc() && read.ptr == end) {
      value = number;
      return;
    }
  }
  LenientReader::Visit(value);
}

void SavedDataReader::Visit(int32_t& value) {
  VisitNumber(value);
}

void SavedDataReader::Visit(int64_t& value) {
  VisitNumber(value);
}

void SavedDataReader::FoundUnknown(Describable& object, AnyValue::Map members) {
  UnknownMembers::Keep(object, std::move(members));
}
