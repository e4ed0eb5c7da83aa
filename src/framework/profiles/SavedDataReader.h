#pragma once

#include "framework/core/ForgivingReader.h"
#include "framework/profiles/ProfileParser.h"

/// Reads what is kept for the player. A member that can't be read keeps the value that it was made with, and
/// the log says which; all others are read. What only a newer version knows stays with its object.
class SavedDataReader : public ForgivingReader<ProfileReader> {
 public:
  using ForgivingReader::ForgivingReader;
  /// The first member that couldn't be read, and why; empty if all could.
  const std::string& Problem() const { return _problem; }

  using ForgivingReader::Visit;
  void Visit(int32_t& value) override;
  void Visit(int64_t& value) override;

 private:
  /// Takes a text that holds the number, too.
  template <class T>
  void VisitNumber(T& value);
  void Report(std::string_view problem) override;
  void FoundUnknown(Describable& object, AnyValue::Map members) override;

  std::string _problem;
};
