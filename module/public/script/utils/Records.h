// Updates records with the values of a reply.
#pragma once

#include <initializer_list>

#include "engine/core/Value.h"

// Copies these fields, if the reply has them.
void copyFields(Value& record, const Value& reply, std::initializer_list<const char*> fields);

// Sets a field in the record of a list that has this id:
//   setFieldById(info.at("shopInfo"), {"shopId", id}, {"alreadyBuy", true});
void setFieldById(Value& list, const Field& idField, const Field& newField);
