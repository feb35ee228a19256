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

// The device's own key, and behind it every key that a deployment has set so far. In the file these
// are enciphered with the first one, a line each.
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

  // What is new is locked with this one.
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
  // While the disk has no room for the file, the keys wait among the settings: these are written as
  // soon as they can be, and then what was locked meanwhile comes with its key.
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
