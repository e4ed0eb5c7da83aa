/*
 * Keeps device settings in the store under one key: the constructor reads them and applies the
 * clock offset, and the setters queue a new copy.
 */
#include "meta/account/DeviceGameSettings.h"

#include <cmath>

#include "framework/profiles/JsonHelper.h"
#include "framework/storage/IDataStore.h"
#include "framework/values/Clock.h"

DeviceGameSettings::DeviceGameSettings(IDataStore& store) : _store(store) {
  if (_store.Contains(Key)) JsonHelper::DeserializeObject(_store.Get(Key, ""), *this);
  Clock::Offset = ServerTimeOffset.value_or(0);
}

void DeviceGameSettings::Describe(Fields& fields) {
  fields("MusicSetting", MusicSetting);
  fields("SfxSetting", SfxSetting);
  fields("LastClientTimeSeen", LastClientTimeSeen);
  fields("ServerTimeOffset", ServerTimeOffset);
}

void DeviceGameSettings::SavePlayerMusicSetting(bool musicIsOn) {
  MusicSetting = musicIsOn;
  Save();
}

void DeviceGameSettings::SavePlayerSFXSetting(bool sfxIsOn) {
  SfxSetting = sfxIsOn;
  Save();
}

void DeviceGameSettings::SaveLastClientTimeSeen(int64_t time) {
  LastClientTimeSeen = time;
  Save();
}

void DeviceGameSettings::SaveServerTimeOffset(int64_t offset) {
  constexpr int64_t littleDifference = 2000;
  // Measured against the stored offset, so small steps add up: with 5000 stored, 6500 is ignored,
  // but 7001 is saved.
  if (std::abs(offset - ServerTimeOffset.value_or(0)) <= littleDifference) return;
  ServerTimeOffset = offset;
  Save();
}

void DeviceGameSettings::Save() {
  // A copy is queued, so later changes to this object don't affect it.
  _store.SetPending(Key, std::make_shared<DeviceGameSettings>(*this), false);
}
