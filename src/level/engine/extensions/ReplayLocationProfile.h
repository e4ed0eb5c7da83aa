#pragma once

#include <string>

#include "framework/core/Fields.h"

class LevelProfile;
class ILevelSessionAccessor;

/// Where a recorded play happened, and with which versions.
class ReplayLocationProfile : public Describable {
 public:
  /// Both may be none. Fills what the level engine knows; the number, place and version of the level on the
  /// map are added by whoever knows the map.
  static ReplayLocationProfile Create(const ILevelSessionAccessor* session, const LevelProfile* profile,
                                      const std::string& deviceVersion);
  void Describe(Fields& fields) override;
  /// Without the device's version.
  ReplayLocationProfile Copy() const;
  std::string ToString() const;

  std::string LevelNumber, Location, UniqueId;
  std::string LevelVersion, FileVersion, DeviceVersion;
  std::string PlaythroughId;
  std::string ErrorType, ErrorStack;
  std::string OptionalConnectedPlaythroughData;
};
