#include "engine/core/Errors.h"

#include "engine/core/Log.h"

namespace {
ErrorHandler handler;
}

void setErrorHandler(ErrorHandler newHandler) { handler = std::move(newHandler); }

void reportError(const std::string& message) {
  if (handler)
    handler(message);
  else
    logError("%s", message.c_str());
}
