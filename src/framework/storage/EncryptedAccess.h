#pragma once

#include "framework/storage/IDataStoreAccess.h"

/// Encrypts what passes with AES-256 (CBC, PKCS7 padding). Each write has a new vector and key, and both
/// stand at the start of the file: that keeps curious editors out, and protects nothing.
class EncryptedAccess : public IDataStoreAccess {
 public:
  static constexpr size_t IvSize = 16;
  static constexpr size_t KeySize = 32;
  static constexpr size_t HeaderSize = IvSize + KeySize;

  explicit EncryptedAccess(std::shared_ptr<IDataStoreAccess> target);

  void SetLocal(ILocalDataStore* local) override;
  std::optional<Bytes> ReadData() override;
  bool WriteData(const Bytes& bytes) override;
  void FlagReadyToWrite() override;
  std::string FileLocation() const override { return _target->FileLocation(); }
  void KeepUnreadable() override { _target->KeepUnreadable(); }
  std::string LastSeenError() const override;
  void SetLastSeenError(const std::string& error) override;

 private:
  std::shared_ptr<IDataStoreAccess> _target;
  ILocalDataStore* _local = nullptr;
  LastError _lastSeenError;
};
