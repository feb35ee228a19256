#include "module/public/script/utils/Secret.h"

#include <filesystem>
#include <random>

#include "engine/codec/Cipher.h"
#include "engine/codec/Digest.h"
#include "engine/file/Files.h"
#include "module/config/config.h"

namespace {

std::string drawnKey() {
  const std::string path = "data/device.key";
  if (auto key = files().read(path)) return *key;
  std::random_device chance;
  std::string key(16, '\0');
  for (char& c : key) c = char(std::uniform_int_distribution('!', '~')(chance));
  files().write(path, key);
  namespace fs = std::filesystem;
  std::error_code ignored;
  fs::permissions(files().writableName(path), fs::perms::owner_read | fs::perms::owner_write,
                  ignored);
  return key;
}

std::string storeKey() {
  const std::string key = config().services["STORE_KEY"].toText();
  return key.empty() ? drawnKey() : key;
}

}  // namespace

std::string encrypt(const std::string& text) {
  return text.empty() ? "" : toBase64(xxteaEncrypt(text, storeKey()));
}

std::string decrypt(const std::string& text) {
  const auto bytes = fromBase64(text);
  return bytes && !bytes->empty() ? xxteaDecrypt(*bytes, storeKey()).value_or("") : "";
}
