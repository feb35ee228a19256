#include "module/hall2/script/data/Data.h"

void Data::loggedIn(const Value& reply) {
  login.base = reply;
  switches.setFuncs(reply["functions"]);
  player.login(reply);
  offers.set_redPacket(reply["redPacket"]);
}
