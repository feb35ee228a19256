// Some requests the server answers with a question: who is playing? The player then sees the form
// for it. By the identityTag of the reply what was asked for goes on when the form is closed (1),
// or is refused then (2); without one it goes on at once.
#pragma once

#include <functional>

#include "engine/core/Value.h"

void askIdentity(const Value& reply, const Object* owner, std::function<void(bool goesOn)> decided);
