#include "engine/core/Errors.h"

#include <utility>
#include <vector>

#include "engine/core/Log.h"

namespace {
ErrorHandler handler;
thread_local std::vector<Ref<const Object>> kept;
}  // namespace

void setErrorHandler(ErrorHandler newHandler) { handler = std::move(newHandler); }

void reportError(const std::string& message) {
  if (handler)
    handler(message);
  else
    logError("%s", message.c_str());
}

void CallbackScope::keep(Ref<const Object> object) {
  if (depth_ > 0) kept.push_back(std::move(object));
}

void CallbackScope::release() { auto released = std::exchange(kept, {}); }
