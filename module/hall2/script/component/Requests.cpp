/*
 * Sends requests for the data of open screens, repeats them when that data may be out of date, and
 * claims rewards. loadFromServer() registers a request with a service, which sends it at once and
 * again after a login, a reconnection or the start of a day. Requests of closed screens are
 * dropped before the list is used. Claims aren't registered, so they are never repeated by the
 * service.
 */
#include "module/hall2/script/component/Requests.h"

#include <vector>

#include "engine/node/Node.h"
#include "engine/ui/Control.h"
#include "module/Service.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/public/script/utils/Items.h"
#include "module/sdk/VQSDK.h"
#include "module/sdk/pb/Cmd.h"

namespace {

struct DataRequest {
  const Node* owner;
  // Tells whether `owner` still exists, because the plain pointer can't.
  AliveCheck ownerCheck;
  std::string requestName;
  Value requestFields;
  ReplyCallback showReply;

  void send() const {
    cmd(requestName, requestFields, owner,
        [requestName = requestName, showReply = showReply](const Value& reply) {
          if (checkReply(requestName, reply)) callIfSet(showReply, reply);
        });
  }
};

// The requests whose data the open screens show.
class DataRequests : public Object {
 public:
  DataRequests() {
    loginManager().loggedInOrReconnected.connect(this, [this](const Value&) { reload(); });
    vqsdk().onGameMessage.connect(this, [this](const Message& message) {
      if (message.name == "update_info" && message.data["newDay"].toBool()) reload();
    });
  }
  void add(DataRequest dataRequest) {
    removeRequestsOfClosedScreens();
    // One screen has at most one request of each name. Otherwise a reload would also send the one
    // with the old fields.
    std::erase_if(dataRequests_, [&](const DataRequest& previous) {
      return previous.owner == dataRequest.owner && previous.requestName == dataRequest.requestName;
    });
    dataRequests_.push_back(std::move(dataRequest));
    dataRequests_.back().send();
  }

 private:
  void reload() {
    removeRequestsOfClosedScreens();
    // Loops over a copy, so that the loop stays valid even if sending leads to a change of the
    // list.
    for (const DataRequest& dataRequest : std::vector(dataRequests_)) dataRequest.send();
  }
  void removeRequestsOfClosedScreens() {
    std::erase_if(dataRequests_,
                  [](const DataRequest& dataRequest) { return !dataRequest.ownerCheck.isAlive(); });
  }

  std::vector<DataRequest> dataRequests_;
};

}  // namespace

void loadFromServer(const Node& owner, std::string_view request, Value requestFields,
                    ReplyCallback showReply) {
  // Omitted fields are null, but the request is sent with an empty record.
  if (requestFields.isNull()) requestFields = Value::record();
  service<DataRequests>().add({&owner, AliveCheck(&owner), std::string(request),
                               std::move(requestFields), std::move(showReply)});
}

void addAndShowItems(const Value& items, std::function<void()> onClosed) {
  // Without items no window opens, and `onClosed` isn't called.
  if (items.empty()) return;
  data().player.addItems(items);
  hall().show_RewardList(items, nullptr, std::move(onClosed));
}

void claim(const Node& owner, std::string_view request, Value requestFields, ReplyCallback done,
           Tips refusalTexts) {
  askServer(owner, request, std::move(requestFields), std::move(done), std::move(refusalTexts),
            [](const Value& reply) { addAndShowItems(wonItems(reply)); });
}
