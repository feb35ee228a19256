/*
 * Keeps one map from view names to their source files and makers, which add() fills and the other
 * functions search.
 */
#include "module/public/script/mvc/ViewRegistry.h"

#include <map>

namespace {

struct RegisteredView {
  std::string sourceFile;
  ViewRegistry::Maker maker;
};

std::map<std::string, RegisteredView, std::less<>>& views() {
  // Created on first use, because add() runs while the globals of other source files are still
  // being initialised.
  static std::map<std::string, RegisteredView, std::less<>> registry;
  return registry;
}

}  // namespace

bool ViewRegistry::add(std::string_view sourceFile, std::string_view name, Maker maker) {
  // If the name is taken, the first entry stays and the result is false.
  return views().try_emplace(std::string(name), std::string(sourceFile), std::move(maker)).second;
}

const ViewRegistry::Maker* ViewRegistry::find(std::string_view name) {
  const auto found = views().find(name);
  return found == views().end() ? nullptr : &found->second.maker;
}

std::vector<std::string> ViewRegistry::namesInFolder(std::string_view folder) {
  std::vector<std::string> matchingNames;
  // The folder may match anywhere in the path. The names come out sorted, as the map is.
  for (const auto& [name, view] : views())
    if (view.sourceFile.find(folder) != std::string::npos) matchingNames.push_back(name);
  return matchingNames;
}
