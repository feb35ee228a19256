// How players contact the customer service and invite friends. This depends on the channel through
// which the game was installed.
#pragma once

#include <functional>

#include "engine/core/Value.h"

class Object;

Value serviceContacts();  // a row of service/contacts.json
void shareGame(const Object* owner, std::function<void()> onShared);  // posts a link to all friends
