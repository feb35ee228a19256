// What a reply changes in a record that is shown.
#pragma once

#include <initializer_list>

#include "engine/core/Value.h"

// Those fields, as far as the reply has them.
void copyFields(Value& record, const Value& reply, std::initializer_list<const char*> fields);

// One field of the record in a list that has that id.
//   setIn(info.at("shopInfo"), {"shopId", id}, {"alreadyBuy", true});
void setIn(Value& list, const Field& id, const Field& news);
