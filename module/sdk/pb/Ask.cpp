#include "module/sdk/pb/Ask.h"

#include <memory>

#include "engine/node/Actions.h"
#include "engine/scene/Director.h"
#include "engine/ui/Control.h"
#include "module/public/script/component/Waiting.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Cmd.h"
#include "module/sdk/pb/ConnectManager.h"

namespace {

// Blocks the screen until the returned pointer is deleted. The callback for the reply keeps it, so
// the screen is also unblocked if the request gets no reply, for example because it wasn't sent. If
// the connection is lost, the player has to look for the result: the next login sends the new
// totals, but doesn't say what was won.
std::shared_ptr<void> blockWhileWaiting(const Node& owner) {
  constexpr double kReplyTimeout = 10;
  constexpr double kMaxLossDelay = 60;  // until a silent connection counts as lost
  Scene* scene = director().getRunningScene();
  if (!scene) return {};
  Node& mask = blockScreen(*scene, 0.4);
  mask.runAction(sequence(wait(kReplyTimeout), call([&mask] {
                            newTip("网络较慢，请稍候...");
                            mask.setVisible(false);  // the player can go on
                          }),
                          wait(kMaxLossDelay), removeSelf()));
  mask.scheduleUpdate([&mask, ownerCheck = AliveCheck(&owner)](double) {
    const bool isConnectionLost = !connectManager().isConnect();
    if (isConnectionLost) newTip("网络中断，请稍后查看结果", 4);
    if (isConnectionLost || !ownerCheck.isAlive()) mask.removeFromParent();
  });
  return {nullptr, [mask = Weak(&mask)](void*) {
            if (mask) mask->removeFromParent();
          }};
}

}  // namespace

bool checkReply(std::string_view request, const Value& reply, const Tips& screenTips) {
  newTip(pbManager().managerOf(request).tipTable.text(request, reply, screenTips), 2);
  return resultCode(reply) == 0;
}

void askServer(const Node& owner, std::string_view request, Value record, ReplyCallback done,
               Tips screenTips, ReplyCallback alwaysOnSuccess, ReplyCallback refused) {
  if (record.isNull()) record = Value::record();
  screenTips.try_emplace(kFallbackTextCode, "请求失败，请稍后重试");
  cmd(
      request, std::move(record), alwaysOnSuccess ? nullptr : &owner,
      [=, screenBlock = blockWhileWaiting(owner), name = std::string(request),
       ownerCheck = AliveCheck(&owner)](const Value& reply) mutable {
        screenBlock.reset();
        const bool isGranted =
            ownerCheck.isAlive() ? checkReply(name, reply, screenTips) : resultCode(reply) == 0;
        if (isGranted) callIfSet(alwaysOnSuccess, reply);
        if (ownerCheck.isAlive()) callIfSet(isGranted ? done : refused, reply);
      },
      BaseMsg::PreventRepeats);
}
