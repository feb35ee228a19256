// Whether bytes are the maker's own: a signature that lies beside them, checked with the public
// key.
#pragma once

#include <string_view>

// The key as PEM text; RSA and elliptic curves sign the SHA-256 digest, Ed25519 the bytes
// themselves.
bool isSigned(std::string_view bytes, std::string_view signature, std::string_view publicKey);
