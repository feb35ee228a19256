// Each wish lights one of five lamps. When all of them are lit, the player gets more, and the lamps
// go out.
#include <map>

#include "engine/anim/Skeleton.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/bonus/RewardBanner.h"
#include "module/kelpora/script/zones/nvwa/Beads.h"

namespace {

constexpr const char* kInfo = "nuwa_wish_info";
constexpr int kLamps = 5;

const bool handlers = Room::addHandlers({
    storeReply(kInfo),
    {"nuwa_wish_award",
     [](Room&, const Value& reply) {
       Value known = data().zones.get(kInfo);
       if (resultCode(reply) != 0 || known.isNull() || !reply.has("wishId")) return;
       known.set("wishId", reply["wishId"]);
       known.set("wishValue", reply["wishValue"]);
       data().zones.set(kInfo, known);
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
  Wishes() : ZonePage("kelpora/res/zones/nvwa/Wishes.csb", kInfo) {}

 private:
  int times() const {
    constexpr int kTimes[] = {1, 3, 5};
    return kTimes[choice().toInt()];
  }
  static Value holyBead() { return priceIn(Grow::Sheng_LingZhu, 1); }

  void build() override {
    click("Button_rule", SoundCue::Open, [] { showZoneRules("WishesRule"); });
    tabs(
        {"Button_select1", "Button_select2", "Button_select3"},
        [this](size_t tab) {
          choice() = tab;
          refresh();
        },
        size_t(choice().toInt()));
    // Shows the new number of beads immediately, although the page isn't redrawn during the
    // animation.
    observe(data().player.changed, [this](int growId) {
      if (growId != Grow::GOLD && window().isShowing()) showBeads(*this);
    });
    click("But_xuYuan1", SoundCue::Open, [this] {
      allSmallBeads() < times() ? newTip("您的小灵珠不足！") : wish(times(), 1, {});
    });
    click("But_xuYuan2", SoundCue::Open, [this] { wish(1, 2, holyBead()); });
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
    showOffer("But_xuYuan1", "Skeleton_ready1", allSmallBeads() >= times());
    showOffer("But_xuYuan2", "Skeleton_ready2", canAfford(holyBead()));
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

  void wish(int times, int type, const Value& price) {
    trade({.request = "nuwa_wish_award",
           .record = {{"times", times}, {"wishType", type}},
           .price = price,
           .tooFew = "您的圣灵珠不足！",
           .won = wonByWishes,
           .showPrizes = showPrizes},
          [this](const Value& reply, const Over& over) { reveal(reply["wishAwards"], over); });
  }

  void reveal(const Value& wishes, const Over& over) {
    constexpr double kBlessing = 1.5, kPause = 0.5;
    showBeads(*this);
    const auto full = std::ranges::find_if(
        wishes, [](const Value& wish) { return wish["allGrowId"].toInt() > 0; });
    const bool isFull = full != wishes.end();
    const size_t before = size_t(full - wishes.begin()) + isFull;
    const double lit = light(wishes, 0, before);
    if (!isFull) return void(performWithDelay(over, lit));
    runAction(sequence(wait(lit), call([this] { part<Skeleton>("Skeleton_bless").play("burst"); }),
                       wait(kBlessing), call([this] {
                         for (int lamp = 1; lamp <= kLamps; ++lamp) setLit(lamp, false);
                       }),
                       wait(kPause), call([this, wishes, before, over] {
                         const bool isMore = before < wishes.size();
                         performWithDelay(over, isMore ? light(wishes, before, wishes.size()) : 0);
                       })));
  }

  // Lights the lamps one after the other. Returns how many seconds this takes.
  double light(const Value& wishes, size_t from, size_t to) {
    constexpr double kEach = 0.8, kFlash = 0.6, kPause = 0.5;
    std::map<int64_t, int> times;
    double delay = 0;
    for (size_t i = from; i < to; ++i) {
      const int64_t lamp = wishes[i]["lightId"].toInt();
      if (lamp < 1 || lamp > kLamps) continue;
      runAction(sequence(
          wait(delay),
          call([this, lamp] { part<Skeleton>(lampPath(lamp) + "/Skeleton_flash").play("burst"); }),
          wait(kFlash), call([this, lamp, nth = ++times[lamp]] { setLit(lamp, true, nth); })));
      delay += kEach;
    }
    return kEach * double(to - from) + kPause;
  }
};
const bool wishes = addZonePage<Wishes>("popupNvWaSecretSea", {2, "灵珠许愿", nullptr, "", 404});

}  // namespace
