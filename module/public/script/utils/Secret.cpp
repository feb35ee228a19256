#include "module/public/script/utils/Secret.h"

#include <algorithm>
#include <random>

#include "engine/codec/Cipher.h"
#include "engine/codec/Digest.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/file/UserDefault.h"
#include "module/Service.h"
#include "module/config/config.h"

namespace {

constexpr const char *kKeyFile = "data/device.key", *kKeySetting = "device_key";

std::string randomKey() {
  std::random_device generator;
  std::string key(16, '\0');
  for (char& c : key) c = char(std::uniform_int_distribution<int>('!', '~')(generator));
  return key;
}

// All keys that texts on this device may be encrypted with: first the random key of the device,
// then each STORE_KEY that the settings have had so far. The file has one key per line. Those after
// the first are encrypted with the first.
class Keys {
 public:
  Keys() {
    std::string savedKeys = userDefault().getString(kKeySetting);
    if (savedKeys.empty()) savedKeys = files().read(kKeyFile).value_or("");
    for (const std::string& line : split(trim(savedKeys), "\n"))
      if (keys_.empty())
        keys_.push_back(line.empty() ? randomKey() : line);
      else if (const auto key = xxteaDecrypt(fromBase64(line).value_or(""), keys_[0]))
        keys_.push_back(*key);
    save();
  }

  const std::vector<std::string>& all() {
    keyForNewTexts();  // adds STORE_KEY if it is new
    return keys_;
  }

  std::string keyForNewTexts() {
    const std::string configuredKey = config().externalServices["STORE_KEY"].toText();
    if (configuredKey.empty()) return keys_[0];
    if (!std::ranges::count(keys_, configuredKey)) {
      keys_.push_back(configuredKey);
      save();
    }
    return configuredKey;
  }

 private:
  // If the disk is full, the keys are put into the settings instead. These are saved as soon as
  // there is space, and then contain both the texts and the keys for them.
  void save() const {
    std::string text = keys_[0];
    for (size_t i = 1; i < keys_.size(); ++i)
      text += "\n" + toBase64(xxteaEncrypt(keys_[i], keys_[0]));
    if (files().read(kKeyFile) != text && !files().write(kKeyFile, text))
      return userDefault().set(kKeySetting, text);
    userDefault().remove(kKeySetting);
  }

  std::vector<std::string> keys_;
};

}  // namespace

std::string encrypt(const std::string& text) {
  return text.empty() ? "" : toBase64(xxteaEncrypt(text, service<Keys>().keyForNewTexts()));
}

std::string decrypt(const std::string& encryptedText) {
  const auto bytes = fromBase64(encryptedText);
  if (!bytes || bytes->empty()) return "";
  for (const std::string& key : service<Keys>().all())
    if (const auto plainText = xxteaDecrypt(*bytes, key)) return *plainText;
  return "";
}
