/*
 * Holds one Ed25519 key pair for the life of the object, so that what sign() returns can be
 * checked with the text from publicKey().
 */
#include "peer/Signer.h"

#include <openssl/evp.h>
#include <openssl/pem.h>

Signer::Signer() : key_(EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519")) {}

std::string Signer::publicKey() const {
  const Handle<BIO, BIO_free> pem(BIO_new(BIO_s_mem()));
  PEM_write_bio_PUBKEY(pem.get(), key_.get());
  char* text = nullptr;
  const long size = BIO_get_mem_data(pem.get(), &text);
  // The text belongs to the BIO, so it is copied before pem frees it.
  return {text, size_t(size)};
}

std::string Signer::sign(std::string_view bytes) const {
  const auto* raw = reinterpret_cast<const unsigned char*>(bytes.data());
  const Handle<EVP_MD_CTX, EVP_MD_CTX_free> context(EVP_MD_CTX_new());
  size_t size = 64;
  std::string signature(size, '\0');
  // Ed25519 hashes the data itself, so the digest must stay null.
  EVP_DigestSignInit(context.get(), nullptr, nullptr, nullptr, key_.get());
  EVP_DigestSign(context.get(), reinterpret_cast<unsigned char*>(signature.data()), &size, raw,
                 bytes.size());
  return signature;
}
