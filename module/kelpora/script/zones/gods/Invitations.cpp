// Gifts for catching a god several times in a day. Each can be claimed once.
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/data/Awards.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/data/TableRows.h"
#include "module/kelpora/script/zones/ZoneWindow.h"
#include "module/kelpora/script/zones/gods/YaoChi.h"
#include "module/public/script/utils/Markup.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/pb/Cmd.h"

namespace {

// The stored fish_god_invite reply holds parallel lists, which gifts joins into one entry for each
// god, with the state of his gift. The rows match these entries by index with the reply's items
// and the table of gods. A claim sends the godId, and its successful reply requests the lists
// again, so the new state comes from the server. The red dot is worked out from gifts too.
constexpr const char *kGiftsRequest = "fish_god_invite", *kClaimRequest = "fish_god_invite_receive";

const bool areHandlersAdded = Room::addHandlers({
    storeReply(kGiftsRequest),  // its items are offers, not totals
    {kClaimRequest,
     [](Room&, const Value& reply) {
       if (resultCode(reply) == 0) cmd(kGiftsRequest);
     }},
});

// The index in the lists says which god it is. His "godId" is only for the request.
Value gifts() {
  const Value& info = data().zoneRecords.get(kGiftsRequest);
  const Value &godIds = info["godIds"], &neededCatchCounts = info["targetTimes"],
              &catchCounts = info["finishTimes"], &claimedFlags = info["receive"];
  Value giftList = Value::list();
  // The shortest list sets the count, so no index runs past a list: 5 ids with 4 targets give 4
  // gifts.
  for (size_t i = 0; i < std::min({godIds.size(), neededCatchCounts.size(), catchCounts.size(),
                                   claimedFlags.size()});
       ++i) {
    // The flag is tested first, since a claimed gift still has enough catches. With 3 needed, 2
    // catches are NotReached and 3 are Claimable.
    const AwardState state = claimedFlags[i] != 0 ? AwardState::Claimed
                             : catchCounts[i].toInt() >= neededCatchCounts[i].toInt()
                                 ? AwardState::Claimable
                                 : AwardState::NotReached;
    giftList.push({{"godId", godIds[i]},
                   {"wanted", neededCatchCounts[i]},
                   {"done", catchCounts[i]},
                   {"state", int(state)}});
  }
  return giftList;
}

class Invitations : public ZonePage {
 public:
  Invitations() : ZonePage("kelpora/res/zones/gods/Invitations.csb", kGiftsRequest) {}

 private:
  void show() override {
    const Value items = itemsOf(storedReply());
    // No more gifts than items, as each row reads the item at its own index.
    fillList("ListView_list", "Panel_god", firstFew(gifts(), items.size()),
             [this, items](Row row, const Value& gift) {
               showGod(row);
               row.fillPanel("Panel_items", "Panel_item", Value::list({items[row.index]}),
                             showItem);
               showState(row, gift);
             });
  }

  void showGod(const Row& row) const {
    // A god who isn't in the table loses his picture, but his row still shows the gift and its
    // state.
    const Value& god = gods_[row.index];
    row.setShown("Image_icon", bool(god));
    if (!god) return;
    // The picture files count from 1: row 0 takes god1.png.
    row.setPicture("Image_icon",
                   "kelpora/res/zones/gods/god" + std::to_string(row.index + 1) + ".png");
    row.setText("Text_name", god["name"]);
    addMarkup(row.part<RichText>("Text_words"), god["words"].toText(),
              {.color = {255, 255, 255}, .fontSize = 19});
  }

  void showState(const Row& row, const Value& gift) {
    const auto state = AwardState(gift["state"].toInt());
    const bool isNotReached = state == AwardState::NotReached;
    // Progress and button exclude each other: 2 of 3 catches show "2/3" and no button. Otherwise
    // both texts are emptied.
    row.setText("Text_word1",
                isNotReached ? gift["done"].toText() + "/" + gift["wanted"].toText() : "");
    row.setText("Text_word2",
                isNotReached ? "（请出" + gift["wanted"].toText() + "次可领取）" : "");
    row.setShown("But_getAward", !isNotReached);
    // The id is copied into the handler, since gift is only a reference and the press comes later.
    setClaimButton(row.part<Button>("But_getAward"), state, [this, id = gift["godId"]] {
      trade({.request = kClaimRequest, .requestFields = {{"godId", id}}});
    });
  }

  const Value gods_ = readTable("gods");
};
const bool isPageAdded =
    addZonePage<Invitations>("popupYaoChiShenDi", {1, "玉旨神将", hasClaimableGift});

}  // namespace

bool hasClaimableGift() { return hasClaimableReward(gifts()); }
