// Packs with magic cards. Each includes some divinations. A divination gives gold, times
// the multiplier of the drawn star.
#include "module/hall2/script/component/RunningLight.h"
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/hall2/script/views/activities/RevealPage.h"
#include "module/public/script/utils/Markup.h"

namespace {

constexpr const char* kStarNames[] = {"一星", "二星", "三星", "四星", "五星"};

// The most gold that players can get with a warhead.
const char* maxWarheadGoldText(int growId) {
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
    if (!chosenCardShopId_)
      chosenCardShopId_ = info["showShopId"].toInt() == 0 ? cards[0]["shopId"] : info["showShopId"];
    showPeriod("Text_activeTime");
    setText("Text_limit", "限购 " + info["currAlreadyBuyTimes"].toText("0") + "/" +
                              info["allLimitTimes"].toText("0"));
    setEntryRedDot(std::ranges::any_of(cards, hasDivinationsLeft));
    fillPanel(
        "Panel_cards", "Panel_card", cards,
        [this](const Row& row, const Value& card) {
          row.setText("Text_card", yuanText(card["price"].toInt(), "元魔法牌"), 120);
          row.setPicture("Image_icon", itemIconPath(int(card["growId"][0].toInt())));
          row.setChosen(card["shopId"] == chosenCardShopId_);
          row.part("Image_chosen")
              .runAction(repeatForever(sequence(fadeTo(0.5, 180), fadeTo(0.5, 255))));
          setRedDot(row.node, hasDivinationsLeft(card));
          row.click([this, id = card["shopId"]] {
            chosenCardShopId_ = id;
            show(currentInfo());
          });
        },
        12);
    fillPanel(
        "Panel_rates", "Panel_rate", starMultipliers(),
        [](const Row& row, const Value& multiplier) {
          row.setText("Text_num", kStarNames[row.index] + ("运势：x" + multiplier.toText()) + "倍");
          if (row.index == 4) row.part("Text_num").setColor({124, 255, 176});
        },
        10);
    const auto chosenCard = std::ranges::find(
        cards, chosenCardShopId_, [](const Value& candidate) { return candidate["shopId"]; });
    for (const char* panel : {"Panel_left", "Panel_star"})
      setShown(panel, chosenCard != cards.end());
    if (chosenCard != cards.end()) showCard(*chosenCard);
    click("Button_help", SoundCue::Open, [] { showActivityRules("divination"); });
  }
  Value starMultipliers() const { return firstFew(currentInfo()["rates"], std::size(kStarNames)); }
  static bool hasDivinationsLeft(const Value& card) { return card["residueTimes"].toInt() > 0; }

  void showCard(const Value& card) {
    showRewards(itemsOf(card));
    setBuyButton(part<Button>("Button_buy"), int(card["shopId"].toInt()), card["price"].toInt());
    if (currentInfo()["currAlreadyBuyTimes"].toInt() >= currentInfo()["allLimitTimes"].toInt())
      click("Button_buy", SoundCue::Open, [] { newTip("无购买次数"); });

    const Value multipliers = starMultipliers();
    const auto goldTextFor = [&](const Value& multiplier) {
      return amountText(card["divinationGold"].toInt() * multiplier.toInt());
    };
    lights_.clear();
    fillPanel(
        "Panel_stars", "Panel_item", multipliers,
        [&, this](const Row& row, const Value& multiplier) {
          row.setText("Text_stars", kStarNames[row.index]);
          row.setText("Text_num", "金币x" + goldTextFor(multiplier), 116);
          lights_.push_back({row.index + 1, &row.part("Image_flash")});
        },
        8);
    showMarkup("Rich_best", "最高可得<a color=#baff00>" +
                                goldTextFor(multipliers[multipliers.size() - 1]) + "</a>金币");
    setText("Image_ball/Text_count", card["residueTimes"].toText("0") + "次");
    click("Image_ball", SoundCue::Open, [this, card] { startDivination(card); });
  }

  // The first reward is the main one and is shown separately.
  void showRewards(Value rewards) {
    const int mainItemId = int(rewards[0]["growId"].toInt());
    showItemWithUsualAmount(Row(part("Panel_main")), rewards[0]);
    const char* maxGoldText = maxWarheadGoldText(mainItemId);
    setShown("Rich_blast", maxGoldText);
    if (maxGoldText)
      showMarkup("Rich_blast", std::string("最高可炸<a color=#fffc00>") + maxGoldText + "</a>金币");
    if (!rewards.empty()) rewards.eraseAt(0);
    fillPanel("Panel_left/Panel_items", "Panel_item", firstFew(rewards, 4), showItemWithUsualAmount,
              2);
  }

  void showMarkup(std::string_view name, const std::string& markup) const {
    setMarkup(part<RichText>(name), markup, {{255, 255, 255}, 18});
  }

  void startDivination(const Value& card) {
    if (!hasDivinationsLeft(card)) return newTip("占卜次数不足");
    requestAndReveal(
        "active_divination_star", {{"shopId", card["shopId"]}, {"times", 1}},
        {.playAndGetSeconds =
             [this](const Value& reply) { return playDrawAnimation(reply["receiveStarIds"][0]); },
         .applyChange =
             [id = card["shopId"]](Value& info, const Value& reply) {
               setFieldById(info.at("shopInfo"), {"shopId", id},
                            {"residueTimes", reply["residueTimes"]});
             }});
  }

  double playDrawAnimation(const Value& starNumber) {
    const double seconds =
        runLight(*this, {.lights = lights_, .wonPrizeIds = starNumber, .stepSeconds = 0.3});
    const auto pulse = sequence(scaleTo(0.3, 1.08f), scaleTo(0.3, 1));
    part("Image_ball").runAction(repeat(pulse, int(seconds / 0.6)));
    return seconds;
  }

  Value chosenCardShopId_;
  std::vector<LightRun::Light> lights_;
};

}  // namespace

REGISTER_ACTIVITY(35, MFZB, "魔法占卜");
