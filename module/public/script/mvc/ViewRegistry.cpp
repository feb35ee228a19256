#include "module/public/script/mvc/ViewRegistry.h"

#include <algorithm>
#include <map>

namespace {

std::map<std::string, ViewRegistry::Maker, std::less<>>& makers() {
  static std::map<std::string, ViewRegistry::Maker, std::less<>> all;
  return all;
}

}  // namespace

bool ViewRegistry::add(std::string_view sourceFile, std::string_view className, Maker maker) {
  constexpr std::string_view kRoot = "module/";
  std::string name(sourceFile.substr(sourceFile.rfind(kRoot) + kRoot.size()));
  name.resize(name.rfind('/') + 1);
  std::ranges::replace(name, '/', '.');
  return makers().emplace(name + std::string(className), std::move(maker)).second;
}

const ViewRegistry::Maker* ViewRegistry::find(std::string_view dottedName) {
  const auto found = makers().find(dottedName);
  return found == makers().end() ? nullptr : &found->second;
}

std::vector<std::string> ViewRegistry::names() {
  std::vector<std::string> all;
  for (const auto& [name, maker] : makers()) all.push_back(name);
  return all;
}
