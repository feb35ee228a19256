#include "module/upgrade/script/libs/SignedArchive.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <stdexcept>

#include "engine/codec/Signature.h"
#include "engine/file/Files.h"
#include "module/config/config.h"
#include "module/sdk/network/ServerConfigManager.h"

void installArchive(const std::string& archive, const std::string& url, const Object* owner,
                    std::function<void(Installed result)> done, UnpackProgress progress) {
  const size_t server = std::min(url.size(), serverConfig().getServerHallDownloadUrl().size());
  const std::string place = url.substr(server) + "\n",
                    signature = files().read(archive + ".sig").value_or("");
  files().remove(archive + ".sig");
  const auto isOurs = std::make_shared<bool>(false);
  const auto check = [=, path = files().find(archive), key = config().updateKey] {
    std::string bytes = place;  // one copy in memory, as archives are large
    bytes.resize(place.size() + std::filesystem::file_size(path));
    std::ifstream(path, std::ios::binary)
        .read(bytes.data() + place.size(), std::streamsize(bytes.size() - place.size()));
    *isOurs = isSigned(bytes, signature, key);
    if (!*isOurs) throw std::runtime_error("not signed by us");
  };
  const auto unpacked = [=](const std::string& failure) {
    files().remove(archive);
    done(failure.empty() ? Installed::Yes : *isOurs ? Installed::Broken : Installed::NotSigned);
  };
  unpack(archive, "update", owner, unpacked, std::move(progress), "version.json", check);
}
