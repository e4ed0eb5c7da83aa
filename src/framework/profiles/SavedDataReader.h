#pragma once

#include "framework/core/LenientReader.h"
#include "framework/profiles/ProfileParser.h"

/// Reads the player's stored data. Unreadable members are logged and handled as in `LenientReader`. Unknown
/// members of newer versions are kept with their object.
class SavedDataReader : public LenientReader<ProfileReader> {
 public:
  using LenientReader::LenientReader;
  /// The first member that couldn't be read, and why; empty if all could.
  const std::string& Problem() const { return _problem; }

  using LenientReader::Visit;
  void Visit(int32_t& value) override;
  void Visit(int64_t& value) override;

 private:
  /// Also accepts numbers stored as text.
  template <class T>
  void VisitNumber(T& value);
  void Report(std::string_view problem) override;
  void FoundUnknown(Describable& object, AnyValue::Map members) override;

  std::string _problem;
};
