// Gifts for catching a god several times in a day. Each can be claimed once.
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/hall2/script/utils/Awards.h"
#include "module/kelpora/script/utils/TableRows.h"
#include "module/kelpora/script/zones/ZoneWindow.h"
#include "module/kelpora/script/zones/gods/YaoChi.h"
#include "module/public/script/utils/Markup.h"
#include "module/sdk/pb/Cmd.h"

namespace {

constexpr const char *kGiftsRequest = "fish_god_invite", *kClaimRequest = "fish_god_invite_receive";

const bool handlers = Room::addHandlers({
    storeReply(kGiftsRequest),  // its items are offers, not totals
    {kClaimRequest,
     [](Room&, const Value& reply) {
       if (resultCode(reply) == 0) cmd(kGiftsRequest);
     }},
});

// The index in the lists says which god it is. His "godId" is only for the request.
Value gifts() {
  const Value& info = data().zones.get(kGiftsRequest);
  const Value &ids = info["godIds"], &neededTimes = info["targetTimes"],
              &doneTimes = info["finishTimes"], &claimed = info["receive"];
  Value gifts = Value::list();
  for (size_t i = 0;
       i < std::min({ids.size(), neededTimes.size(), doneTimes.size(), claimed.size()}); ++i) {
    const AwardState state = claimed[i] != 0 ? AwardState::Claimed
                             : doneTimes[i].toInt() >= neededTimes[i].toInt()
                                 ? AwardState::Claimable
                                 : AwardState::NotReached;
    gifts.push({{"godId", ids[i]},
                {"wanted", neededTimes[i]},
                {"done", doneTimes[i]},
                {"state", int(state)}});
  }
  return gifts;
}

class Invitations : public ZonePage {
 public:
  Invitations() : ZonePage("kelpora/res/zones/gods/Invitations.csb", kGiftsRequest) {}

 private:
  // The counts restart at midnight.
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

  void showGod(const Row& row) const {
    const Value& god = gods_[row.index];
    row.setShown("Image_icon", bool(god));
    if (!god) return;
    row.setPicture("Image_icon",
                   "kelpora/res/zones/gods/god" + std::to_string(row.index + 1) + ".png");
    row.setText("Text_name", god["name"]);
    addMarkup(row.part<RichText>("Text_words"), god["words"].toText(),
              {.color = {255, 255, 255}, .fontSize = 19});
  }

  void showState(const Row& row, const Value& gift) {
    const auto state = AwardState(gift["state"].toInt());
    const bool notReached = state == AwardState::NotReached;
    row.setText("Text_word1",
                notReached ? gift["done"].toText() + "/" + gift["wanted"].toText() : "");
    row.setText("Text_word2", notReached ? "（请出" + gift["wanted"].toText() + "次可领取）" : "");
    row.setShown("But_getAward", !notReached);
    setClaimButton(row.part<Button>("But_getAward"), state, [this, id = gift["godId"]] {
      trade({.request = kClaimRequest, .record = {{"godId", id}}});
    });
  }

  const Value gods_ = readTable("gods");
};
const bool invitations = addZonePage<Invitations>("popupYaoChiShenDi", {1, "玉旨神将", hasGift});

}  // namespace

bool hasGift() { return hasClaimableReward(gifts()); }
