/*
 * Looks up the contacts for the current channel and shares the game's link through the host app.
 */
#include "module/hall2/script/component/Contacts.h"

#include "engine/file/Files.h"
#include "host/Host.h"
#include "module/config/config.h"
#include "module/sdk/network/ServerConfigManager.h"
#include "module/sdk/util/VQInterface.h"

Value serviceContacts() {
  const Value table = files().readJson("hall2/res/service/contacts.json");
  Value contacts = table["others"];
  // The common row "others" is the base for the channel's own row. The configured group is filled
  // in afterwards, when neither row has given a link.
  contacts.merge(table[host().facts.channel]);
  if (!contacts.has("link")) contacts.set("link", config().externalServices["QQ_GROUP"]);
  return contacts;
}

void shareGame(const Object* owner, std::function<void()> onShared) {
  vqInterface().shareWeb("WechatMoments", serverConfig().text("share_url"), host().facts.appTitle,
                         "一", "public/assets/logo001.png", owner, std::move(onShared));
}
