/*
 * Looks up the edition by the channel first and falls back to the title only if that gives an
 * empty value.
 */
#include "module/upgrade/script/copyright_config.h"

#include "engine/file/Files.h"

Value copyrightNotice(std::string_view channel, std::string_view appTitle) {
  const Value table = files().readJson("upgrade/res/copyright.json");
  const Value channelNotice = table["editions"][table["channels"][channel].toText()];
  return channelNotice.empty() ? table["editions"][table["titles"][appTitle].toText()]
                               : channelNotice;
}
