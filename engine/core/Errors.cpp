/*
 * Passes error messages to one replaceable handler, and holds references to objects until the
 * outermost callback ends.
 */
#include "engine/core/Errors.h"

#include <utility>
#include <vector>

#include "engine/core/Log.h"

namespace {
ErrorHandler errorHandler;
thread_local std::vector<Ref<const Object>> keptObjects;
}  // namespace

void setErrorHandler(ErrorHandler newHandler) { errorHandler = std::move(newHandler); }

void reportError(const std::string& message) {
  if (errorHandler)
    errorHandler(message);
  else
    logError("%s", message.c_str());
}

void CallbackScope::keepUntilReturn(Ref<const Object> object) {
  if (depth_ > 0) keptObjects.push_back(std::move(object));
}

// The list is emptied before the references go. A destructor may run callbacks that add to it
// again.
void CallbackScope::releaseKeptObjects() { auto releasedObjects = std::exchange(keptObjects, {}); }
