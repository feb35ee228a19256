/*
 * Reads the first two parts of a dotted text: "6.10.3" gives 6 and 10, "7" gives 7 and 0.
 */
#include "module/config/Version.h"

#include "engine/core/Text.h"

Version Version::parse(std::string_view text) {
  const auto parts = split(trim(text), ".");
  return {int(toNumber(parts[0])), parts.size() > 1 ? int(toNumber(parts[1])) : 0};
}
