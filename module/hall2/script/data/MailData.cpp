/*
 * Sorts the player's mails into two lists by kind and derives one red dot from them. A full list,
 * newly arrived mails, replies to mail operations and a timer change the lists, and each of these
 * paths reports through announceChange(). It stores the dot's state, passes it to the lobby and
 * the game, and then fires the signal. Only resetData() clears everything without telling anyone.
 */
#include "module/hall2/script/data/MailData.h"

#include <algorithm>

#include "engine/core/Scheduler.h"
#include "module/hall2/script/data/RedManager.h"
#include "module/public/script/event/NetEventDispatch.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/VQSDK.h"

namespace {

// The order matters: raiseState() compares these as numbers, so a later stage needs a larger
// value.
enum State { New, Read, RewardClaimed };

}  // namespace

MailData::MailData() {
  constexpr double kExpiryCheckSeconds = 10;
  scheduler().every(this, kExpiryCheckSeconds, [this] { checkMails(); });
}

// The dot is cleared first, because handleNewMailMsg() can only turn it on. Otherwise a dot caused
// by the old mails would stay.
void MailData::setMails(const Value& mails) {
  mailsByKind_ = {};
  areMailsReceived_ = true;
  hasRedDot_ = false;
  handleNewMailMsg(mails);
}

// Checks only the new mails: a server may send thousands, one at a time.
void MailData::handleNewMailMsg(const Value& mails) {
  bool hasRedDot = hasRedDot_;
  for (const Value& mail : mails) {
    // A negative kind becomes a huge size_t, so the one check against the size rejects it too.
    const auto kind = size_t(mail["kind"].toInt());
    if (kind >= mailsByKind_.size() || isExpired(mail)) continue;
    hasRedDot = hasRedDot || wantsAttention(mail);
    mailsByKind_[kind].push(mail);
  }
  announceChange(hasRedDot);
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
  for (Value& mails : mailsByKind_)
    for (size_t i = 0; i < mails.size(); ++i)
      if (mailIds.contains(mails[i]["id"]) && mails[i]["state"].toInt() < state)
        mails.at(i).set("state", state);
  // Counts again over all mails, since a raised state can also turn the dot off.
  announceChange(rednum() > 0);
}

const Value& MailData::getMail(int64_t id) const {
  static const Value none;
  for (const Value& mails : mailsByKind_)
    for (const Value& mail : mails)
      if (mail["id"] == id) return mail;
  return none;
}

bool MailData::isExpired(const Value& mail) {
  const int64_t endTime = mail["endTime"].toInt();
  // An end time of 0 means that the mail doesn't expire. A mail whose end time is exactly now has
  // expired.
  return endTime > 0 && endTime <= VQTimeUtil::getCurrentServerTime();
}

void MailData::checkMails() {
  size_t removedCount = 0;
  // Each list is walked from its end, so that erasing a mail doesn't shift those still to be
  // checked.
  for (Value& mails : mailsByKind_)
    for (size_t i = mails.size(); i-- > 0;)
      if (isExpired(mails[i])) mails.eraseAt(i), ++removedCount;
  if (removedCount > 0) announceChange(rednum() > 0);
}

bool MailData::wantsAttention(const Value& mail) {
  const int64_t type = mail["type"].toInt(), state = mail["state"].toInt();
  // A mail of type 1 that was read still counts until its reward is claimed, while one of type 0
  // stops counting once read. Other types never count.
  return type == 0 ? state == New : (type == 1 || type == 2) && state != RewardClaimed;
}

int MailData::rednum() const {
  int count = 0;
  for (const Value& mails : mailsByKind_)
    count += int(std::ranges::count_if(mails, wantsAttention));
  return count;
}

void MailData::announceChange(bool hasRedDot) {
  hasRedDot_ = hasRedDot;
  redManager().updateRedState("btnMail", hasRedDot);
  vqsdk().sendToGame(NetEventName::MAIL_RED_POINT_STATE, {{"redState", hasRedDot}});
  changed();
}

void MailData::resetData() {
  mailsByKind_ = {};
  areMailsReceived_ = hasRedDot_ = false;
}
