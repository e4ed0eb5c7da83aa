#pragma once

#include <atomic>

#include "framework/storage/IDataStoreAccess.h"
#include "framework/storage/MemoryDataStore.h"

/// A store that is saved as a single JSON object. Reads its file once, on creation.
class JsonDataStore : public MemoryDataStore, public ILocalDataStore {
 public:
  /// While true, changes don't trigger a write.
  std::atomic<bool> IsSavingDisabled = false;

  /// If storage is null, the store is kept in memory only.
  explicit JsonDataStore(std::shared_ptr<IDataStoreAccess> storage);
  ~JsonDataStore() override;

  void Set(const std::string& key, const std::string& value) override;
  std::optional<Bytes> ToBytes() override;
  void FromBytes(const std::optional<Bytes>& bytes) override;
  void Save();
  std::string LastSeenError() const override;
  void SetLastSeenError(const std::string& error) override;

 protected:
  /// Disconnects the storage. Must be called by the destructor of each class that overrides `ToBytes`.
  void Detach();
  std::optional<Bytes> Write(const Texts& data);

  std::shared_ptr<IDataStoreAccess> Storage;

 private:
  bool Read(const Bytes& bytes);
  void Load();
};
