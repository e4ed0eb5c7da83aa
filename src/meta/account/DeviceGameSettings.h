#pragma once

#include <optional>

#include "framework/core/Fields.h"

class IDataStore;

/// Settings of this device, independent of the player. Owned by the application context.
class DeviceGameSettings : public Describable {
 public:
  static constexpr const char* Key = "DeviceGameSettings";

  /// Empty until the player changes them; the default is on.
  std::optional<bool> MusicSetting, SfxSetting;
  /// Device time in milliseconds when the game was last started, paused, resumed or quit.
  int64_t LastClientTimeSeen = 0;
  /// Last known difference between the server's clock and the device's. Used until the server responds, so
  /// that a fast device clock doesn't restore lives early.
  std::optional<int64_t> ServerTimeOffset;

  /// store must outlive this object.
  explicit DeviceGameSettings(IDataStore& store);
  void Describe(Fields& fields) override;

  bool LoadPlayerMusicSetting() const { return MusicSetting.value_or(true); }
  bool LoadPlayerSFXSetting() const { return SfxSetting.value_or(true); }
  void SavePlayerMusicSetting(bool musicIsOn);
  void SavePlayerSFXSetting(bool sfxIsOn);
  void SaveLastClientTimeSeen(int64_t time);
  /// Ignores small changes caused by the duration of requests.
  void SaveServerTimeOffset(int64_t offset);

 private:
  void Save();

  IDataStore& _store;
};
