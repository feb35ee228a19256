// Some replies of the server require that the player enters his identity. This opens the form if
// the reply has an identityTag. When the form closes, `onIdentityChecked` is called with true for
// the tag 1 and with false for 2. Without a tag it is called immediately, with true.
#pragma once

#include <functional>

#include "engine/core/Value.h"

// The fields of the player record about his real name.
namespace RealName {

constexpr int Rejected = 1, InReview = 2, Verified = 3;  // realNameState
constexpr int Optional = 1, Required = 2;  // the form: realNameWindow, and identityTag in replies

}  // namespace RealName

void askIdentityIfRequested(const Value& reply, const Object* owner,
                            std::function<void(bool canContinue)> onIdentityChecked);
