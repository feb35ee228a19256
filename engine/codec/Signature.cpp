/*
 * Checks a detached signature in one pass with OpenSSL's EVP functions.
 */
#include "engine/codec/Signature.h"

#include <openssl/evp.h>
#include <openssl/pem.h>

#include "engine/core/Handle.h"

bool hasValidSignature(std::string_view bytes, std::string_view signature,
                       std::string_view publicKey) {
  const auto unsignedBytes = [](std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
  };
  // The BIO reads the caller's text in place, so publicKey must outlive it.
  const Handle<BIO, BIO_free> pem(BIO_new_mem_buf(publicKey.data(), int(publicKey.size())));
  const Handle<EVP_PKEY, EVP_PKEY_free> key(
      PEM_read_bio_PUBKEY(pem.get(), nullptr, nullptr, nullptr));
  const Handle<EVP_MD_CTX, EVP_MD_CTX_free> digestContext(EVP_MD_CTX_new());
  // Text that isn't a public key leaves `key` null and ends the check here. The calls are compared
  // with 1 because OpenSSL may report errors as negative numbers, which would otherwise count as
  // true.
  return key &&
         EVP_DigestVerifyInit(digestContext.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
         EVP_DigestVerify(digestContext.get(), unsignedBytes(signature), signature.size(),
                          unsignedBytes(bytes), bytes.size()) == 1;
}
