// Every request to the game server, by name:
//   cmd("gift_bag_use", {{"giftId", id}, {"count", n}}, this, [this](const Value& reply) { … });
// The callback belongs to its owner and is dropped with it.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "module/sdk/pb/BaseMsg.h"

class Cmd {
 public:
  void add(Ref<BaseMsg> manager);  // whose requests can be asked for from now on
  void send(std::string_view request, Value record, const Object* owner, BaseMsg::Reply reply);

 private:
  std::vector<Ref<BaseMsg>> managers_;
  std::map<std::string, BaseMsg*, std::less<>> owners_;
};

void cmd(std::string_view request, Value record = Value::record(), const Object* owner = nullptr,
         BaseMsg::Reply reply = {});
