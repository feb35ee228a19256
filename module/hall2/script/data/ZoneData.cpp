#include "module/hall2/script/data/ZoneData.h"

void ZoneData::set(std::string_view name, const Value& record) {
  // If nothing has changed, listeners must not redraw: the player may be touching a button.
  if (record.isNull() || record == get(name)) return;
  records_.set(name, record);
  changed();
}
