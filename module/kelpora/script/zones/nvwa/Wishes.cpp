// Each wish lights one of five lamps. When all of them are lit, the player gets more, and the lamps
// go out.
#include <map>

#include "engine/anim/Skeleton.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/bonus/RewardBanner.h"
#include "module/kelpora/script/zones/nvwa/Beads.h"

namespace {

constexpr const char* kInfoRequest = "nuwa_wish_info";
constexpr int kLamps = 5;

const bool handlers = Room::addHandlers({
    storeReply(kInfoRequest),
    {"nuwa_wish_award",
     [](Room&, const Value& reply) {
       Value info = data().zones.get(kInfoRequest);
       if (resultCode(reply) != 0 || info.isNull() || !reply.has("wishId")) return;
       info.set("wishId", reply["wishId"]);
       info.set("wishValue", reply["wishValue"]);
       data().zones.set(kInfoRequest, info);
     }},
});

Value wonByWishes(const Value& reply) {
  Value won = lampPrizes(reply);
  for (const Value& item : itemsOf(reply["wishGrowId"], reply["wishGrowValue"])) won.push(item);
  return won;
}

void showPrizes(const Value& reply) {
  if (!reply["wishAwards"].empty() || !reply["wishGrowId"].empty())
    showBanner("popupNvWaSecretSeaGet", reply);
}

class Wishes : public ZonePage {
 public:
  Wishes() : ZonePage("kelpora/res/zones/nvwa/Wishes.csb", kInfoRequest) {}

 private:
  int times() const {
    constexpr int kTimes[] = {1, 3, 5};
    return kTimes[choice().toInt()];
  }
  static Value holyBeadPrice() { return priceIn(Grow::Sheng_LingZhu, 1); }

  void build() override {
    click("Button_rule", SoundCue::Open, [] { showZoneRules("WishesRule"); });
    setTabs(
        {"Button_select1", "Button_select2", "Button_select3"},
        [this](size_t tab) {
          choice() = tab;
          refresh();
        },
        size_t(choice().toInt()));
    // Shows the new number of beads immediately, although the page isn't redrawn during the
    // animation.
    observe(data().player.changed, [this](int growId) {
      if (growId != Grow::GOLD && window().isAnimating()) showBeads(*this);
    });
    click("But_xuYuan1", SoundCue::Open, [this] {
      smallBeadCount() < times() ? newTip("您的小灵珠不足！") : makeWish(times(), 1, {});
    });
    click("But_xuYuan2", SoundCue::Open, [this] { makeWish(1, 2, holyBeadPrice()); });
  }

  void show() override {
    showBeads(*this);
    const Value extra = itemsOf(info()["extraGrowId"], info()["extraGrowValue"]);
    const char* const slots[] = {"Image_wDAward", "Image_fAward", "Image_cAward"};
    for (size_t i = 0; i < std::size(slots); ++i) {
      setShown(slots[i], i < extra.size());
      if (i < extra.size()) showItem(Row(part(slots[i]), i), extra[i]);
    }
    fillPanel("Panel_canGet", "Panel_item",
              firstFew(itemsOf(info()["wishAwardGrowId"], info()["wishAwardGrowValue"]), 8),
              showItem, 4);
    setText("Text_cost", "消耗五灵珠" + std::to_string(times()) + "个");
    showOffer("But_xuYuan1", "Skeleton_ready1", smallBeadCount() >= times());
    showOffer("But_xuYuan2", "Skeleton_ready2", canAfford(holyBeadPrice()));
    for (int lamp = 1; lamp <= kLamps; ++lamp) setLit(lamp, false);
    for (const Value& lamp : itemsOf(info()["wishId"], info()["wishValue"]))
      setLit(lamp["growId"].toInt(), lamp["value"] != 0);
  }

  void showOffer(const char* button, const char* glow, bool canPay) {
    setEnabled(button, canPay);
    setShown(glow, canPay);
  }

  static std::string lampPath(int64_t lamp) { return "Panel_deng" + std::to_string(lamp); }

  // Ignores unknown lamps, because the number comes from the server.
  void setLit(int64_t lamp, bool isLit, int times = 1) {
    if (lamp < 1 || lamp > kLamps) return;
    const std::string path = lampPath(lamp);
    setShown(path + "/Image_lit", isLit);
    showItemIcon(part<Sprite>(path + "/Image_icon"), kBeads[size_t(lamp - 1)]);
    setText(path + "/Text_word", times > 1 ? "X" + std::to_string(times) : "");
  }

  void makeWish(int times, int type, const Value& price) {
    trade({.request = "nuwa_wish_award",
           .record = {{"times", times}, {"wishType", type}},
           .price = price,
           .tooFew = "您的圣灵珠不足！",
           .won = wonByWishes,
           .showPrizes = showPrizes},
          [this](const Value& reply, const Done& done) { showWishes(reply["wishAwards"], done); });
  }

  void showWishes(const Value& wishes, const Done& done) {
    constexpr double kBlessingSeconds = 1.5, kPauseSeconds = 0.5;
    showBeads(*this);
    const auto completing = std::ranges::find_if(
        wishes, [](const Value& wish) { return wish["allGrowId"].toInt() > 0; });
    const bool areAllLit = completing != wishes.end();
    const size_t wishesUntilFull = size_t(completing - wishes.begin()) + areAllLit;
    const double lightSeconds = lightLamps(wishes, 0, wishesUntilFull);
    if (!areAllLit) return void(performWithDelay(done, lightSeconds));
    runAction(sequence(
        wait(lightSeconds), call([this] { part<Skeleton>("Skeleton_bless").play("burst"); }),
        wait(kBlessingSeconds), call([this] {
          for (int lamp = 1; lamp <= kLamps; ++lamp) setLit(lamp, false);
        }),
        wait(kPauseSeconds), call([this, wishes, wishesUntilFull, done] {
          const bool hasMore = wishesUntilFull < wishes.size();
          performWithDelay(done, hasMore ? lightLamps(wishes, wishesUntilFull, wishes.size()) : 0);
        })));
  }

  // Lights the lamps one after the other. Returns how many seconds this takes.
  double lightLamps(const Value& wishes, size_t from, size_t to) {
    constexpr double kLampSeconds = 0.8, kFlashSeconds = 0.6, kPauseSeconds = 0.5;
    std::map<int64_t, int> timesPerLamp;
    double delay = 0;
    for (size_t i = from; i < to; ++i) {
      const int64_t lamp = wishes[i]["lightId"].toInt();
      if (lamp < 1 || lamp > kLamps) continue;
      runAction(sequence(
          wait(delay),
          call([this, lamp] { part<Skeleton>(lampPath(lamp) + "/Skeleton_flash").play("burst"); }),
          wait(kFlashSeconds),
          call([this, lamp, count = ++timesPerLamp[lamp]] { setLit(lamp, true, count); })));
      delay += kLampSeconds;
    }
    return kLampSeconds * double(to - from) + kPauseSeconds;
  }
};
const bool wishes = addZonePage<Wishes>("popupNvWaSecretSea", {2, "灵珠许愿", nullptr, "", 404});

}  // namespace
