/*
 * Provides facts about the installation, and tidies up old downloads. Generated ids are kept in
 * the user defaults, so they outlast a restart, while the abilities of the host are remembered
 * only in this object. The proxy is derived from two answers of VQInterface, which in turn uses
 * this class for ids and abilities.
 */
#include "module/sdk/util/Util.h"

#include <filesystem>
#include <random>

#include "engine/file/Files.h"
#include "engine/file/UserDefault.h"
#include "module/config/config.h"
#include "module/sdk/util/VQInterface.h"

std::string Util::generatedId(std::string_view settingKey, std::string pattern) const {
  if (std::string id = userDefault().getString(settingKey); !id.empty()) return id;
  std::random_device generator;
  for (char& character : pattern) {
    const char* const digits = character == 'X'   ? "0123456789ABCDEF"
                               : character == 'N' ? "123456789"
                                                  : "0123456789";
    // Other characters of the pattern stay as they are, so "N-##" could become "7-04".
    if (character == '#' || character == 'N' || character == 'X')
      character = digits[generator() % std::string_view(digits).size()];
  }
  userDefault().set(settingKey, pattern);
  return pattern;
}

bool Util::supportFunction(const std::string& name) {
  // emplace() inserts only a name that is new, so the host is asked once for each. A missing
  // answer counts as false and is remembered as well.
  const auto [ability, isNew] = abilities_.emplace(name, false);
  if (isNew) ability->second = host().call("supportFunction", name).value_or(false).toBool();
  return ability->second;
}

std::string Util::getGoldDes() const { return host().facts.platform == "ios" ? "金豆" : "金币"; }

std::string Util::wapProxy() const {
  constexpr int kWapNetwork = 3;
  const bool usesGateway = vqInterface().call("getNetworkType").toInt() == kWapNetwork &&
                           vqInterface().call("getOperator").toText() == "CMCC";
  return usesGateway ? config().externalServices["WAP_GATEWAY"].toText() : "";
}

void Util::delUnuseTempZip() const {
  namespace fs = std::filesystem;
  const auto minWriteTime = fs::file_time_type::clock::now() - std::chrono::hours(30 * 24);
  for (const auto& [folder, ending] : {std::pair("temp", ".zip"), {"data/adverts", ""}})
    for (const std::string& path : files().list(folder)) {
      std::error_code error;
      // If the time can't be read, last_write_time() returns the smallest possible time, which
      // would look old. The error is therefore checked after the call, and such a file stays.
      if (path.find(ending) != path.npos && fs::last_write_time(path, error) < minWriteTime &&
          !error)
        fs::remove(path, error);
    }
}
