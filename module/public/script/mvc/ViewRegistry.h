// Views by their dotted names. A view registers beside its own code, and its name is where it
// stands: MailView in module/hall2/script/views/mail/ is "hall2.script.views.mail.MailView".
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Object.h"

class ViewBase;

class ViewRegistry {
 public:
  using Maker = std::function<Ref<ViewBase>()>;

  static bool add(std::string_view sourceFile, std::string_view className, Maker maker);
  static const Maker* find(std::string_view dottedName);
  static std::vector<std::string> names();
};

#define REGISTER_VIEW(Class)            \
  static const bool registered##Class = \
      ViewRegistry::add(__FILE__, #Class, [] { return Ref<ViewBase>(make<Class>()); })
