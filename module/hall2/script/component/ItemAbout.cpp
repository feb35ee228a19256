/*
 * Fills a panel with an item's picture, name, type and description, taken from the item's table
 * row. The description is wrapped to the width of the scroll view before its height is measured,
 * and that height then sets the scrollable area.
 */
#include "module/hall2/script/component/ItemAbout.h"

#include "engine/core/Text.h"
#include "engine/ui/RichText.h"
#include "engine/ui/ScrollView.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/Markup.h"

namespace {

const char* typeName(const Value& item) {
  constexpr const char* kTypeNames[] = {
      "",         "通用货币", "道具",     "技能",     "炮台", "斗地主人物", "斗地主场景",
      "游戏礼包", "虚拟物品", "实物奖励", "现金红包", "",     "称号",       "代币",
      "活跃度",   "成就值",   "翅膀",     "道具",     "边框", "加赠卷",     "金羊毛"};
  // A negative type becomes a huge unsigned number, so the one comparison below rejects both -1
  // and 21.
  const size_t type = size_t(item["type2"].toInt());
  return type < std::size(kTypeNames) ? kTypeNames[type] : "";
}

// If players can't give warheads away, uses the text that doesn't mention it.
std::string description(const Value& item) {
  // A missing text is read as "0", which like "None" means that the row has no alternative.
  const std::string textWithoutGiving = item["des_color"].toText("0");
  const bool usesNormalText = data().switches.isOn("sendTorpeno") || textWithoutGiving == "0" ||
                              textWithoutGiving == "None";
  // The table writes a line break as a backslash and an n.
  return replaceAll(usesNormalText ? item["des"].toText() : textWithoutGiving, "\\n", "\n");
}

}  // namespace

void showItemDescription(const Row& panel, int growId) {
  const Value& item = data().csv.getItem(growId);
  showItem(panel,
           withUntappablePicture({{"growId", growId}}));  // a tap would open this description again
  panel.setText("Text_name", item["name"], 340);
  panel.setText("Text_type", std::string("类型：") + typeName(item));
  auto& scroll = panel.part<ScrollView>("ScrollView_about");
  auto& text = panel.part<RichText>("Rich_about");
  const Size visibleSize = scroll.getContentSize();
  text.setWidth(visibleSize.width);
  setMarkup(text, "道具说明：" + description(item), {{216, 240, 255}, 22});
  // Never less than the visible height: in a view 300 high, a text of 120 gives 300 and a text of
  // 500 gives 500.
  const float height = std::max(visibleSize.height, text.getContentSize().height);
  scroll.setMinInnerSize({visibleSize.width, height});
  // Uses the height of the inner area, not of the text, so short and long texts start at the same
  // edge.
  text.setPosition(0, height);
}
