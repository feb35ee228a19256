#include "module/hall2/script/data/MailData.h"

#include <algorithm>

#include "engine/core/Scheduler.h"
#include "module/hall2/script/utils/RedManager.h"
#include "module/public/script/event/NetEventDispatch.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/VQSDK.h"

namespace {

enum State { New, Read, RewardClaimed };

}  // namespace

MailData::MailData() {
  constexpr double kCheckSeconds = 10;
  scheduler().every(this, kCheckSeconds, [this] { checkMails(); });
}

void MailData::setMails(const Value& mails) {
  boxes_ = {};
  isDownloaded_ = true;
  hasRedDot_ = false;
  handleNewMailMsg(mails);
}

// Checks only the new mails: a server may send thousands, one at a time.
void MailData::handleNewMailMsg(const Value& mails) {
  bool hasRedDot = hasRedDot_;
  for (const Value& mail : mails) {
    const auto kind = size_t(mail["kind"].toInt());
    if (kind >= boxes_.size() || isExpired(mail)) continue;
    hasRedDot = hasRedDot || wantsAttention(mail);
    boxes_[kind].push(mail);
  }
  announce(hasRedDot);
}

void MailData::handleOperationMailMsg(const Value& reply) {
  if (!reply["result"].toBool()) return;
  const Value& operation = reply["operation"];
  if (operation == "readMail") raiseState(reply["mailId"], Read);
  if (operation == "getMailReward") raiseState(reply["mailId"], RewardClaimed);
}

void MailData::mailShipData(const Value& reply) {
  raiseState(Value::list({reply["mailId"]}), reply["state"].toInt());
}

// The state never decreases, so a late reply can't undo a newer one.
void MailData::raiseState(const Value& mailIds, int64_t state) {
  for (Value& box : boxes_)
    for (size_t i = 0; i < box.size(); ++i)
      if (mailIds.contains(box[i]["id"]) && box[i]["state"].toInt() < state)
        box.at(i).set("state", state);
  announce(rednum() > 0);
}

const Value& MailData::getMail(int64_t id) const {
  static const Value none;
  for (const Value& box : boxes_)
    for (const Value& mail : box)
      if (mail["id"] == id) return mail;
  return none;
}

bool MailData::isExpired(const Value& mail) {
  const int64_t endTime = mail["endTime"].toInt();
  return endTime > 0 && endTime <= VQTimeUtil::getCurrentServerTime();
}

void MailData::checkMails() {
  size_t removedMails = 0;
  for (Value& box : boxes_)
    for (size_t i = box.size(); i-- > 0;)
      if (isExpired(box[i])) box.eraseAt(i), ++removedMails;
  if (removedMails > 0) announce(rednum() > 0);
}

bool MailData::wantsAttention(const Value& mail) {
  const int64_t type = mail["type"].toInt(), state = mail["state"].toInt();
  return type == 0 ? state == New : (type == 1 || type == 2) && state != RewardClaimed;
}

int MailData::rednum() const {
  int count = 0;
  for (const Value& box : boxes_) count += int(std::ranges::count_if(box, wantsAttention));
  return count;
}

void MailData::announce(bool hasRedDot) {
  hasRedDot_ = hasRedDot;
  redManager().updateRedState("btnMail", hasRedDot);
  vqsdk().sendToGame(NetEventName::MAIL_RED_POINT_STATE, {{"redState", hasRedDot}});
  changed();
}

void MailData::resetData() {
  boxes_ = {};
  isDownloaded_ = hasRedDot_ = false;
}
