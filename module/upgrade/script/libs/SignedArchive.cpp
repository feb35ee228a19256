#include "module/upgrade/script/libs/SignedArchive.h"

#include <algorithm>

#include "engine/codec/Signature.h"
#include "engine/core/Log.h"
#include "engine/file/Files.h"
#include "module/config/config.h"
#include "module/sdk/network/ServerConfigManager.h"

void installArchive(const std::string& archive, const std::string& url, const Object* owner,
                    std::function<void(Installed result)> done, UnpackProgress progress) {
  const std::string bytes = files().read(archive).value_or(""),
                    signature = files().read(archive + ".sig").value_or("");
  const size_t server = std::min(url.size(), serverConfig().getServerHallDownloadUrl().size());
  files().remove(archive + ".sig");
  if (!isSigned(url.substr(server) + "\n" + bytes, signature, config().updateKey)) {
    logWarn("%s is not signed by us", archive.c_str());
    files().remove(archive);
    return done(Installed::NotSigned);
  }
  const auto unpacked = [archive, done](const std::string& failure) {
    files().remove(archive);
    done(failure.empty() ? Installed::Yes : Installed::Broken);
  };
  unpack(archive, "update", owner, unpacked, std::move(progress), "version.json");
}
