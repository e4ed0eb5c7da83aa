#pragma once

#include "framework/storage/AccessLayer.h"

/// Encrypts what passes with AES-256 (CBC, PKCS7 padding). Each write has a new vector and key, and both
/// stand at the start of the file: that keeps curious editors out, and protects nothing.
class EncryptedAccess : public AccessLayer {
 public:
  static constexpr size_t IvSize = 16;
  static constexpr size_t KeySize = 32;
  static constexpr size_t HeaderSize = IvSize + KeySize;

  using AccessLayer::AccessLayer;

  std::optional<Bytes> ReadData() override;
  bool WriteData(const Bytes& bytes) override;
};
