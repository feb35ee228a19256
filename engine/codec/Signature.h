// Checks with a public key that files come from the publisher. Their signature is in a separate
// file.
#pragma once

#include <string_view>

// The key is a PEM text. RSA and elliptic-curve keys sign the SHA-256 digest, Ed25519 keys the
// bytes themselves.
bool hasValidSignature(std::string_view bytes, std::string_view signature,
                       std::string_view publicKey);
