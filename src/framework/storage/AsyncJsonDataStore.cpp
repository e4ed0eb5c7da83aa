#include "framework/storage/AsyncJsonDataStore.h"

#include "framework/profiles/JsonHelper.h"

namespace {
const Logger logger("AsyncJsonDataStore");
}

void AsyncJsonDataStore::DropPending(const std::string& key) {
  std::lock_guard lock(DataLock);
  _pendingChanges.Remove(key);
}

// Drops a pending object of this key, which would otherwise replace the new value when the store is written.
void AsyncJsonDataStore::Set(const std::string& key, const std::string& value) {
  DropPending(key);
  JsonDataStore::Set(key, value);
}

void AsyncJsonDataStore::Remove(const std::string& key) {
  DropPending(key);
  JsonDataStore::Remove(key);
}

void AsyncJsonDataStore::SetPending(
    const OrderedMap<std::string, std::shared_ptr<const Describable>>& objects, bool immediate) {
  Texts texts;
  for (const auto& [key, object] : objects) {
    logger.Debug("{0} key={1}", immediate ? "set" : "pending", key);
    // Null is stored as "null" and read back as null.
    if (immediate || !object)
      texts.Set(key, MakeText(object ? JsonHelper::SerializeObject(*object) : "null"));
  }
  {
    std::lock_guard lock(DataLock);
    for (const auto& [key, object] : objects) {
      if (const auto text = texts.Get(key)) {
        MemoryData.Set(key, text);
        _pendingChanges.Remove(key);
      } else {
        _pendingChanges.Set(key, object);
      }
    }
  }
  Save();
}

std::optional<Bytes> AsyncJsonDataStore::ToBytes() {
  // Copies everything at once, so that the file has the state of this moment even if values change during
  // serialization.
  decltype(_pendingChanges) pending;
  decltype(MemoryData) data;
  {
    std::lock_guard lock(DataLock);
    pending = _pendingChanges;
    data = MemoryData;
  }
  for (const auto& [key, object] : pending) {
    try {
      data.Set(key, MakeText(JsonHelper::SerializeObject(*object)));
      std::lock_guard lock(DataLock);
      // Keeps the newer value if the object was replaced or removed meanwhile.
      if (_pendingChanges.Get(key) != object) continue;
      MemoryData.Set(key, data.At(key));
      _pendingChanges.Remove(key);
    } catch (const std::exception& error) {
      SetLastSeenError(error.what());
      logger.Error("{}: {}", key, error.what());
    }
  }
  return Write(data);
}
