#include "module/hall2/script/component/Requests.h"

#include <vector>

#include "engine/scene/Node.h"
#include "engine/ui/Control.h"
#include "module/Service.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/public/script/utils/Items.h"
#include "module/sdk/VQSDK.h"
#include "module/sdk/pb/Cmd.h"

namespace {

struct Loaded {
  const Node* owner;
  AliveCheck life;
  std::string request;
  Value record;
  ReplyCallback show;

  void ask() const {
    cmd(request, record, owner, [request = request, show = show](const Value& reply) {
      if (checkReply(request, reply)) callIfSet(show, reply);
    });
  }
};

// The loaded data of all open screens.
class Loads : public Object {
 public:
  Loads() {
    loginManager().loggedIn.connect(this, [this](const Value&) { reload(); });
    vqsdk().gameMessage.connect(this, [this](const Message& message) {
      if (message.name == "update_info" && message.data["newDay"].toBool()) reload();
    });
  }
  void put(Loaded one) {
    forget(one.owner, one.request);
    loads_.push_back(std::move(one));
    loads_.back().ask();
  }

 private:
  void reload() {
    forget(nullptr, "");
    for (const Loaded& one : std::vector(loads_)) one.ask();
  }
  void forget(const Node* owner, std::string_view request) {
    std::erase_if(loads_, [&](const Loaded& one) {
      return !one.life.alive() || (one.owner == owner && one.request == request);
    });
  }

  std::vector<Loaded> loads_;
};

}  // namespace

void load(const Node& owner, std::string_view request, Value record, ReplyCallback show) {
  if (record.isNull()) record = Value::record();
  service<Loads>().put(
      {&owner, AliveCheck(&owner), std::string(request), std::move(record), std::move(show)});
}

void addAndShowItems(const Value& items, std::function<void()> onClosed) {
  if (items.empty()) return;
  data().player.addItems(items);
  hall().show_RewardList(items, nullptr, std::move(onClosed));
}

void claim(const Node& owner, std::string_view request, Value record, ReplyCallback done,
           Tips tips) {
  ask(owner, request, std::move(record), std::move(done), std::move(tips),
      [](const Value& reply) { addAndShowItems(wonItems(reply)); });
}
