#pragma once

#include "framework/storage/AccessLayer.h"

/// Encrypts data with AES-256 (CBC, PKCS7 padding). Each write uses a new IV and key, which are stored at the
/// start of the file. This prevents casual editing, but isn't secure.
class EncryptedAccess : public AccessLayer {
 public:
  static constexpr size_t IvSize = 16;
  static constexpr size_t KeySize = 32;
  static constexpr size_t HeaderSize = IvSize + KeySize;

  using AccessLayer::AccessLayer;

  std::optional<Bytes> ReadData() override;
  bool WriteData(const Bytes& bytes) override;
};
