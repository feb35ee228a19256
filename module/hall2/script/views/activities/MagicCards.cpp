// Packs with magic cards. Each includes some divinations. A divination gives gold, multiplied by
// the rate of the drawn star.
#include "module/hall2/script/component/RunningLight.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/hall2/script/views/activities/RevealPage.h"
#include "module/public/script/utils/Markup.h"

namespace {

constexpr const char* kStars[] = {"一星", "二星", "三星", "四星", "五星"};

// The most gold that players can get with a warhead.
const char* warheadGold(int growId) {
  constexpr std::pair<int, const char*> kWarheadGold[] = {
      {1001010, "150万"},  {1001011, "400万"},  {1001012, "800万"},  {1001013, "1亿"},
      {1001015, "3000万"}, {1001016, "6000万"}, {1001017, "6000万"}, {1001990, "7000万"}};
  for (const auto& [id, gold] : kWarheadGold)
    if (id == growId) return gold;
  return nullptr;
}

class MFZB : public RevealPage {
 public:
  MFZB() : RevealPage({"hall2/res/Activity/new/XN/MFZB/MFZB.csb", "active_divination_info"}) {}

 private:
  void show(const Value& info) override {
    const Value cards = firstFew(info["shopInfo"], 3);
    if (!chosenShopId_)
      chosenShopId_ = info["showShopId"].toInt() == 0 ? cards[0]["shopId"] : info["showShopId"];
    showPeriod("Text_activeTime");
    setText("Text_limit", "限购 " + info["currAlreadyBuyTimes"].toText("0") + "/" +
                              info["allLimitTimes"].toText("0"));
    setEntryRedDot(std::ranges::any_of(cards, hasDivinations));
    fillPanel(
        "Panel_cards", "Panel_card", cards,
        [this](const Row& row, const Value& card) {
          row.setText("Text_card", yuanText(card["price"].toInt(), "元魔法牌"), 120);
          row.setPicture("Image_icon", itemIcon(int(card["growId"][0].toInt())));
          row.setChosen(card["shopId"] == chosenShopId_);
          setRedDot(row.node, hasDivinations(card));
          row.click([this, id = card["shopId"]] {
            chosenShopId_ = id;
            show(this->info());
          });
        },
        12);
    fillPanel(
        "Panel_rates", "Panel_rate", rates(),
        [](const Row& row, const Value& rate) {
          row.setText("Text_num", kStars[row.index] + ("运势：x" + rate.toText()) + "倍");
          if (row.index == 4) row.part("Text_num").setColor({124, 255, 176});
        },
        10);
    const auto card = std::ranges::find(cards, chosenShopId_,
                                        [](const Value& candidate) { return candidate["shopId"]; });
    for (const char* panel : {"Panel_left", "Panel_star"}) setShown(panel, card != cards.end());
    if (card != cards.end()) showCard(*card);
    click("Button_help", SoundCue::Open, [] { showActivityRules("divination"); });
  }
  Value rates() const { return firstFew(info()["rates"], std::size(kStars)); }
  static bool hasDivinations(const Value& card) { return card["residueTimes"].toInt() > 0; }

  void showCard(const Value& card) {
    showRewards(itemsOf(card));
    setBuyButton(part<Button>("Button_buy"), int(card["shopId"].toInt()), card["price"].toInt());
    if (info()["currAlreadyBuyTimes"].toInt() >= info()["allLimitTimes"].toInt())
      click("Button_buy", SoundCue::Open, [] { newTip("无购买次数"); });

    const Value rates = this->rates();
    const auto goldFor = [&](const Value& rate) {
      return amountText(card["divinationGold"].toInt() * rate.toInt());
    };
    lights_.clear();
    fillPanel(
        "Panel_stars", "Panel_item", rates,
        [&, this](const Row& row, const Value& rate) {
          row.setText("Text_stars", kStars[row.index]);
          row.setText("Text_num", "金币x" + goldFor(rate), 116);
          lights_.push_back({row.index + 1, &row.part("Image_flash")});
        },
        8);
    showMarkup("Rich_best",
               "最高可得<a color=#baff00>" + goldFor(rates[rates.size() - 1]) + "</a>金币");
    setText("Image_ball/Text_count", card["residueTimes"].toText("0") + "次");
    click("Image_ball", SoundCue::Open, [this, card] { divine(card); });
  }

  // The first reward is the main one and is shown separately.
  void showRewards(Value rewards) {
    const int mainId = int(rewards[0]["growId"].toInt());
    showItemExactly(Row(part("Panel_main"), 0), rewards[0]);
    const char* blastGold = warheadGold(mainId);
    setShown("Rich_blast", blastGold);
    if (blastGold)
      showMarkup("Rich_blast", std::string("最高可炸<a color=#fffc00>") + blastGold + "</a>金币");
    if (!rewards.empty()) rewards.eraseAt(0);
    fillPanel("Panel_left/Panel_items", "Panel_item", firstFew(rewards, 4), showItemExactly, 2);
  }

  void showMarkup(std::string_view name, const std::string& markup) const {
    setMarkup(part<RichText>(name), markup, {{255, 255, 255}, 18});
  }

  void divine(const Value& card) {
    if (!hasDivinations(card)) return newTip("占卜次数不足");
    askAndReveal(
        "active_divination_star", {{"shopId", card["shopId"]}, {"times", 1}},
        {.play = [this](const Value& reply) { return showStar(reply["receiveStarIds"][0]); },
         .change =
             [id = card["shopId"]](Value& info, const Value& reply) {
               setFieldById(info.at("shopInfo"), {"shopId", id},
                            {"residueTimes", reply["residueTimes"]});
             }});
  }

  double showStar(const Value& star) {
    const double seconds = runLight(*this, {.lights = lights_, .won = star, .stepSeconds = 0.3});
    const auto pulse = sequence(scaleTo(0.3, 1.08f), scaleTo(0.3, 1));
    part("Image_ball").runAction(repeat(pulse, int(seconds / 0.6)));
    return seconds;
  }

  Value chosenShopId_;  // of the selected card
  std::vector<LightRun::Light> lights_;
};

}  // namespace

REGISTER_ACTIVITY(35, MFZB, "魔法占卜");
