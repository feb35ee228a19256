/*
 * Changes records in place, field by field.
 */
#include "module/public/script/utils/Records.h"

void copyFields(Value& record, const Value& reply, std::initializer_list<const char*> fields) {
  // A field that the reply lacks keeps its old value.
  for (const char* field : fields)
    if (reply.has(field)) record.set(field, reply[field]);
}

// Changes each record with this id, not just the first.
void setFieldById(Value& list, const Field& idField, const Field& newField) {
  for (size_t i = 0; i < list.size(); ++i)
    if (list[i][idField.name] == idField.value) list.at(i).set(newField.name, newField.value);
}
