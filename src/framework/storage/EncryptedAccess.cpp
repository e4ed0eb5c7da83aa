#include "framework/storage/EncryptedAccess.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <stdexcept>

#include "framework/core/Log.h"

namespace {

const Logger _log("EncryptedAccess");

constexpr size_t blockSize = 16;

void Check(int result, const char* problem) {
  if (result != 1) throw std::runtime_error(problem);
}

/// Appends to `out` the text en- or decrypted under the header's vector and key.
void RunCipher(bool isEncrypting, const uint8_t* header, const uint8_t* text, size_t count, Bytes& out) {
  const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                               &EVP_CIPHER_CTX_free);
  if (!cipher) throw std::bad_alloc();
  const char* problem = isEncrypting ? "the data can't be encrypted" : "the data can't be decrypted";
  if (count > INT32_MAX - blockSize) throw std::length_error(problem);
  Check(EVP_CipherInit_ex(cipher.get(), EVP_aes_256_cbc(), nullptr, header + EncryptedAccess::IvSize, header,
                          isEncrypting),
        problem);
  const size_t start = out.size();
  out.resize(start + count + blockSize);
  int written = 0;
  int last = 0;
  Check(EVP_CipherUpdate(cipher.get(), out.data() + start, &written, text, static_cast<int>(count)), problem);
  Check(EVP_CipherFinal_ex(cipher.get(), out.data() + start + written, &last), problem);
  out.resize(start + written + last);
}

}  // namespace

std::optional<Bytes> EncryptedAccess::ReadData() {
  const std::optional<Bytes> bytes = Target->ReadData();
  if (!bytes) return std::nullopt;
  try {
    if (bytes->size() < HeaderSize) throw std::runtime_error("the encrypted data is too short");
    Bytes plain;
    RunCipher(false, bytes->data(), bytes->data() + HeaderSize, bytes->size() - HeaderSize, plain);
    return plain;
  } catch (const std::exception& error) {
    SetLastSeenError(error.what());
    _log.Error("{}: {}", FileLocation(), error.what());
    return std::nullopt;
  }
}

bool EncryptedAccess::WriteData(const Bytes& bytes) {
  if (bytes.empty()) return false;
  try {
    Bytes encrypted(HeaderSize);
    Check(RAND_bytes(encrypted.data(), HeaderSize), "no random numbers for the encryption");
    // A copy, since the output grows behind the header.
    const Bytes header = encrypted;
    RunCipher(true, header.data(), bytes.data(), bytes.size(), encrypted);
    return Target->WriteData(encrypted);
  } catch (const std::exception& error) {
    SetLastSeenError(error.what());
    _log.Error("{}: {}", FileLocation(), error.what());
    return false;
  }
}
