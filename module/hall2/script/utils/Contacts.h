// Where players reach the service and one another, by the channel of the installation.
#pragma once

#include <functional>

#include "engine/core/Value.h"

class Object;

Value serviceContacts();  // a row of service/contacts.json
void shareGame(const Object* owner, std::function<void()> shared);  // a link, to all friends
