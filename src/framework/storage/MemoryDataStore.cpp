/*
 * Reads and changes one map of texts, with each method holding the same lock for its whole call.
 */
#include "framework/storage/MemoryDataStore.h"

std::string MemoryDataStore::Get(const std::string& key, const std::string& defaultValue) const {
  std::lock_guard lock(DataLock);
  const auto value = MemoryData.Get(key);
  // Tests the pointer, not the text, so a stored empty text is returned instead of the default.
  return value ? *value : defaultValue;
}

void MemoryDataStore::Set(const std::string& key, const std::string& value) {
  std::lock_guard lock(DataLock);
  MemoryData.Set(key, MakeText(value));
}

void MemoryDataStore::Remove(const std::string& key) {
  std::lock_guard lock(DataLock);
  MemoryData.Remove(key);
}

bool MemoryDataStore::Contains(const std::string& key) const {
  std::lock_guard lock(DataLock);
  return MemoryData.Contains(key);
}
