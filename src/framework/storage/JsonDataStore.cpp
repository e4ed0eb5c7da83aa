/*
 * Fills the in-memory texts from a storage layer and turns them back into bytes for it. The
 * constructor loads once and then connects the store; afterwards each Set flags the storage, and
 * ToBytes supplies the content to write. The bytes are one JSON object in UTF-16. Errors in either
 * direction become the storage's last error.
 */
#include "framework/storage/JsonDataStore.h"

#include "framework/profiles/JsonHelper.h"
#include "framework/storage/Utf16.h"

namespace {
const Logger logger("JsonDataStore");
}

JsonDataStore::JsonDataStore(std::shared_ptr<IDataStoreAccess> storage) : Storage(std::move(storage)) {
  if (!Storage) return;
  Load();
  // Connected only after loading, so the storage can't ask for the bytes of a store that isn't
  // filled yet.
  Storage->SetLocal(this);
}

JsonDataStore::~JsonDataStore() {
  // An override of ToBytes in a derived class is already gone here, so such a class has to detach
  // earlier. Detaching twice only passes null again.
  Detach();
}

void JsonDataStore::Detach() {
  if (Storage) Storage->SetLocal(nullptr);
}

void JsonDataStore::Load() {
  const std::optional<Bytes> bytes = Storage->ReadData();
  // No bytes and no error means there was nothing to load. No bytes with an error skips the backup
  // and goes on to KeepUnreadable.
  if (bytes ? Read(*bytes) : Storage->LastSeenError().empty()) return;
  // If the file was readable but isn't a valid store, the backup may still be valid.
  const std::optional<Bytes> backup = bytes ? Storage->ReadBackup() : std::nullopt;
  if (!backup || !Read(*backup)) Storage->KeepUnreadable();
}

void JsonDataStore::Set(const std::string& key, const std::string& value) {
  logger.Debug("set key={0}", key);
  MemoryDataStore::Set(key, value);
  Save();
}

void JsonDataStore::Save() {
  if (Storage && !IsSavingDisabled) Storage->FlagReadyToWrite();
}

std::optional<Bytes> JsonDataStore::ToBytes() {
  // Serializes a copy, so that the main thread isn't blocked meanwhile.
  return Write([this] {
    std::lock_guard lock(DataLock);
    return MemoryData;
  }());
}

std::optional<Bytes> JsonDataStore::Write(const Texts& data) {
  try {
    std::string text = "{";
    for (const auto& [key, value] : data) {
      // Only the opening brace has a size of 1, so the first entry gets no comma.
      if (text.size() > 1) text += ',';
      // Appended without another copy, since values can have several megabytes.
      text += WriteJson(key) + ':';
      text += WriteJson(*value);
    }
    text += '}';
    return Utf16FromText(text);
  } catch (const std::exception& error) {
    SetLastSeenError(error.what());
    logger.Error("{}", error.what());
    return std::nullopt;
  }
}

void JsonDataStore::FromBytes(const std::optional<Bytes>& bytes) {
  // Null leaves the current content as it is.
  if (bytes) Read(*bytes);
}

bool JsonDataStore::Read(const Bytes& bytes) {
  try {
    const std::string text = TextFromUtf16(bytes);
    // Empty text counts as invalid, so Load then tries the backup.
    const auto data = text.empty() ? nullptr : ReadProfile<OrderedMap<std::string, std::string>>(text, {});
    if (data) {
      std::lock_guard lock(DataLock);
      // Replaced only after parsing has succeeded, so invalid bytes leave the old content. The
      // lock covers clearing and refilling, so no reader sees a half-filled store.
      MemoryData.Clear();
      for (auto& [key, value] : *data) MemoryData.Set(key, MakeText(std::move(value)));
      return true;
    }
    if (LastSeenError().empty()) SetLastSeenError("Data Store failed to deserialize");
  } catch (const std::exception& error) {
    SetLastSeenError(error.what());
  }
  logger.Error("{}", LastSeenError());
  return false;
}

std::string JsonDataStore::LastSeenError() const {
  return Storage ? Storage->LastSeenError() : std::string();
}

void JsonDataStore::SetLastSeenError(const std::string& error) {
  if (Storage) Storage->SetLastSeenError(error);
}
