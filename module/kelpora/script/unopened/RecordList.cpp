// Popups with lists of what the player has won. Each list is a row below, with its records and its
// columns. The game doesn't open them yet.
#include "module/kelpora/script/utils/KelporaSaveDataToLocal.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/public/script/utils/Items.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

struct RecordList {
  const char* title;
  Value columnTitles;
  Value (*getRecords)(const Value& param);
  Value (*getColumnTexts)(const Value& record);  // one for each column
};

class RecordListView : public ViewBase {
 public:
  explicit RecordListView(const RecordList& list)
      : ViewBase("kelpora/res/popup/RecordList.csb"), list_(list) {}

 private:
  void onCreate() override {
    setText("Text_title", list_.title);
    closeOnMaskTap(SoundCue::Click);
    fillCells(*this, "Panel_head", list_.columnTitles);
    const Value records = list_.getRecords(arguments());
    fillList("ListView_records", "Panel_record", records, [this](Row row, const Value& record) {
      fillCells(row, "Panel_words", list_.getColumnTexts(record));
    });
    setShown("Text_none", records.empty());
  }
  static void fillCells(const Parts& parts, const char* panel, const Value& texts) {
    parts.fillPanel(
        panel, "Panel_word", texts,
        [](Row cell, const Value& text) { cell.setText("Text_word", text); }, 0);
  }

  const RecordList list_;
};

bool addRecordList(std::string_view key, RecordList list) {
  return addPopup(key,
                  [list = std::move(list)] { return Ref<ViewBase>(make<RecordListView>(list)); });
}

// The player's wins in the jackpot of PopupJackpot.cpp. They are the argument of the popup.
const bool isJackpotListAdded = addRecordList(
    "mylottery",
    {"我的中奖记录", Value::list({"时间", "捕获鱼种", "炮倍率", "奖项", "金额"}),
     [](const Value& wins) { return wins; },
     [](const Value& win) {
       const std::string time =
           VQTimeUtil::formatDateTimeStringNoSec(win["time"].toInt()).substr(5);
       return Value::list({time, win["fishKind"], win["level"], win["reward"], win["fishCoin"]});
     }});

// The player's lucky draws, newest first. They are stored on the device.
const bool isLuckyDrawListAdded = addRecordList(
    "myluckydraw",
    {"我的夺宝记录", Value::list({"时间", "通过", "获得"}),
     [](const Value&) {
       constexpr size_t kMaxRecords = 50;
       return firstFew(KelporaSaveDataToLocal::getLuckyDrawData(), kMaxRecords);
     },
     [](const Value& draw) {
       if (!draw.has("drawType")) return Value::list({"", "", ""});  // an unknown record
       const int64_t drawType = draw["drawType"].toInt(), count = draw["count"].toInt();
       return Value::list({draw["time"],
                           drawType == 2   ? "遗迹夺宝"
                           : drawType == 3 ? "秘境夺宝"
                                           : "浅滩夺宝",
                           (count == 1 ? "" : std::to_string(count)) + draw["index"].toText()});
     }});

}  // namespace
