#include "module/public/script/utils/Records.h"

void copyFields(Value& record, const Value& reply, std::initializer_list<const char*> fields) {
  for (const char* field : fields)
    if (reply.has(field)) record.set(field, reply[field]);
}

void setFieldById(Value& list, const Field& id, const Field& field) {
  for (size_t i = 0; i < list.size(); ++i)
    if (list[i][id.name] == id.value) list.at(i).set(field.name, field.value);
}
