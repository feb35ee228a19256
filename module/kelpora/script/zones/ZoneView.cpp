#include "module/kelpora/script/zones/ZoneView.h"

#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/ZoneLists.h"
#include "module/kelpora/script/zones/ZoneReplies.h"
#include "module/public/script/utils/DoubleTap.h"

void ZoneView::trade(Node& owner, const Trade& offer, Show show) {
  if (!canAfford(offer.price)) return newTip(offer.tooFew);
  // The page itself shows the score. If it has closed, the score is listed with the prizes.
  const auto prizes = [score = offer.score, wonBy = offer.won,
                       page = AliveCheck(&owner)](const Value& reply) {
    Value won = Value::list();
    for (const Value& item : wonBy(reply))
      if (item["value"].toInt() > 0 && (item["growId"] != score || !page.alive())) won.push(item);
    return won;
  };
  askForDraw(owner,
             {.request = offer.request,
              .record = offer.record,
              .price = offer.price,
              .items = prizes,
              .changes = offer.won,
              .showPrizes = offer.showPrizes},
             [this, show](const Value& reply, const HeldPrizes& won) { reveal(reply, won, show); });
}

void ZoneView::reveal(const Value& reply, const HeldPrizes& won, const Show& show) {
  constexpr double kPatience = 10;
  end();
  won_ = won;
  over_ = scheduler().after(this, kPatience, [this] { end(); });
  setShown("Panel_wait", true);
  click("Panel_wait", SoundCue::None, ignoreDoubleTap([this] { end(); }));
  const auto over = [this, which = over_] {
    if (which == over_) end();
  };
  show ? show(reply, over) : over();
}

void ZoneView::end() {
  if (!over_) return;
  scheduler().cancel(std::exchange(over_, 0));
  setShown("Panel_wait", false);
  won_.reset();
  animationEnded();
}

void showZoneRules(std::string_view play) { showRules(tables().zoneLists.rules(play)); }

void showCounts(const Parts& parts, std::string_view panel, std::string_view cell,
                const std::vector<int>& growIds, float gap) {
  Value ids = Value::list();
  for (const int id : growIds) ids.push(id);
  parts.fillPanel(
      panel, cell, ids,
      [](Row row, const Value& growId) {
        const int id = int(growId.toInt());
        const float room = row.node.getContentSize().width - row.part("Text_count").getPosition().x;
        const AmountStyle& style = room < 50 ? kWholeAward : kUsual;  // if many are side by side
        row.setPicture("Image_icon", itemIcon(id));
        row.setText("Text_count", amountText(data().player.displayedCount(id), style), room);
      },
      gap);
}

void showChances(const Parts& parts, std::string_view list, const Value& growIds) {
  parts.fillList(list, "Image_item", growIds,
                 [](Row row, const Value& growId) { showItem(row, {{"growId", growId}}); });
}
