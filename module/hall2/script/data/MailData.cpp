#include "module/hall2/script/data/MailData.h"

#include <algorithm>

#include "engine/core/Scheduler.h"
#include "module/hall2/script/utils/RedManager.h"
#include "module/public/script/event/NetEventDispatch.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/VQSDK.h"

namespace {

enum State { New, Read, Taken };

}  // namespace

MailData::MailData() {
  constexpr double kOften = 10;  // seconds
  scheduler().every(this, kOften, [this] { checkMails(); });
}

void MailData::setMails(const Value& mails) {
  boxes_ = {};
  downloaded_ = true;
  isRed_ = false;
  handleNewMailMsg(mails);
}

// Checks only the new mails: a server may send thousands, one at a time.
void MailData::handleNewMailMsg(const Value& mails) {
  bool red = isRed_;
  for (const Value& mail : mails) {
    const auto kind = size_t(mail["kind"].toInt());
    if (kind >= boxes_.size() || isOver(mail)) continue;
    red = red || wantsAttention(mail);
    boxes_[kind].push(mail);
  }
  announce(red);
}

void MailData::handleOperationMailMsg(const Value& reply) {
  if (!reply["result"].toBool()) return;
  const Value& operation = reply["operation"];
  if (operation == "readMail") raise(reply["mailId"], Read);
  if (operation == "getMailReward") raise(reply["mailId"], Taken);
}

void MailData::mailShipData(const Value& reply) {
  raise(Value::list({reply["mailId"]}), reply["state"].toInt());
}

// The state never decreases, so a late reply can't undo a newer one.
void MailData::raise(const Value& ids, int64_t state) {
  for (Value& box : boxes_)
    for (size_t i = 0; i < box.size(); ++i)
      if (ids.contains(box[i]["id"]) && box[i]["state"].toInt() < state)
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

bool MailData::isOver(const Value& mail) {
  const int64_t ends = mail["endTime"].toInt();
  return ends > 0 && ends <= VQTimeUtil::getCurrentServerTime();
}

void MailData::checkMails() {
  size_t dropped = 0;
  for (Value& box : boxes_)
    for (size_t i = box.size(); i-- > 0;)
      if (isOver(box[i])) box.eraseAt(i), ++dropped;
  if (dropped > 0) announce(rednum() > 0);
}

bool MailData::wantsAttention(const Value& mail) {
  const int64_t type = mail["type"].toInt(), state = mail["state"].toInt();
  return type == 0 ? state == New : (type == 1 || type == 2) && state != Taken;
}

int MailData::rednum() const {
  int count = 0;
  for (const Value& box : boxes_) count += int(std::ranges::count_if(box, wantsAttention));
  return count;
}

void MailData::announce(bool red) {
  isRed_ = red;
  redManager().updateRedState("btnMail", red);
  vqsdk().sendToGame(NetEventName::MAIL_RED_POINT_STATE, {{"redState", red}});
  changed();
}

void MailData::resetData() {
  boxes_ = {};
  downloaded_ = isRed_ = false;
}
