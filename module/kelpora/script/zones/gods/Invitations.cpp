// Gods who are caught often enough in a day leave a gift, once each.
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/hall2/script/utils/Awards.h"
#include "module/kelpora/script/zones/ZoneWindow.h"
#include "module/kelpora/script/zones/gods/YaoChi.h"
#include "module/public/script/utils/Markup.h"
#include "module/sdk/pb/Cmd.h"

namespace {

constexpr const char *kGifts = "fish_god_invite", *kTake = "fish_god_invite_receive";

const bool news = Room::hears({
    keeps(kGifts),  // what it lists are offers
    {kTake,
     [](Room&, const Value& reply) {
       if (codeOf(reply) == 0) cmd(kGifts);
     }},
});

// A god is known by his place in the lists; his number is only what the server wants back.
Value gifts() {
  const Value& info = data().zones.get(kGifts);
  const Value &ids = info["godIds"], &wanted = info["targetTimes"], &done = info["finishTimes"],
              &taken = info["receive"];
  Value gifts = Value::list();
  for (size_t i = 0; i < std::min({ids.size(), wanted.size(), done.size(), taken.size()}); ++i) {
    const AwardState state = taken[i] != 0                          ? AwardState::Taken
                             : done[i].toInt() >= wanted[i].toInt() ? AwardState::Ready
                                                                    : AwardState::Ahead;
    gifts.push(
        {{"godId", ids[i]}, {"wanted", wanted[i]}, {"done", done[i]}, {"state", int(state)}});
  }
  return gifts;
}

struct God {
  const char *name, *words;
};
constexpr God kGods[] = {
    {"财神", "请来财神后根据奖盘情况\n最高可得<div fontcolor=#fcff00>999倍</div>金币收益"},
    {"福神",
     "请来福神后根据奖盘情况\n获得金币和积分收益\n"
     "最高可得<div fontcolor=#fcff00>700倍</div>金币收益"},
    {"海神", "请来海神后有几率获得\n<div fontcolor=#fcff00>九雷秘卷</div>、海神弹头\n等道具奖励"},
    {"赌神", "请来赌神后根据骰子点数\n可获得<div fontcolor=#fcff00>200~1200倍</div>金币收益"},
    {"酒神", "请来酒神后可获得金币和积分\n收益并召唤出4只<div fontcolor=#fcff00>高奖励醉鱼</div>"},
    {"火神",
     "请来火神后根据牌面情况\n最高可得<div fontcolor=#fcff00>700倍</div>金币\n和固定积分收益"},
};

class Invitations : public ZonePage {
 public:
  Invitations() : ZonePage("kelpora/res/zones/gods/Invitations.csb", kGifts) {}

 private:
  // At midnight everything begins anew.
  void build() override {
    performWithDelay([this] { reload(); }, double(secondsToNextDay() + 1));
  }

  void show() override {
    const Value items = itemsOf(info());
    fillList("ListView_list", "Panel_god", firstFew(gifts(), items.size()),
             [this, items](Row row, const Value& gift) {
               showGod(row);
               row.fillPanel("Panel_items", "Panel_item", Value::list({items[row.index]}),
                             showItem);
               showState(row, gift);
             });
  }

  static void showGod(const Row& row) {
    const bool isKnown = row.index < std::size(kGods);
    row.setShown("Image_icon", isKnown);
    if (!isKnown) return;
    const God& god = kGods[row.index];
    row.setPicture("Image_icon",
                   "kelpora/res/zones/gods/god" + std::to_string(row.index + 1) + ".png");
    row.setText("Text_name", god.name);
    addMarkup(row.part<RichText>("Text_words"), god.words,
              {.color = {255, 255, 255}, .fontSize = 19});
  }

  void showState(const Row& row, const Value& gift) {
    const auto state = AwardState(gift["state"].toInt());
    const bool isAhead = state == AwardState::Ahead;
    row.setText("Text_word1", isAhead ? gift["done"].toText() + "/" + gift["wanted"].toText() : "");
    row.setText("Text_word2", isAhead ? "（请出" + gift["wanted"].toText() + "次可领取）" : "");
    row.setShown("But_getAward", !isAhead);
    claimButton(row.part<Button>("But_getAward"), state, [this, id = gift["godId"]] {
      deal({.request = kTake, .record = {{"godId", id}}});
    });
  }
};
const bool invitations = addZonePage<Invitations>("popupYaoChiShenDi", {1, "玉旨神将", hasGift});

}  // namespace

bool hasGift() { return hasReady(gifts()); }
