#pragma once

#include <atomic>

#include "framework/storage/IDataStoreAccess.h"
#include "framework/storage/MemoryDataStore.h"

/// A store that its access layers keep as one JSON object. Reads its file once, when it is made.
class JsonDataStore : public MemoryDataStore, public ILocalDataStore {
 public:
  /// Holds back writes while the owner still loads or migrates.
  std::atomic<bool> IsSavingDisabled = false;

  /// Without storage it touches no file.
  explicit JsonDataStore(std::shared_ptr<IDataStoreAccess> storage);
  ~JsonDataStore() override;

  void Set(const std::string& key, const std::string& value) override;
  std::optional<Bytes> ToBytes() override;
  void FromBytes(const std::optional<Bytes>& bytes) override;
  void Save();
  std::string LastSeenError() const override;
  void SetLastSeenError(const std::string& error) override;

 protected:
  /// Lets the storage forget this store; each class that overrides `ToBytes` does so before it goes.
  void Detach();
  std::optional<Bytes> Write(const Texts& data);

  std::shared_ptr<IDataStoreAccess> Storage;

 private:
  bool Read(const Bytes& bytes);
  void Load();
};
