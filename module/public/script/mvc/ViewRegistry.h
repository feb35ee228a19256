// Finds views by name. A view registers itself in its source file, under its class name. So the
// file can move to another folder. Two views with the same name cause a linker error.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Object.h"

class ViewBase;

class ViewRegistry {
 public:
  using Maker = std::function<Ref<ViewBase>()>;

  static bool add(std::string_view sourceFile, std::string_view name, Maker maker);
  static const Maker* find(std::string_view name);
  static std::vector<std::string> namesInFolder(
      std::string_view folder);  // the views in a source folder
};

#define REGISTER_VIEW(Class)           \
  extern const bool registered##Class; \
  const bool registered##Class =       \
      ViewRegistry::add(__FILE__, #Class, [] { return Ref<ViewBase>(make<Class>()); })
