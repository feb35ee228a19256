/*
 * Shows the components of the lobby with made-up data, and an example window with a list beside
 * its details. Both pages read the same list from tasks(), and claiming a reward changes only the
 * controls, not that list. Filling works through Parts, which finds nodes by path and attaches the
 * handlers. The window has no separate code for updates: a click on a row stores the selection and
 * fills everything again.
 */
#include "engine/core/Clock.h"
#include "engine/ui/Widgets.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/component/Buttons.h"
#include "module/hall2/script/component/Grows.h"
#include "module/hall2/script/component/Head.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/component/Countdown.h"
#include "module/public/script/component/Motions.h"
#include "module/public/script/component/PageBar.h"
#include "module/public/script/component/RedDot.h"
#include "module/public/script/component/Rules.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "test/gallery/Gallery.h"

namespace {

// Builds the list at the first call and returns the same one afterwards. The states are 1 for the
// first two tasks, 0 for the next three and 2 for the last three. Gold grows from 15,000 to
// 120,000, and the second item repeats after four tasks.
const Value& tasks() {
  static Value list = Value::list();
  if (!list.empty()) return list;
  for (int i = 0; i < 8; ++i)
    list.push({{"title", "捕获 " + std::to_string(10 * i + 10) + " 条鱼"},
               {"state", i < 2   ? 1
                         : i < 5 ? 0
                                 : 2},
               {"items", itemsOf(Value::list({Grow::GOLD, 1001001 + i % 4}),
                                 Value::list({15'000 * (i + 1), 3}))}});
  return list;
}

void fillTasks(const Parts& page) {
  page.fillList("Panel_left/ListView_tasks", "Panel_task", tasks(), [](Row row, const Value& task) {
    row.setText("Text_title", task["title"]);
    row.fillPanel("Panel_items", "Panel_item", task["items"], showItem, 6);
    // Times are in milliseconds. The first row ends one hour from now, the second two hours, so
    // the rows show different times.
    const int64_t end =
        VQTimeUtil::getCurrentServerTime() + kMillisPerHour * int64_t(row.index + 1);
    showCountdown(row.part<Label>("Text_time"), end, {},
                  [](int64_t millisLeft) { return "剩余 " + durationText(millisLeft); });
    auto& button = row.part<Button>("Button_get");
    const auto state = AwardState(task["state"].toInt());
    // The click only changes this button and its dot. The task keeps its state, so filling the
    // list again shows the reward as it was before.
    setClaimButton(button, state, [&button] {
      setClaimButton(button, AwardState::Claimed, {});
      setRedDot(button, false);
      showEvent("领取");
    });
    setRedDot(button, state == AwardState::Claimable);
  });
}

void fillBag(const Parts& page) {
  Value items = Value::list();
  // Each row of the item table becomes a cell, all with the same count.
  for (const auto& [id, row] : data().csv.table("item"))
    items.push({{"growId", id}, {"value", 12'345}});
  page.fillGrid("Panel_left/ListView_bag", "Panel_cell", items, showItem);
}

void fillPages(const Parts& right) {
  auto& pages = right.part<PageView>("PageView_adverts");
  newCirclePageBar(pages, right.part("Panel_dots"));
  for (int i = 1; i <= 3; ++i) {
    Node& head = right.part("Panel_heads/Node_head" + std::to_string(i)).addChild(newHeadCell());
    showHead(head, i, 4 * i);
  }
}

}  // namespace

// The list keeps its position when another row is selected.
void fillWindow(Node& root) {
  // Static, so the selection outlives the call that fills the window again, and also the page
  // itself.
  static size_t selectedRow = 0;
  root.setScale(0.78f);  // leaves space for the frame of the gallery
  root.setPosition(120, -10);
  const Parts window(root);
  window.fillList("ListView_mails", "Panel_mail", tasks(), [&root](Row row, const Value& mail) {
    row.setText("Text_name", mail["title"]);
    row.setText("Text_time", std::to_string(row.index + 1) + " 天前");
    row.setChosen(row.index == selectedRow);
    // The index is copied, since the handler runs later. Filling again is harmless to the scale
    // and position above, as they are set to fixed values and don't add up.
    row.click([&root, index = row.index] {
      selectedRow = index;
      fillWindow(root);
    });
  });
  // The index is in range: it starts at 0 and later comes only from rows made from this same list.
  const Value& mail = tasks()[selectedRow];
  window.setText("Text_subject", mail["title"]);
  window.setText("Text_words",
                 "恭喜您完成了任务：" + mail["title"].toText() + "。\n请领取您的奖励！");
  window.fillPanel("Panel_items", "Panel_item", mail["items"], showItem);
  setClaimButton(window.part<Button>("Button_get"), AwardState(mail["state"].toInt()),
                 [] { showEvent("领取"); });
}

void fillLobbyComponents(Node& root) {
  const Parts page(root), right(root.child("Panel_right"));
  fillTasks(page);
  fillBag(page);
  // The Parts object is copied into the handler because the local one ends with this function.
  // Both lists are filled beforehand, and a tab only shows one and hides the other.
  page.setTabs({"Button_tab1", "Button_tab2"}, [page](size_t tab) {
    page.setShown("Panel_left/ListView_tasks", tab == 0);
    page.setShown("Panel_left/ListView_bag", tab == 1);
  });
  setBuyButton(right.part<Button>("Button_buy"), 100, 600);
  setBuyButton(right.part<Button>("Button_bought"), 100, 600, true);
  right.click("Button_ask", [] {
    newDialog(
        "还差 20 积分即可获得减价优惠，是否继续购买？", [] { newTip("购买成功", 2); }, [] {},
        {"继续购买", "取消购买"});
  });
  right.click("Button_rules", [] {
    showRules({"特权等级越高，每日补足额度越高。", "每日首次登录时，会进行特权补足。",
               "补足金币时，以登录时的金币数量为准，超过额度的部分不会被扣除。"});
  });
  // The returned function moves the panel. Both handlers hold a copy: the button passes true, a
  // click on the panel itself passes false.
  const auto slide = setUpSlidingPanel(page.part("Panel_side"), Edge::Right);
  right.click("Button_slide", [slide] { slide(true); });
  page.click("Panel_side", [slide] { slide(false); });
  right.click("Button_reward", [] { hall().show_RewardList(tasks()[0]["items"]); });
  setPrice(right.part<Button>("Button_reward"), Grow::DIAMOND, 280);
  right.setCheckBox("CheckBox_sound", true, [](bool on) { showEvent(on ? "音效开" : "音效关"); });
  // 65 seconds, so the change from above a minute to below it can be seen after five seconds.
  showCountdown(right.part<Label>("Text_left"), VQTimeUtil::getCurrentServerTime() + 65'000);
  // Sets the amount of gold in the player's data before the label is bound to it.
  data().player.setGrow(Grow::GOLD, 20'000);
  bindCount(right.part<Label>("Text_gold"), Grow::GOLD);
  fillPages(right);
}
