#include "server/ServerKey.h"

#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/x509.h>

#include <algorithm>
#include <filesystem>
#include <functional>
#include <memory>

#include "framework/network/Base64.h"
#include "framework/storage/Disk.h"
#include "framework/values/Guid.h"

namespace {

template <class T>
using Owned = std::unique_ptr<T, void (*)(T*)>;

void Require(bool isDone) {
  if (!isDone) throw std::runtime_error("the server's key can't be created or read");
}

/// Writes what `write` prints to a new file that only its owner can read, and returns its name. Several
/// servers that share the folder may start at once, so each needs its own file.
std::string WritePem(const std::string& name, const std::function<int(BIO*)>& write) {
  const std::string file = name + "." + MakeGuid();
  const Owned<BIO> memory(BIO_new(BIO_s_mem()), &BIO_free_all);
  Require(write(memory.get()) == 1);
  const char* text = nullptr;
  const long length = BIO_get_mem_data(memory.get(), &text);
  Disk::Local()->Write(file, Bytes(text, text + length));
  return file;
}

Owned<EVP_PKEY> ReadKey(const std::string& keyFile) {
  const Owned<BIO> file(BIO_new_file(keyFile.c_str(), "r"), &BIO_free_all);
  return {file ? PEM_read_bio_PrivateKey(file.get(), nullptr, nullptr, nullptr) : nullptr, &EVP_PKEY_free};
}

/// Does nothing if another server has created the key meanwhile.
void CreateKey(const std::string& keyFile) {
  const Owned<EVP_PKEY> key(EVP_EC_gen("P-256"), &EVP_PKEY_free);
  Require(key != nullptr);
  const std::string made = WritePem(keyFile, [&](BIO* to) {
    return PEM_write_bio_PrivateKey(to, key.get(), nullptr, nullptr, 0, nullptr, nullptr);
  });
  std::error_code error;
  std::filesystem::create_hard_link(made, keyFile, error);
  // Some network drives have no links.
  if (error && !std::filesystem::exists(keyFile)) return std::filesystem::rename(made, keyFile);
  std::filesystem::remove(made);
}

/// Games check only the key, so the certificate's name and date don't matter.
Owned<X509> SignCertificate(EVP_PKEY* key) {
  constexpr long secondsInCentury = 100L * 365 * 24 * 60 * 60;
  Owned<X509> certificate(X509_new(), &X509_free);
  X509_set_version(certificate.get(), 2);
  ASN1_INTEGER_set(X509_get_serialNumber(certificate.get()), 1);
  X509_gmtime_adj(X509_getm_notBefore(certificate.get()), 0);
  X509_gmtime_adj(X509_getm_notAfter(certificate.get()), secondsInCentury);
  X509_set_pubkey(certificate.get(), key);
  X509_NAME* const name = X509_get_subject_name(certificate.get());
  X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("game"), -1, -1,
                             0);
  X509_set_issuer_name(certificate.get(), name);
  Require(X509_sign(certificate.get(), key, EVP_sha256()) > 0);
  return certificate;
}

/// Returns false if the certificate is missing or belongs to another key, for example because only the key
/// was copied to another machine.
bool IsCertified(EVP_PKEY& key, const std::string& certificateFile) {
  const Owned<BIO> file(BIO_new_file(certificateFile.c_str(), "r"), &BIO_free_all);
  const Owned<X509> known(file ? PEM_read_bio_X509(file.get(), nullptr, nullptr, nullptr) : nullptr,
                          &X509_free);
  return known && X509_check_private_key(known.get(), &key) == 1;
}

std::string HashKey(EVP_PKEY* key) {
  unsigned char* encoded = nullptr;
  const int length = i2d_PUBKEY(key, &encoded);
  Require(length > 0);
  Bytes hash(32);
  EVP_Digest(encoded, static_cast<size_t>(length), hash.data(), nullptr, EVP_sha256(), nullptr);
  OPENSSL_free(encoded);
  std::string text = ToBase64(hash);
  std::erase(text, '=');
  std::ranges::replace(text, '+', '-');
  std::ranges::replace(text, '/', '_');
  return text;
}

}  // namespace

ServerKey::ServerKey(const std::string& folder)
    : KeyFile(folder + "/server.key"), CertificateFile(folder + "/server.crt") {
  if (!std::filesystem::exists(KeyFile)) CreateKey(KeyFile);
  const Owned<EVP_PKEY> key = ReadKey(KeyFile);
  Require(key != nullptr);
  Fingerprint = HashKey(key.get());
  if (IsCertified(*key, CertificateFile)) return;
  const Owned<X509> certificate = SignCertificate(key.get());
  std::filesystem::rename(
      WritePem(CertificateFile, [&](BIO* to) { return PEM_write_bio_X509(to, certificate.get()); }),
      CertificateFile);
}
