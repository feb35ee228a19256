#include "module/hall2/script/data/ChatData.h"

#include "engine/file/Files.h"
#include "module/game/controller/MainController.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/GamesData.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

void remember(Value& history, const Value& record) {
  constexpr size_t kMost = 20;
  history.push(record);
  if (history.size() > kMost) history.eraseAt(0);
}

}  // namespace

ChatData::ChatData() : table(files().readJson("hall2/res/talk/talk.json")) {}

void ChatData::broadcast(const Value& messages) {
  constexpr int kNotice = 400, kUnknown = 500;
  for (const Value& one : messages) {
    const int game = int(one["gameId"].toInt());  // 0 is the lobby
    const int64_t face = one["faceId"].toInt();
    if ((game && !data().games.getGameInfoyId(game)) || face >= kUnknown) continue;
    if (face && face < kNotice) {
      say(one);
      continue;
    }
    remember(notices_, one);
    notice(one);
  }
}

void ChatData::noticeShown(const Value& notice) {
  if (notice["cycle"] == -1)
    cyclic_[notice["index"].toInt()] = {notice, VQTimeUtil::getCurrentSecondInt()};
}

void ChatData::emitDueNotices() {
  const int64_t now = VQTimeUtil::getCurrentSecondInt();
  std::vector<Value> due;  // a copy: showing a notice changes cyclic_
  for (const auto& [index, shown] : cyclic_)
    if (now - shown.second >= shown.first["intervalTime"].toInt()) due.push_back(shown.first);
  for (const Value& one : due) notice(one);
}

void ChatData::say(const Value& message) {
  remember(lines_, message);
  line(message);
}

void ChatData::clear() {
  notices_ = Value::list();
  lines_ = Value::list();
}

const Value& ChatData::getThing(int faceId) {
  static const Value none;
  const auto& things = data().csv.table("expression");
  const auto found = things.find(faceId);
  return found == things.end() ? none : found->second;
}

int64_t ChatData::getGoldUseZoneId() {
  constexpr int kPriceList = 100;
  return getThing(kPriceList)["gold" + std::to_string(mainController().curZoneId)].toInt();
}

void ChatData::showTips() {
  hall().open("showRemindRecharge",
              {{"gold", getGoldUseZoneId()}, {"text", "金币不足，本场次发表情需要"}});
}
