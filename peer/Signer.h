// Signs the updates that the test servers offer. The key is generated at each start.
#pragma once

#include <string>
#include <string_view>

#include "engine/core/Handle.h"

using EVP_PKEY = struct evp_pkey_st;
extern "C" void EVP_PKEY_free(EVP_PKEY*);

class Signer {
 public:
  Signer();
  std::string publicKey() const;  // as PEM
  std::string sign(std::string_view bytes) const;

 private:
  Handle<EVP_PKEY, EVP_PKEY_free> key_;
};
