/*
 * Sends the request for a draw and holds back what it won while the show runs. The reply becomes a
 * HeldWinnings that is shared with the show. When the last owner lets go, its destructor plans the
 * announcement.
 */
#include "module/hall2/script/component/Winnings.h"

#include <vector>

#include "engine/core/Scheduler.h"
#include "engine/scene/Node.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/sdk/pb/Ask.h"

namespace {

class HeldWinnings {
 public:
  HeldWinnings(const Draw& draw, const Value& reply)
      : reply_(reply), items_(draw.items(reply)), tell_(draw.tell) {
    for (const Value& item : items_)
      held_.push_back(data().player.hold(int(item["growId"].toInt()), item["value"].toInt()));
  }
  // In a frame of its own: a screen may be closing just now.
  ~HeldWinnings() {
    // Captures copies, because this object is gone when the call runs.
    scheduler().after(&hall(), 0, [reply = reply_, items = items_, tell = tell_] {
      if (tell)
        tell(reply);
      else if (!items.empty())
        hall().show_RewardList(items);
    });
  }
  // A copy would announce the same winnings a second time.
  HeldWinnings(const HeldWinnings&) = delete;
  HeldWinnings& operator=(const HeldWinnings&) = delete;

 private:
  const Value reply_, items_;
  const std::function<void(const Value&)> tell_;
  std::vector<Hold> held_;
};

}  // namespace

void askForDraw(Node& screen, const Draw& draw,
                std::function<void(const Value& reply, const Winnings& won)> show) {
  ask(screen, draw.request, draw.record, {}, {},
      [=, &screen, open = Watch(&screen), show = std::move(show)](const Value& reply) {
        // Created even if the screen has closed: then nobody else keeps it, and it is announced on
        // return.
        const Winnings won = std::make_shared<HeldWinnings>(draw, reply);
        // `open` has to be asked first, as `screen` may no longer exist.
        if (open.alive() && screen.isRunning()) show(reply, won);
      });
}
