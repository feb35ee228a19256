/*
 * Loads the effects once and finds them by name. Columns with other names than their fields are
 * "movement" for the animation, "z" for the order and "seconds" for the duration.
 */
#include "module/kelpora/script/data/TableEffects.h"

#include "module/kelpora/script/data/TableRows.h"

template <>
const Columns<Effect>& columns<Effect>() {
  static const Columns<Effect> all{{"name", &Effect::name},
                                   {"figure", &Effect::figure},
                                   {"movement", &Effect::animationName},
                                   {"loops", &Effect::loops},
                                   {"scale", &Effect::scale},
                                   {"z", &Effect::zOrder},
                                   {"seconds", &Effect::durationSeconds},
                                   {"sound", &Effect::sound}};
  return all;
}

TableEffects::TableEffects() : records_(readRows<Effect>("effects")) {}

const Effect* TableEffects::find(std::string_view name) const {
  // Copied into a std::string, the type of the field that it is compared with. The result points
  // into records_.
  return findRow(records_, &Effect::name, std::string(name));
}
