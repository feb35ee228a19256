// A draw of fortune sticks. Each has a character, and characters can be exchanged for prizes.
#include "engine/anim/Skeleton.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/views/activities/RevealPage.h"
#include "module/hall2/script/views/activities/Tokens.h"

namespace {

constexpr int kStickId = 1001630, kAll = -1, kNoLimit = -1;
constexpr Token kSticks[] = {{kStickId, "Activity/new/CQMB/yunqian.png"},
                             {1001631, "Activity/new/CQMB/tao.png"},
                             {1001632, "Activity/new/CQMB/f.png"},
                             {1001633, "Activity/new/CQMB/guan.png"},
                             {1001634, "Activity/new/CQMB/cai.png"}};

void showStick(const Row& row, const Value& item) {
  showItem(row, withPicture(item, kSticks), kFullStyle);
}

class CQMB : public RevealPage {
 public:
  CQMB() : RevealPage({"hall2/res/Activity/new/CQMB/CQMB.csb", "active_draw_lot"}) {}

 private:
  void show(const Value& info) override {
    const Value ownTokens = itemsOf(info), &offers = info["exchageInfo"];
    Value characters = Value::list();
    for (const Token& stick : kSticks)
      if (stick.id != kStickId)
        characters.push({{"growId", stick.id}, {"value", amountOf(ownTokens, stick.id)}});
    showPeriod("Text_activeTime", Period::MonthDay, "");
    setEntryRedDot(hasTokens(info) || entry()["state"] == 1);
    setText("Panel_draw/Text_count", amountOf(ownTokens, kStickId));
    fillPanel("Panel_sticks", "Panel_stick", characters, showStick, 10);
    fillPanel("Panel_held", "Panel_kind", characters, showStick, 4);
    for (const auto& [button, count] :
         {std::pair("Button_once", 1), {"Button_tence", 10}, {"Button_all", kAll}})
      click(button, SoundCue::None, [=, this] { drawSticks(count); });
    fillPanel("Panel_packs", "Panel_pack", firstFew(info["shopInfo"], 3), fillPack, 4);

    fillPanel("Panel_shown", "Panel_item", firstFew(prizesOf(offers[0]), 2), showItemExactly, 10);
    fillList("ListView_offers", "Panel_offer", offers,
             [this](const Row& row, const Value& offer) { fillOffer(row, offer); });
    click("Button_open", SoundCue::Open, [this] { setShown("Image_dh", true); });
    click("Button_back", SoundCue::Close, [this] { setShown("Image_dh", false); });
    click("Button_dhAll", SoundCue::Open,
          [this] { newDialog(*this, "是否将所有签兑换", [this] { exchange(kAll); }); });
  }

  static Value prizesOf(const Value& offer) {
    return itemsOf(offer["awardGrowId"], offer["awardGrowValue"]);
  }

  static void fillPack(const Row& row, const Value& pack) {
    const Value& amounts = pack["growValue"];
    row.setText("Text_s", "赠送" + amounts[1].toText("0") + "支");
    row.setText("Button_buy",
                yuanText(pack["price"].toInt(), "元购") + amountText(amounts[0].toInt()) + "金币");
    row.click("Button_buy", SoundCue::Open,
              [id = int(pack["shopId"].toInt())] { data().shop.payShopGoods(id); });
  }

  void fillOffer(const Row& row, const Value& offer) {
    const int64_t limit = offer["limitCount"].toInt(),
                  exchangesLeft = limit - offer["alreadyExchangeCount"].toInt();
    row.fillPanel("Panel_costs", "Panel_item", itemsOf(offer["costGrowId"], offer["costGrowValue"]),
                  showStick, 4);
    row.fillPanel("Panel_awards", "Panel_item", prizesOf(offer), showItemExactly, 4);
    row.setText("Text_times",
                limit == kNoLimit ? "无限次" : "剩余" + std::to_string(exchangesLeft) + "次");
    row.setEnabled("Button_dh", limit == kNoLimit || exchangesLeft > 0);
    row.click("Button_dh", SoundCue::Open, [this, id = offer["exchangeId"]] { exchange(id); });
  }

  void drawSticks(int count) {
    askAndReveal(
        "active_draw_lot_lottery", {{"lotteryCount", count}},
        {.play =
             [this](const Value&) {
               part<Skeleton>("Node_cqAnim").play("animation", Skeleton::Play::Once);
               return 1.5;
             },
         .ended = [this](const Value& reply) { change(storeTokenCounts, reply); },
         .prizes = [](const Value& reply) { return prizesWithoutCost(reply, kSticks, kStickId); }});
  }

  void exchange(const Value& id) {
    claimReward("active_draw_lot_exchange", {{"exchangeId", id}},
                [](Value& info, const Value& reply) {
                  storeTokenCounts(info, reply);
                  for (const Value& offer : reply["exchageCountUpdateData"])
                    setFieldById(info.at("exchageInfo"), {"exchangeId", offer["exchangeId"]},
                                 {"alreadyExchangeCount", offer["alreadyExchangeCount"]});
                });
  }
};

}  // namespace

REGISTER_ACTIVITY(28, CQMB, "抽签祈福");
