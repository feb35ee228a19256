// Views by their names. A view registers beside its own code, and its name is its class alone: it
// may move to another folder. Two of one name do not link.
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
  static std::vector<std::string> names(std::string_view folder);  // whose code lies below it
};

#define REGISTER_VIEW(Class)           \
  extern const bool registered##Class; \
  const bool registered##Class =       \
      ViewRegistry::add(__FILE__, #Class, [] { return Ref<ViewBase>(make<Class>()); })
