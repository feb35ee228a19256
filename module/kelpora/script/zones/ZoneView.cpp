/*
 * Takes a paid draw from the price check to the shown prizes, and has helpers that fill lists with
 * items. The reply of a trade brings a HeldBackPrizes, which stays in heldBackPrizes_ while the
 * animation runs. endTimer_ is both the time limit and the sign that an animation is running: the
 * timer, a tap and the animation itself all end in endAnimation(), where only the first of them
 * has an effect.
 */
#include "module/kelpora/script/zones/ZoneView.h"

#include "module/kelpora/script/data/Prices.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/ZoneLists.h"
#include "module/public/script/utils/DoubleTap.h"

void ZoneView::trade(Node& owner, const Trade& offer, Animate animate) {
  if (!canAfford(offer.price)) return newTip(offer.tooFewText);
  // The page itself shows the score. If it has closed, the score is listed with the prizes.
  const auto getPrizes = [scoreId = offer.scoreId, getWonItems = offer.getWonItems,
                          page = AliveCheck(&owner)](const Value& reply) {
    Value prizes = Value::list();
    for (const Value& item : getWonItems(reply))
      if (item["value"].toInt() > 0 && (item["growId"] != scoreId || !page.isAlive()))
        prizes.push(item);
    return prizes;
  };
  // The prizes are the filtered list, but getChangedItems is the unfiltered one, so a score that
  // isn't listed still counts as a change.
  askForDraw(owner,
             {.request = offer.request,
              .requestFields = offer.requestFields,
              .price = offer.price,
              .getWonItems = getPrizes,
              .getChangedItems = offer.getWonItems,
              .showPrizes = offer.showPrizes},
             [this, animate](const Value& reply, const HeldBackPrizes& heldBackPrizes) {
               startAnimation(reply, heldBackPrizes, animate);
             });
}

void ZoneView::startAnimation(const Value& reply, const HeldBackPrizes& heldBackPrizes,
                              const Animate& animate) {
  constexpr double kMaxAnimationSeconds = 10;
  // An animation that is still running must end first, or its prizes and its timer would be
  // overwritten below.
  endAnimation();
  heldBackPrizes_ = heldBackPrizes;
  endTimer_ = scheduler().after(this, kMaxAnimationSeconds, [this] { endAnimation(); });
  setShown("Panel_wait", true);
  click("Panel_wait", SoundCue::None, ignoreDoubleTap([this] { endAnimation(); }));
  // An animation may call this late, when the next one is already running. Its timer id is then an
  // old one, and the call does nothing.
  const auto done = [this, timer = endTimer_] {
    if (timer == endTimer_) endAnimation();
  };
  animate ? animate(reply, done) : done();
}

void ZoneView::endAnimation() {
  if (!endTimer_) return;
  // endTimer_ is zero before the signal is sent, so isAnimating() is already false for those who
  // observe animationEnded.
  scheduler().cancel(std::exchange(endTimer_, 0));
  setShown("Panel_wait", false);
  heldBackPrizes_.reset();  // shows the prizes
  animationEnded();
}

void showZoneRules(std::string_view rulesKey) { showRules(tables().zoneLists.rules(rulesKey)); }

void showOwnedCounts(const Parts& parts, std::string_view panel, std::string_view cell,
                     const std::vector<int>& growIds, float gap) {
  Value ids = Value::list();
  for (const int id : growIds) ids.push(id);
  parts.fillPanel(
      panel, cell, ids,
      [](Row row, const Value& growId) {
        const int id = int(growId.toInt());
        // The room from the label to the right edge: a cell of 120 with the label at 75 leaves 45,
        // which is below 50, so the decimals go.
        const float width =
            row.node.getContentSize().width - row.part("Text_count").getPosition().x;
        // If many are side by side.
        const AmountStyle& style = width < 50 ? kNoDecimalsAmountStyle : kUsualAmountStyle;
        row.setPicture("Image_icon", itemIconPath(id));
        row.setText("Text_count", amountText(data().player.displayedCount(id), style), width);
      },
      gap);
}

void showPossiblePrizes(const Parts& parts, std::string_view list, const Value& growIds) {
  parts.fillList(list, "Image_item", growIds,
                 [](Row row, const Value& growId) { showItem(row, {{"growId", growId}}); });
}
