// Each wish lights one of five lamps. When all of them are lit, the player gets more, and the lamps
// go out.
#include <map>

#include "engine/layout/Skeleton.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/bonus/RewardBanner.h"
#include "module/kelpora/script/zones/nvwa/Beads.h"

namespace {

constexpr const char* kWishInfoRequest = "nuwa_wish_info";
// The lamps are numbered from 1 to this count, in the names of the layout's parts as well as in
// the server's replies.
constexpr int kLampCount = 5;

const bool areHandlersAdded = Room::addHandlers({
    storeReply(kWishInfoRequest),
    {"nuwa_wish_award",
     [](Room&, const Value& reply) {
       Value info = data().zoneRecords.get(kWishInfoRequest);
       // Without stored info or a "wishId" in the reply, the known lamps are kept.
       if (resultCode(reply) != 0 || info.isNull() || !reply.has("wishId")) return;
       // The two lists belong together, the lamps' numbers and whether each is lit, so both are
       // replaced at once.
       info.set("wishId", reply["wishId"]);
       info.set("wishValue", reply["wishValue"]);
       data().zoneRecords.set(kWishInfoRequest, info);
     }},
});

// Joins the prizes of the single lamps with the items listed in the reply itself, for trade() to
// treat as one win.
Value wishPrizes(const Value& reply) {
  Value prizes = lampPrizes(reply);
  for (const Value& item : itemsOf(reply["wishGrowId"], reply["wishGrowValue"])) prizes.push(item);
  return prizes;
}

void showPrizes(const Value& reply) {
  // Skips the banner if the reply has neither kind of prize.
  if (!reply["wishAwards"].empty() || !reply["wishGrowId"].empty())
    showRewardBanner("popupNvWaSecretSeaGet", reply);
}

class Wishes : public ZonePage {
 public:
  Wishes() : ZonePage("kelpora/res/zones/nvwa/Wishes.csb", kWishInfoRequest) {}

 private:
  int chosenTimes() const {
    constexpr int kTimesByTab[] = {1, 3, 5};
    // What is remembered is the index of the tab and not the number of wishes: tab 2 means five
    // wishes. It must be from 0 to 2, since it is used as an index without a check.
    return kTimesByTab[rememberedChoice().toInt()];
  }
  static Value holyBeadPrice() { return priceIn(Grow::Sheng_LingZhu, 1); }

  void build() override {
    click("Button_rule", SoundCue::Open, [] { showZoneRules("WishesRule"); });
    setTabs(
        {"Button_select1", "Button_select2", "Button_select3"},
        [this](size_t tab) {
          // Stored before refresh(), because the cost text and the button's state are worked out
          // from it.
          rememberedChoice() = tab;
          refresh();
        },
        size_t(rememberedChoice().toInt()));
    // Shows the new number of beads immediately, although the page isn't redrawn during the
    // animation.
    observe(data().player.changed, [this](int growId) {
      if (growId != Grow::GOLD && window().isAnimating()) showBeads(*this);
    });
    click("But_xuYuan1", SoundCue::Open, [this] {
      // A wish costs one spirit bead of any kind, so the total is compared. This has to happen
      // here, because the empty price passed to makeWish() names no beads that could be checked.
      ownedSpiritBeadTotal() < chosenTimes() ? newTip("您的小灵珠不足！")
                                             : makeWish(chosenTimes(), 1, {});
    });
    // Makes one wish, whichever tab is chosen.
    click("But_xuYuan2", SoundCue::Open, [this] { makeWish(1, 2, holyBeadPrice()); });
  }

  void show() override {
    showBeads(*this);
    const Value extraItems = itemsOf(storedReply()["extraGrowId"], storedReply()["extraGrowValue"]);
    const char* const slotNames[] = {"Image_wDAward", "Image_fAward", "Image_cAward"};
    for (size_t i = 0; i < std::size(slotNames); ++i) {
      // Slots without an item are hidden, and the same comparison keeps extraItems[i] within its
      // range.
      setShown(slotNames[i], i < extraItems.size());
      if (i < extraItems.size()) showItem(Row(part(slotNames[i]), i), extraItems[i]);
    }
    fillPanel(
        "Panel_canGet", "Panel_item",
        firstFew(itemsOf(storedReply()["wishAwardGrowId"], storedReply()["wishAwardGrowValue"]), 8),
        showItem, 4);
    setText("Text_cost", "消耗五灵珠" + std::to_string(chosenTimes()) + "个");
    setWishButton("But_xuYuan1", "Skeleton_ready1", ownedSpiritBeadTotal() >= chosenTimes());
    setWishButton("But_xuYuan2", "Skeleton_ready2", canAfford(holyBeadPrice()));
    // Turns every lamp off first, so one that the server no longer lists doesn't stay lit.
    for (int lamp = 1; lamp <= kLampCount; ++lamp) setLit(lamp, false);
    // These aren't items: "growId" is the number of a lamp, "value" says whether it is lit.
    for (const Value& lamp : itemsOf(storedReply()["wishId"], storedReply()["wishValue"]))
      setLit(lamp["growId"].toInt(), lamp["value"] != 0);
  }

