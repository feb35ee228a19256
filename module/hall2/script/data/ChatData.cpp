/*
 * Sorts what the server sends into notices and players' messages, keeps a short history of each
 * and emits a signal for each one. Notices with the cycle -1 take another path:
 * restartRepeatTimer() remembers them with the time, and emitDueNotices() emits them again once
 * their interval is over.
 */
#include "module/hall2/script/data/ChatData.h"

#include "engine/file/Files.h"
#include "module/game/controller/MainController.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/GamesData.h"
#include "module/hall2/script/data/LoginData.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

void addToHistory(Value& history, const Value& message) {
  constexpr size_t kMaxMessages = 20;
  history.push(message);
  // Drops the oldest message, so the 21st pushes out the first.
  if (history.size() > kMaxMessages) history.eraseAt(0);
}

}  // namespace

ChatData::ChatData() : resources(files().readJson("hall2/res/talk/talk.json")) {}

void ChatData::addMessagesAndNotices(const Value& messages) {
  constexpr int kFirstNoticeFaceId = 400, kFirstUnknownFaceId = 500;
  for (const Value& message : messages) {
    const int gameId = int(message["gameId"].toInt());  // 0 is the lobby
    const int64_t faceId = message["faceId"].toInt();
    if ((gameId && !data().games.getGameInfoyId(gameId)) || faceId >= kFirstUnknownFaceId) continue;
    // Face ids from 1 to 399 belong to players' messages. What remains, 0 and 400 to 499, is
    // treated as a notice.
    if (faceId && faceId < kFirstNoticeFaceId) {
      addPlayerMessage(message);
      continue;
    }
    addToHistory(notices_, message);
    data().login.replaceNotice(message);
    noticeReceived(message);
  }
}

// A notice with a known index replaces the earlier one and starts its interval anew. Notices with
// another cycle aren't remembered.
void ChatData::restartRepeatTimer(const Value& notice) {
  if (notice["cycle"] == -1)
    cyclicNotices_[notice["index"].toInt()] = {notice, VQTimeUtil::getCurrentSecondInt()};
}

void ChatData::emitDueNotices() {
  const int64_t now = VQTimeUtil::getCurrentSecondInt();
  std::vector<Value> dueNotices;  // a copy: showing a notice changes cyclicNotices_
  // Emitting doesn't reset the time. Until restartRepeatTimer() is called for a notice, it stays
  // due and is emitted by each call.
  for (const auto& [index, noticeAndTime] : cyclicNotices_)
    if (now - noticeAndTime.second >= noticeAndTime.first["intervalTime"].toInt())
      dueNotices.push_back(noticeAndTime.first);
  for (const Value& dueNotice : dueNotices) noticeReceived(dueNotice);
}

void ChatData::addPlayerMessage(const Value& message) {
  addToHistory(messages_, message);
  messageReceived(message);
}

void ChatData::clearHistory() {
  notices_ = Value::list();
  messages_ = Value::list();
}

const Value& ChatData::getThrownItem(int faceId) {
  static const Value none;
  const auto& rows = data().csv.table("expression");
  const auto found = rows.find(faceId);
  return found == rows.end() ? none : found->second;
}

// The prices are in one row with a column for each zone: in zone 3 the column "gold3" is read.
int64_t ChatData::getGoldUseZoneId() {
  constexpr int kPriceRowId = 100;
  return getThrownItem(kPriceRowId)["gold" + std::to_string(mainController().curZoneId)].toInt();
}
