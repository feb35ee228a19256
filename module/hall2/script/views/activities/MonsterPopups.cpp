#include "module/hall2/script/views/activities/MonsterPopups.h"

#include "module/hall2/script/component/RankBoard.h"

std::string monsterName(int64_t level) {
  constexpr const char* kNames[] = {"萌新小兽", "浅水怪兽", "海湾兽王", "深海神兽", "海底异兽",
                                    "熔岩魔兽", "远古巨兽", "传奇海兽", "终极怪兽"};
  return level >= 1 && level <= int64_t(std::size(kNames)) ? kNames[level - 1] : "";
}

void GetCannon::showView(const Value& info) {
  constexpr int kDailyLimitType = 1;
  fillPanel("Panel_gifts", "Panel_gift", info["gifts"], [](const Row& row, const Value& pack) {
    const int64_t purchaseCount = pack["alreadyBuyCount"].toInt(),
                  limit = pack["limitCount"].toInt();
    auto& button = row.part<Button>("Button_buy");
    showGoods(row, pack, {"元购买", yuanText(pack["price"].toInt(), "元购买").c_str()});
    row.setText("Text_name", row.index == 0 ? "初级礼包" : "高级礼包");
    row.setText("Text_limit", (pack["giftLimitType"] == kDailyLimitType ? "每日限购" : "每期限购") +
                                  std::to_string(purchaseCount) + "/" + std::to_string(limit));
    if (purchaseCount < limit) return;
    button.setEnabled(true);
    button.onClick = [] { newTip("商品已售罄！"); };
  });
  showRebates(info["chargeRebates"], info["totalCharge"].toInt());
  click("Button_receive", SoundCue::Open, [this] {
    claim(*this, "active_drive_monster_get_charge_award", {}, [this](const Value&) { claimed(); });
  });
}

// The list is scrolled to the first reward that isn't claimed.
void GetCannon::showRebates(const Value& rebates, int64_t paidTotal) {
  const auto isClaimed = [](const Value& rebate) { return rebate["alreadyGetAward"].toBool(); };
  fillList("ListView_item", "Panel_item", rebates, [&](const Row& row, const Value& rebate) {
    row.setText("Text_add_yuan",
                std::to_string(paidTotal) + "/" + rebate["needCharge"].toText() + "元", 130);
    row.fillPanel("Panel_items", "Panel_cell", itemsOf(rebate), showItem, 4);
    row.part("Panel_items").setOpacity(isClaimed(rebate) ? 110 : 255);
    row.setShown("Image_get", isClaimed(rebate));
  });
  constexpr size_t kVisibleRows = 3;
  const auto firstUnclaimedIndex = std::ranges::find_if_not(rebates, isClaimed) - rebates.begin();
  if (rebates.size() > kVisibleRows && firstUnclaimedIndex < int64_t(rebates.size()))
    part<ListView>("ListView_item")
        .jumpToPercent(std::min(
            100.f, 100 * float(firstUnclaimedIndex) / float(rebates.size() - kVisibleRows)));
}

void MonsterRank::setMsg(const Value& rankInfo) {
  const Value& ranks = rankInfo["ranks"];
  setText("score_data", "我的积分：" + rankInfo["rankScore"].toText("0"));
  setText("rank_data", "我的名次：" + ownPlaceText(ranks));
  showLeaderboard(*this, leaderboardRows(ranks));
}

namespace {

// The result of throwing all balls, or of a throw that has beaten a monster.
class GetAward : public ViewBase {
 public:
  GetAward()
      : ViewBase("hall2/res/Activity/new/DriveMonster/popWindows/driveMonsterPopLayer.csb") {}

 protected:
  void onCreate() override {
    const Value& result = arguments();
    const bool isLevelPassed = result["passLevel"].toBool();
    closeBy("quick_begin");
    closeOnMaskTap(SoundCue::Close);
    setText("Text_title", isLevelPassed ? "闯关成功" : "开炮成功");
    part<RichText>("Text_content").addInOneStep([&] { writeResult(result, isLevelPassed); });
    fillPanel("Panel_items", "Panel_item", itemsOf(result), showItem, 8);
    playCue(SoundCue::Reward);
  }

 private:
  void writeResult(const Value& result, bool isLevelPassed) const {
    auto& text = part<RichText>("Text_content");
    const auto write = [&text](std::string_view words) { text.addText(words, {}); };
    const auto writeHighlighted = [&text](const std::string& words) {
      text.addText(words, {.color = {255, 215, 94}, .fontSize = 28});
    };
    text.setAlign(Align::Center);
    if (isLevelPassed) {
      const int64_t passedLevel =
          result["curLevel"].toInt() - (result["repeatLevel"].toBool() ? 0 : 1);
      write("恭喜您通过");
      writeHighlighted("\"关卡" + std::to_string(passedLevel) + ":" + monsterName(passedLevel) +
                       "\"\n");
    }
    write("消耗炮弹");
    writeHighlighted(result["costCannonBall"].toText("0"));
    write("个，造成伤害");
    writeHighlighted(result["hurtMonsterHp"].toText("0"));
    write("，获得积分");
    writeHighlighted(result["addRankScore"].toText("0"));
  }
};

}  // namespace

REGISTER_VIEW(GetAward);
REGISTER_VIEW(GetCannon);
REGISTER_VIEW(MonsterRank);
