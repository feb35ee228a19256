// Where players reach the service and one another, by the channel of the installation.
#pragma once

#include "engine/core/Value.h"

Value serviceContacts();  // a row of service/contacts.json
