// A draw of fortune sticks. Each has a character, and characters can be exchanged for prizes.
#include "engine/layout/Skeleton.h"
#include "module/hall2/script/managers/PayWayManager.h"
#include "module/hall2/script/views/activities/RevealPage.h"
#include "module/hall2/script/views/activities/Tokens.h"

namespace {

// kAllAtOnce has two uses: drawSticks sends it as the number of draws, and exchange sends it in
// place of an offer's id. kNoLimit is only compared with an offer's limitCount, so the equal
// values never meet.
constexpr int kDrawStickId = 1001630, kAllAtOnce = -1, kNoLimit = -1;
// The stick that a draw costs, then those with a character.
constexpr Token kSticks[] = {{kDrawStickId, "Activity/new/CQMB/yunqian.png"},
                             {1001631, "Activity/new/CQMB/tao.png"},
                             {1001632, "Activity/new/CQMB/f.png"},
                             {1001633, "Activity/new/CQMB/guan.png"},
                             {1001634, "Activity/new/CQMB/cai.png"}};

// Used for the player's sticks and for the costs of offers, so both take their pictures from
// kSticks.
void showStick(const Row& row, const Value& item) {
  showItem(row, withTokenPicture(item, kSticks), kFullAmountStyle);
}

class CQMB : public RevealPage {
 public:
  CQMB() : RevealPage({"hall2/res/Activity/new/CQMB/CQMB.csb", "active_draw_lot"}) {}

 private:
  void show(const Value& info) override {
    // ownSticks is an object of its own, while offers is a reference into info.
    const Value ownSticks = itemsOf(info), &offers = info["exchageInfo"];
    // Built from kSticks, not from what the player owns, so there is an entry for each of the four
    // characters, in a fixed order. The stick that pays for draws is left out, since it has its
    // own counter below.
    Value characterSticks = Value::list();
    for (const Token& stick : kSticks)
      if (stick.id != kDrawStickId)
        characterSticks.push({{"growId", stick.id}, {"value", amountOf(ownSticks, stick.id)}});
    showPeriod("Text_activeTime", PeriodFormat::MonthDay, "");
    setEntryRedDot(hasTokensToSpend(info) || entry()["state"] == 1);
    setText("Panel_draw/Text_count", amountOf(ownSticks, kDrawStickId));
    fillPanel("Panel_sticks", "Panel_stick", characterSticks, showStick, 10);
    fillPanel("Panel_held", "Panel_kind", characterSticks, showStick, 4);
    // The first element spells out std::pair, and the type of the other two follows from it. count
    // is captured by value because the handler runs after the loop has ended.
    for (const auto& [button, count] :
         {std::pair("Button_once", 1), {"Button_tence", 10}, {"Button_all", kAllAtOnce}})
      click(button, SoundCue::None, [=, this] { drawSticks(count); });
    fillPanel("Panel_packs", "Panel_pack", firstFew(info["shopInfo"], 3), fillPack, 4);

    fillPanel("Panel_shown", "Panel_item", firstFew(prizesOf(offers[0]), 2),
              showItemWithUsualAmount, 10);
    fillList("ListView_offers", "Panel_offer", offers,
             [this](const Row& row, const Value& offer) { fillOffer(row, offer); });
    click("Button_open", SoundCue::Open, [this] { setShown("Image_dh", true); });
    click("Button_back", SoundCue::Close, [this] { setShown("Image_dh", false); });
    // Exchanging everything spends all matching sticks at once, so it is sent only after the
    // player has confirmed the dialog. It goes through the same method as a single offer.
    click("Button_dhAll", SoundCue::Open,
          [this] { newDialog(*this, "是否将所有签兑换", [this] { exchange(kAllAtOnce); }); });
  }

  static Value prizesOf(const Value& offer) {
    return itemsOf(offer["awardGrowId"], offer["awardGrowValue"]);
  }

  static void fillPack(const Row& row, const Value& pack) {
    const Value& amounts = pack["growValue"];  // of gold, and of sticks
    row.setText("Text_s", "赠送" + amounts[1].toText("0") + "支");
    row.setText("Button_buy",
                yuanText(pack["price"].toInt(), "元购") + amountText(amounts[0].toInt()) + "金币");
    // The handler gets the id as a plain int, so it doesn't need the pack after the row has been
    // filled.
    row.click("Button_buy", SoundCue::Open,
              [id = int(pack["shopId"].toInt())] { payShopGoods(id); });
  }

  void fillOffer(const Row& row, const Value& offer) {
    // exchangesLeft means something only if there is a limit, so both uses below test kNoLimit
    // first. With a limit of 5 and 2 exchanges made, the text says 3 left. With a limit of -1 it
    // would be -3, yet the button stays enabled and the text says unlimited.
    const int64_t limit = offer["limitCount"].toInt(),
                  exchangesLeft = limit - offer["alreadyExchangeCount"].toInt();
    row.fillPanel("Panel_costs", "Panel_item", itemsOf(offer["costGrowId"], offer["costGrowValue"]),
                  showStick, 4);
    row.fillPanel("Panel_awards", "Panel_item", prizesOf(offer), showItemWithUsualAmount, 4);
    row.setText("Text_times",
                limit == kNoLimit ? "无限次" : "剩余" + std::to_string(exchangesLeft) + "次");
    row.setEnabled("Button_dh", limit == kNoLimit || exchangesLeft > 0);
    row.click("Button_dh", SoundCue::Open, [this, id = offer["exchangeId"]] { exchange(id); });
  }

  // count is 1, 10 or kAllAtOnce, and is sent as it is. The record changes only in onEnded, from
  // the token counts in the reply, so nothing is subtracted locally.
  void drawSticks(int count) {
    requestAndReveal(
        "active_draw_lot_lottery", {{"lotteryCount", count}},
        {.playAndGetSeconds =
             [this](const Value&) {
               // The length is stated by hand and is the same for any number of draws, so a change
               // of the animation needs a change of the seconds returned.
               part<Skeleton>("Node_cqAnim").play("animation", Skeleton::Play::Once);
               return 1.5;
             },
         .onEnded = [this](const Value& reply) { changeRecord(updateTokenCounts, reply); },
         .getPrizes =
             [](const Value& reply) {
               return prizesWithoutSpentToken(reply, kSticks, kDrawStickId);
             }});
  }

  // Takes the id of one offer, or kAllAtOnce for all of them. Both the stick counts and the
  // offers' exchange counts are then updated from the reply.
  void exchange(const Value& offerId) {
    claimReward("active_draw_lot_exchange", {{"exchangeId", offerId}},
                [](Value& info, const Value& reply) {
                  updateTokenCounts(info, reply);
                  // Offers are found by the ids in the reply, not by offerId: after exchanging
                  // all, offerId is -1 and several offers can have changed.
                  for (const Value& offer : reply["exchageCountUpdateData"])
                    setFieldById(info.at("exchageInfo"), {"exchangeId", offer["exchangeId"]},
                                 {"alreadyExchangeCount", offer["alreadyExchangeCount"]});
                });
  }
};

}  // namespace

REGISTER_ACTIVITY(28, CQMB, "抽签祈福");