  void setWishButton(const char* button, const char* glow, bool canPay) {
    setEnabled(button, canPay);
    setShown(glow, canPay);
  }

  static std::string lampPath(int64_t lamp) { return "Panel_deng" + std::to_string(lamp); }

  // Ignores unknown lamps, because the number comes from the server.
  void setLit(int64_t lamp, bool isLit, int times = 1) {
    if (lamp < 1 || lamp > kLampCount) return;
    const std::string path = lampPath(lamp);
    setShown(path + "/Image_lit", isLit);
    // Lamp n shows the bead at index n - 1 of kBeadIds, so the range check above protects this
    // access too.
    showItemIcon(part<Sprite>(path + "/Image_icon"), kBeadIds[size_t(lamp - 1)]);
    // The number appears from the second time on, as "X2"; a lamp lit once has an empty text.
    setText(path + "/Text_word", times > 1 ? "X" + std::to_string(times) : "");
  }

  // `wishType` is 1 for spirit beads, 2 for a holy bead.
  void makeWish(int times, int wishType, const Value& price) {
    trade({.request = "nuwa_wish_award",
           .requestFields = {{"times", times}, {"wishType", wishType}},
           .price = price,
           .tooFewText = "您的圣灵珠不足！",
           .getWonItems = wishPrizes,
           .showPrizes = showPrizes},
          [this](const Value& reply, const Done& done) { showWishes(reply["wishAwards"], done); });
  }

  // Plays the wishes in two parts if one of them lights the last lamp. If the third of five does,
  // three lamps take 2.9 seconds, the blessing 1.5 and the pause 0.5, and the other two wishes 2.1
  // seconds more. One split is enough: at most five wishes come at once, and after the lamps go
  // out, fewer than five are left.
  void showWishes(const Value& wishes, const Done& done) {
    constexpr double kBlessingSeconds = 1.5, kPauseSeconds = 0.5;
    showBeads(*this);
    const auto completingWish = std::ranges::find_if(
        wishes, [](const Value& wish) { return wish["allGrowId"].toInt() > 0; });
    const bool areAllLit = completingWish != wishes.end();
    // Adding the bool counts the completing wish itself: index 2 becomes 3. If there is none, the
    // iterator is at the end, and this is the number of wishes.
    const size_t wishesUntilAllLit = size_t(completingWish - wishes.begin()) + areAllLit;
    const double lightingSeconds = lightLamps(wishes, 0, wishesUntilAllLit);
    // Without a completed set, done() only waits for the lamps.
    if (!areAllLit) return void(performWithDelay(done, lightingSeconds));
    runAction(sequence(
        wait(lightingSeconds), call([this] { part<Skeleton>("Skeleton_bless").play("burst"); }),
        wait(kBlessingSeconds), call([this] {
          for (int lamp = 1; lamp <= kLampCount; ++lamp) setLit(lamp, false);
        }),
        wait(kPauseSeconds), call([this, wishes, wishesUntilAllLit, done] {
          // The completing wish may be the last one; then done() follows without further waiting.
          const bool hasMore = wishesUntilAllLit < wishes.size();
          performWithDelay(done,
                           hasMore ? lightLamps(wishes, wishesUntilAllLit, wishes.size()) : 0);
        })));
  }

  // Lights the lamps one after the other. Returns how many seconds this takes.
  double lightLamps(const Value& wishes, size_t firstIndex, size_t endIndex) {
    constexpr double kLampSeconds = 0.8, kFlashSeconds = 0.6, kPauseSeconds = 0.5;
    // Counts only within this call, so the numbers start again after the lamps have gone out.
    std::map<int64_t, int> timesPerLamp;
    double delay = 0;
    for (size_t i = firstIndex; i < endIndex; ++i) {
      const int64_t lamp = wishes[i]["lightId"].toInt();
      if (lamp < 1 || lamp > kLampCount) continue;
      // Only schedules: the actions start side by side, and the growing delay puts them in order.
      // Lamp i flashes after 0.8 * i seconds and is lit 0.6 seconds later.
      runAction(sequence(
          wait(delay),
          call([this, lamp] { part<Skeleton>(lampPath(lamp) + "/Skeleton_flash").play("burst"); }),
          wait(kFlashSeconds),
          call([this, lamp, count = ++timesPerLamp[lamp]] { setLit(lamp, true, count); })));
      delay += kLampSeconds;
    }
    // Skipped lamps are counted too, so the result is never shorter than the animation. For three
    // wishes it is 2.9 seconds, while the last lamp is lit after 2.2.
    return kLampSeconds * double(endIndex - firstIndex) + kPauseSeconds;
  }
};
const bool isPageAdded =
    addZonePage<Wishes>("popupNvWaSecretSea", {.order = 2, .title = "灵珠许愿", .guideStep = 404});

}  // namespace
