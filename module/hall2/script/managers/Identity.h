// Some replies of the server require that the player enters his identity. This opens the form if
// the reply has an identityTag. When the form closes, `onIdentityChecked` is called with true for
// the tag 1 and with false for 2. Without a tag it is called immediately, with true.
#pragma once

#include <functional>

#include "engine/core/Value.h"

void askIdentityIfRequested(const Value& reply, const Object* owner,
                            std::function<void(bool canContinue)> onIdentityChecked);
