#include "framework/storage/AsyncJsonDataStore.h"

#include "framework/profiles/JsonHelper.h"

namespace {
const Logger _log("AsyncJsonDataStore");
}

void AsyncJsonDataStore::DropPending(const std::string& key) {
  std::lock_guard lock(DataLock);
  _pendingChanges.Remove(key);
}

// An older pending object must not come back over what is set or removed now.
void AsyncJsonDataStore::Set(const std::string& key, const std::string& value) {
  DropPending(key);
  JsonDataStore::Set(key, value);
}

void AsyncJsonDataStore::Remove(const std::string& key) {
  DropPending(key);
  JsonDataStore::Remove(key);
}

void AsyncJsonDataStore::SetPending(const std::string& key, std::shared_ptr<const Describable> object,
                                    bool immediate) {
  // No object is stored as such, and read back as none.
  if (immediate || !object) {
    Set(key, object ? JsonHelper::SerializeObject(*object) : "null");
    return;
  }
  _log.Debug("pending key={0}", key);
  {
    std::lock_guard lock(DataLock);
    _pendingChanges.Set(key, std::move(object));
  }
  Save();
}

std::optional<Bytes> AsyncJsonDataStore::ToBytes() {
  auto pending = [this] {
    std::lock_guard lock(DataLock);
    return _pendingChanges;
  }();
  for (const auto& [key, object] : pending) {
    try {
      std::string text = JsonHelper::SerializeObject(*object);
      std::lock_guard lock(DataLock);
      // Unless it was replaced or dropped meanwhile. One that fails stays pending.
      if (_pendingChanges.Get(key) != object) continue;
      MemoryData.Set(key, std::move(text));
      _pendingChanges.Remove(key);
    } catch (const std::exception& error) {
      SetLastSeenError(error.what());
      _log.Error("{}: {}", key, error.what());
    }
  }
  return JsonDataStore::ToBytes();
}
