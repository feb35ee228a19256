/*
 * Chooses one row of the styles table by the channel's UI name and copies its cells into a
 * KelporaUI.
 */
#include "module/kelpora/script/data/KelporaUI.h"

#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/TableRows.h"

KelporaUI KelporaUI::current() {
  const Value styles = readTable("styles"),
              &channelStyle = styles[data().channelData.channelWithUI()];
  // The fallback replaces the whole row: cells that a channel's own row lacks aren't filled from
  // "UI0".
  const Value& style = channelStyle ? channelStyle : styles["UI0"];
  return {style["view"].toText(), style["path"].toText(), style["loading"].toText(),
          style["tellsOffers"].toBool()};
}
