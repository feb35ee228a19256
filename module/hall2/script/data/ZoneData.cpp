#include "module/hall2/script/data/ZoneData.h"

void ZoneData::set(std::string_view name, const Value& record) {
  // Nothing new redraws nothing: a finger may be down on it.
  if (record.isNull() || record == get(name)) return;
  records_.set(name, record);
  changed();
}
