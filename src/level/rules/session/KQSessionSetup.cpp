/*
 * Adds the push flag to the serialization, comparison and display name of a session setup.
 */
#include "level/rules/session/KQSessionSetup.h"

void KQSessionSetup::Describe(Fields& fields) {
  SessionSetup::Describe(fields);
  fields("IsPushEnabled", IsPushEnabled);
}

bool KQSessionSetup::Equals(const SessionSetup& other) const {
  const auto* setup = dynamic_cast<const KQSessionSetup*>(&other);
  return setup && SessionSetup::Equals(other) && setup->IsPushEnabled == IsPushEnabled;
}

// Turns an id into a title. If the base name is "profile_level_my-mode" and push is off, the
// prefix is cut, the hyphen becomes a space and the result is "My Mode: Normal".
std::string KQSessionSetup::GetDisplayName() const {
  constexpr std::string_view prefix = "profile_level_";
  std::string name = SessionSetup::GetDisplayName() + (IsPushEnabled ? ": Push" : ": Normal");
  for (size_t at = name.find(prefix); at != std::string::npos; at = name.find(prefix))
    name.erase(at, prefix.size());
  bool isWordStart = true;
  for (char& sign : name) {
    if (sign == '-') sign = ' ';
    if (isWordStart && sign >= 'a' && sign <= 'z') sign = static_cast<char>(sign - 'a' + 'A');
    isWordStart = sign == ' ';
  }
  return name;
}
