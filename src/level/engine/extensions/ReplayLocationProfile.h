#pragma once

#include <string>

#include "framework/core/Fields.h"

class LevelProfile;
class ILevelSessionAccessor;

/// Level and versions of a recorded play.
class ReplayLocationProfile : public Describable {
 public:
  /// session and profile may be null. Sets the values known to the level engine; higher layers add the
  /// level's number, map position and version.
  static ReplayLocationProfile Create(const ILevelSessionAccessor* session, const LevelProfile* profile,
                                      const std::string& deviceVersion);
  void Describe(Fields& fields) override;
  /// Copies everything except the device's version.
  ReplayLocationProfile Copy() const;
  std::string ToString() const;

  std::string LevelNumber, Location, UniqueId;
  std::string LevelVersion, FileVersion, DeviceVersion;
  std::string PlaythroughId;
  std::string ErrorType, ErrorStack;
  std::string OptionalConnectedPlaythroughData;
};
