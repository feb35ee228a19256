#include "module/kelpora/script/unopened/BroadcastLine.h"

#include <algorithm>

#include "engine/action/Actions.h"
#include "engine/layout/Layout.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/def/KelporaDef.h"

namespace {

enum Reward { Smashed, Drawn, Multiplied };

std::string noticeText(const Value& notice, const Zone& ownZone) {
  const int64_t reward = notice["rewardType"].toInt();
  const Zone& zone = tables().zones[int(notice["productId"].toInt())];
  const FishKind* kind = tables().fish.getRecordById(int(notice["fishKindId"].toInt()));
  std::string text =
      "恭喜" + notice["name"].toText() + "于" + notice["time"].toText() + "在" + zone.island + "用";
  if (reward != Smashed && ownZone.islandLevel >= KelporaDef::High)
    text += notice["power"].toText() + "威力";
  text += notice["level"].toText() + "倍" + (reward == Smashed ? "炮击破" : "炮捕获");
  if (reward == Multiplied) text += notice["multiFish"].toText() + "倍";
  text += kind ? kind->chinesename : "";
  return text + (reward == Drawn ? ",抽奖赢得" : ",获得") + notice["fishCoin"].toText() + "鱼币";
}

}  // namespace

BroadcastMsgView::BroadcastMsgView(Room& room) : zone_(room.zone) {
  addChild(loadLayout("kelpora/res/tasks/Broadcast.csb"));
  setPosition(FieldView::kField.width / 2, room.getContentSize().height - 236);
  setVisible(false);
  scheduleUpdate([this](double seconds) { advance(seconds); });
}

void BroadcastMsgView::add(const Value& notice) {
  const bool isWanted = std::ranges::any_of(zone_.notices, [&](const Zone::Notice& row) {
    return notice["productId"] == row.zone && notice["rewardType"] == row.rewardType &&
           (!row.multiFish || notice["multiFish"] == row.multiFish) &&
           notice["fishCoin"].toInt() >= row.least;
  });
  if (isWanted) pendingNotices_.push_back(notice);
}

void BroadcastMsgView::advance(double seconds) {
  constexpr float kSpeed = 60;
  Node& label = part("Text_line");
  if (isVisible()) {
    label.setPositionX(label.getPositionX() - kSpeed * float(seconds));
    if (label.getPositionX() + label.getContentSize().width > 0) return;
    setVisible(false);
  }
  if (pendingNotices_.empty()) return;
  setText("Text_line", noticeText(pendingNotices_.front(), zone_));
  pendingNotices_.pop_front();
  label.setPositionX(part("Panel_bar").getContentSize().width);
  setVisible(true);
  setScale(0.2f, 0.1f);
  runAction(scaleTo(0.5, 1));
}
