/*
 * Queues the notices that fit the zone's rules and scrolls them across a bar, one at a time. add()
 * filters and queues them, and advance() runs on each update. Visibility is the only state: while
 * the line is visible its text moves, and while it is hidden advance() looks for the next notice.
 */
#include "module/kelpora/script/unopened/BroadcastLine.h"

#include <algorithm>

#include "engine/layout/Layout.h"
#include "engine/node/Actions.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"

namespace {

// These values are compared with the number in a notice, so their order must stay as 0, 1, 2.
enum RewardType { Smashed, WonInDraw, Multiplied };

std::string noticeText(const Value& notice, const Zone& ownZone) {
  const int64_t rewardType = notice["rewardType"].toInt();
  const Zone& winZone = tables().zones[int(notice["productId"].toInt())];
  const FishKind* fishKind = tables().fish.getRecordById(int(notice["fishKindId"].toInt()));
  std::string text = "恭喜" + notice["name"].toText() + "于" + notice["time"].toText() + "在" +
                     winZone.islandName + "用";
  // ownZone is the zone of the reader, not the one of the win: it decides whether the power is
  // mentioned.
  if (rewardType != Smashed && ownZone.islandLevel >= KelporaDef::High)
    text += notice["power"].toText() + "威力";
  text += notice["level"].toText() + "倍" + (rewardType == Smashed ? "炮击破" : "炮捕获");
  if (rewardType == Multiplied) text += notice["multiFish"].toText() + "倍";
  text += fishKind ? fishKind->chinesename : "";
  return text + (rewardType == WonInDraw ? ",抽奖赢得" : ",获得") + notice["fishCoin"].toText() +
         "鱼币";
}

}  // namespace

BroadcastMsgView::BroadcastMsgView(Room& room) : zone_(room.zone) {
  addChild(loadLayout("kelpora/res/tasks/Broadcast.csb"));
  setPosition(FieldView::kFieldSize.width / 2, room.getContentSize().height - 236);
  setVisible(false);
  scheduleUpdate([this](double seconds) { advance(seconds); });
}

void BroadcastMsgView::add(const Value& notice) {
  const bool isShownInZone =
      std::ranges::any_of(zone_.noticeRules, [&](const Zone::NoticeRule& rule) {
        // One fitting rule is enough. A rule whose multiFish is 0 accepts any multiplier,
        // otherwise the two must be equal.
        return notice["productId"] == rule.zoneId && notice["rewardType"] == rule.rewardType &&
               (!rule.multiFish || notice["multiFish"] == rule.multiFish) &&
               notice["fishCoin"].toInt() >= rule.minCoins;
      });
  if (isShownInZone) pendingNotices_.push_back(notice);
}

void BroadcastMsgView::advance(double seconds) {
  constexpr float kScrollSpeed = 60;
  Node& label = part("Text_line");
  if (isVisible()) {
    label.setPositionX(label.getPositionX() - kScrollSpeed * float(seconds));
    // The text is done when its right end passes x 0. A text 900 wide in a bar 600 wide takes 1500
    // / 60 = 25 seconds.
    if (label.getPositionX() + label.getContentSize().width > 0) return;
    // No return here, so the next notice can start in the same update.
    setVisible(false);
  }
  if (pendingNotices_.empty()) return;
  setText("Text_line", noticeText(pendingNotices_.front(), zone_));
  pendingNotices_.pop_front();
  // Starts at the bar's right edge, to scroll in from there.
  label.setPositionX(part("Panel_bar").getContentSize().width);
  setVisible(true);
  setScale(0.2f, 0.1f);
  runAction(scaleTo(0.5, 1));
}
