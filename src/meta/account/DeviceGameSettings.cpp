#include "meta/account/DeviceGameSettings.h"

#include "framework/profiles/JsonHelper.h"
#include "framework/storage/IDataStore.h"

DeviceGameSettings::DeviceGameSettings(IDataStore& store) : _store(store) {
  if (_store.Contains(Key)) JsonHelper::DeserializeObject(_store.Get(Key, ""), *this);
}

void DeviceGameSettings::Describe(Fields& fields) {
  fields("MusicSetting", MusicSetting);
  fields("SfxSetting", SfxSetting);
  fields("LastClientTimeSeen", LastClientTimeSeen);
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

void DeviceGameSettings::Save() {
  _store.SetPending(Key, std::make_shared<DeviceGameSettings>(*this), false);
}
