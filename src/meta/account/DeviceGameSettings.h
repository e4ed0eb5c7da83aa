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

  /// The store must outlive it.
  explicit DeviceGameSettings(IDataStore& store);
  void Describe(Fields& fields) override;

  bool LoadPlayerMusicSetting() const { return MusicSetting.value_or(true); }
  bool LoadPlayerSFXSetting() const { return SfxSetting.value_or(true); }
  void SavePlayerMusicSetting(bool musicIsOn);
  void SavePlayerSFXSetting(bool sfxIsOn);
  void SaveLastClientTimeSeen(int64_t time);

 private:
  void Save();

  IDataStore& _store;
};
