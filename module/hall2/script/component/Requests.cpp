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

struct LoadRequest {
  const Node* owner;
  AliveCheck ownerCheck;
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
  void add(LoadRequest load) {
    forget(load.owner, load.request);
    loads_.push_back(std::move(load));
    loads_.back().ask();
  }

 private:
  void reload() {
    forget(nullptr, "");
    for (const LoadRequest& load : std::vector(loads_)) load.ask();
  }
  void forget(const Node* owner, std::string_view request) {
    std::erase_if(loads_, [&](const LoadRequest& load) {
      return !load.ownerCheck.alive() || (load.owner == owner && load.request == request);
    });
  }

  std::vector<LoadRequest> loads_;
};

}  // namespace

void load(const Node& owner, std::string_view request, Value record, ReplyCallback show) {
  if (record.isNull()) record = Value::record();
  service<Loads>().add(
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
