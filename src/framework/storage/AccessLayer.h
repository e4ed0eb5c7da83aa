#pragma once

#include "framework/storage/IDataStoreAccess.h"

/// Base of layers that delegate to the next one.
class AccessLayer : public IDataStoreAccess {
 public:
  explicit AccessLayer(std::shared_ptr<IDataStoreAccess> target);

  void SetLocal(ILocalDataStore* local) override;
  std::optional<Bytes> ReadData() override { return Target->ReadData(); }
  std::optional<Bytes> ReadBackup() override { return Target->ReadBackup(); }
  bool WriteData(const Bytes& bytes) override { return !bytes.empty() && Target->WriteData(bytes); }
  /// Writes the store immediately.
  void FlagReadyToWrite() override;
  std::string FileLocation() const override { return Target->FileLocation(); }
  void KeepUnreadable() override { Target->KeepUnreadable(); }
  /// Returns this layer's error, or else that of the next one.
  std::string LastSeenError() const override;
  void SetLastSeenError(const std::string& error) override;

 protected:
  /// Error of this layer only. Empty if there is none.
  std::string OwnError() const { return _lastSeenError.Get(); }

  const std::shared_ptr<IDataStoreAccess> Target;
  ILocalDataStore* Local = nullptr;

 private:
  LastError _lastSeenError;
};
