#pragma once

#include <optional>

#include "framework/core/Fields.h"

class IDataStore;

/// What is set on this device and stays there, whoever plays. Owned by the application context.
class DeviceGameSettings : public Describable {
 public:
  static constexpr const char* Key = "DeviceGameSettings";

  /// None until the player changes it: on.
  std::optional<bool> MusicSetting, SfxSetting;
  /// When the game last went to the background, in the device's time.
  int64_t LastClientTimeSeen = 0;
  /// How far the server's clock was from the device's when it was last heard: until it is heard again, a
  /// device that is ahead doesn't bring lives back early.
  std::optional<int64_t> ServerTimeOffset;

  /// The store must outlive it.
  explicit DeviceGameSettings(IDataStore& store);
  void Describe(Fields& fields) override;

  bool LoadPlayerMusicSetting() const { return MusicSetting.value_or(true); }
  bool LoadPlayerSFXSetting() const { return SfxSetting.value_or(true); }
  void SavePlayerMusicSetting(bool musicIsOn);
  void SavePlayerSFXSetting(bool sfxIsOn);
  void SaveLastClientTimeSeen(int64_t time);
  /// Leaves out what is only the time that answers take.
  void SaveServerTimeOffset(int64_t offset);

 private:
  void Save();

  IDataStore& _store;
};
