/*
 * Wraps the data in AES-256-CBC before handing it to the target, and unwraps it when reading. The
 * stored bytes are a 48-byte header, with the IV first and the key after it, followed by the
 * ciphertext. RunCipher serves both directions and throws on failure; ReadData and WriteData turn
 * that into a recorded error and an empty or false result.
 */
#include "framework/storage/EncryptedAccess.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <stdexcept>

#include "framework/core/Log.h"

namespace {

const Logger logger("EncryptedAccess");

constexpr size_t BlockSize = 16;

void Check(int result, const char* problem) {
  if (result != 1) throw std::runtime_error(problem);
}

/// Encrypts or decrypts the text into `out` with the header's IV and key, and returns the length. For
/// encryption `out` needs space for an additional block. `out` may be the text itself.
size_t RunCipher(bool isEncrypting, const uint8_t* header, const uint8_t* text, size_t count, uint8_t* out) {
  const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                               &EVP_CIPHER_CTX_free);
  if (!cipher) throw std::bad_alloc();
  const char* problem = isEncrypting ? "the data can't be encrypted" : "the data can't be decrypted";
  // OpenSSL takes and returns lengths as int, so the output including a padding block must fit as
  // well.
  if (count > INT32_MAX - BlockSize) throw std::length_error(problem);
  Check(EVP_CipherInit_ex(cipher.get(), EVP_aes_256_cbc(), nullptr, header + EncryptedAccess::IvSize, header,
                          isEncrypting),
        problem);
  int written = 0;
  int last = 0;
  Check(EVP_CipherUpdate(cipher.get(), out, &written, text, static_cast<int>(count)), problem);
  // Padding is handled here: 20 bytes encrypt to 32, and 16 also to 32, since a full block is
  // added. When decrypting, malformed padding fails at this call.
  Check(EVP_CipherFinal_ex(cipher.get(), out + written, &last), problem);
  return static_cast<size_t>(written) + last;
}

}  // namespace

std::optional<Bytes> EncryptedAccess::ReadData() {
  std::optional<Bytes> bytes = Target->ReadData();
  if (!bytes) return std::nullopt;
  try {
    // Prevents the subtraction below from wrapping around. Exactly 48 bytes pass, but then fail in
    // the cipher, which needs at least one block.
    if (bytes->size() < HeaderSize) throw std::runtime_error("the encrypted data is too short");
    // Decrypted in place, because the player's document is large and read back after each save.
    const size_t count = bytes->size() - HeaderSize;
    uint8_t* text = bytes->data() + HeaderSize;
    bytes->resize(HeaderSize + RunCipher(false, bytes->data(), text, count, text));
    bytes->erase(bytes->begin(), bytes->begin() + HeaderSize);
    return bytes;
  } catch (const std::exception& error) {
    SetLastSeenError(error.what());
    logger.Error("{}: {}", FileLocation(), error.what());
    return std::nullopt;
  }
}

bool EncryptedAccess::WriteData(const Bytes& bytes) {
  if (bytes.empty()) return false;
  try {
    Bytes encrypted(HeaderSize);
    // Fills the IV and the key with one call, as they are adjacent.
    Check(RAND_bytes(encrypted.data(), HeaderSize), "no random numbers for the encryption");
    // Must precede taking the pointer below, since growing the vector can move its memory.
    encrypted.resize(HeaderSize + bytes.size() + BlockSize);
    uint8_t* text = encrypted.data() + HeaderSize;
    encrypted.resize(HeaderSize + RunCipher(true, encrypted.data(), bytes.data(), bytes.size(), text));
    return Target->WriteData(encrypted);
  } catch (const std::exception& error) {
    SetLastSeenError(error.what());
    logger.Error("{}: {}", FileLocation(), error.what());
    return false;
  }
}
