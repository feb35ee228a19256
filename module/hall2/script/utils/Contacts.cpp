#include "module/hall2/script/utils/Contacts.h"

#include "engine/file/Files.h"
#include "host/Host.h"
#include "module/config/config.h"

Value serviceContacts() {
  const Value all = files().readJson("hall2/res/service/contacts.json");
  Value contacts = all["others"];
  contacts.merge(all[host().facts.channel]);
  if (!contacts.has("link")) contacts.set("link", config().services["QQ_GROUP"]);
  return contacts;
}
