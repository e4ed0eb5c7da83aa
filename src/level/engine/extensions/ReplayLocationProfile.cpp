/*
 * Gathers the data that identifies a play, as plain strings. A value whose source is missing stays
 * empty, so a location can be created without a level or a session and completed later through its
 * public fields.
 */
#include "level/engine/extensions/ReplayLocationProfile.h"

#include "level/engine/profiles/LevelProfile.h"
#include "level/engine/session/ILevelSessionAccessor.h"

ReplayLocationProfile ReplayLocationProfile::Create(const ILevelSessionAccessor* session,
                                                    const LevelProfile* profile,
                                                    const std::string& deviceVersion) {
  ReplayLocationProfile location;
  location.DeviceVersion = deviceVersion;
  if (profile) {
    location.UniqueId = profile->UniqueIdentifier;
    location.FileVersion = profile->Version.ToString();
  }
  // The seed in decimal serves as the id of the play: seed 345 gives "345".
  if (session) location.PlaythroughId = std::to_string(session->GetSeed());
  return location;
}

void ReplayLocationProfile::Describe(Fields& fields) {
  fields("LevelNumber", LevelNumber);
  fields("Location", Location);
  fields("UniqueId", UniqueId);
  fields("LevelVersion", LevelVersion);
  fields("FileVersion", FileVersion);
  fields("DeviceVersion", DeviceVersion);
  fields("PlaythroughId", PlaythroughId);
  fields("ErrorType", ErrorType);
  fields("ErrorStack", ErrorStack);
  fields("OptionalConnectedPlaythroughData", OptionalConnectedPlaythroughData);
}

ReplayLocationProfile ReplayLocationProfile::Copy() const {
  ReplayLocationProfile copy = *this;
  copy.DeviceVersion.clear();
  return copy;
}

// With level number "12", playthrough "345" and error type "Timeout" the result is
// "12(Playthrough: 345) (Timeout)". The last part is left out if there is no error type.
std::string ReplayLocationProfile::ToString() const {
  std::string text = LevelNumber + "(Playthrough: " + PlaythroughId + ")";
  if (!ErrorType.empty()) text += " (" + ErrorType + ")";
  return text;
}
