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

constexpr const char *kFile = "data/device.key", *kWaiting = "device_key";

std::string drawnKey() {
  std::random_device chance;
  std::string key(16, '\0');
  for (char& c : key) c = char(std::uniform_int_distribution<int>('!', '~')(chance));
  return key;
}

// All keys that texts on this device may be encrypted with: first the random key of the device,
// then each STORE_KEY that the settings have had so far. The file has one key per line. Those after
// the first are encrypted with the first.
class Keys {
 public:
  Keys() {
    std::string known = userDefault().getString(kWaiting);
    if (known.empty()) known = files().read(kFile).value_or("");
    for (const std::string& line : split(trim(known), "\n"))
      if (all_.empty())
        all_.push_back(line.empty() ? drawnKey() : line);
      else if (const auto key = xxteaDecrypt(fromBase64(line).value_or(""), all_[0]))
        all_.push_back(*key);
    save();
  }

  const std::vector<std::string>& all() {
    current();
    return all_;
  }

  // The key for new texts.
  std::string current() {
    const std::string deployed = config().services["STORE_KEY"].toText();
    if (deployed.empty()) return all_[0];
    if (!std::ranges::count(all_, deployed)) {
      all_.push_back(deployed);
      save();
    }
    return deployed;
  }

 private:
  // If the disk is full, the keys are put into the settings instead. These are saved as soon as
  // there is space, and then contain both the texts and the keys for them.
  void save() const {
    std::string text = all_[0];
    for (size_t i = 1; i < all_.size(); ++i)
      text += "\n" + toBase64(xxteaEncrypt(all_[i], all_[0]));
    if (files().read(kFile) != text && !files().write(kFile, text))
      return userDefault().set(kWaiting, text);
    userDefault().remove(kWaiting);
  }

  std::vector<std::string> all_;
};

}  // namespace

std::string encrypt(const std::string& text) {
  return text.empty() ? "" : toBase64(xxteaEncrypt(text, service<Keys>().current()));
}

std::string decrypt(const std::string& text) {
  const auto bytes = fromBase64(text);
  if (!bytes || bytes->empty()) return "";
  for (const std::string& key : service<Keys>().all())
    if (const auto plain = xxteaDecrypt(*bytes, key)) return *plain;
  return "";
}
