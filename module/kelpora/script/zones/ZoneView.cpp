#include "module/kelpora/script/zones/ZoneView.h"

#include "module/kelpora/script/zones/ZoneNews.h"

namespace {

std::function<void()> wonBy(const ZoneView::Deal& deal, const Value& reply) {
  if (deal.tellWon) return [tell = deal.tellWon, reply] { tell(reply); };
  Value won = Value::list();
  for (const Value& item : wonItems(reply))
    if (item["value"].toInt() > 0 && item["growId"] != deal.score) won.push(item);
  return [won] {
    if (!won.empty()) hall().show_RewardList(won);
  };
}

}  // namespace

void ZoneView::deal(Node& owner, const Deal& deal, Show show) {
  if (!owns(deal.price)) return newTip(deal.tooFew);
  const auto page = Watch(&owner);
  ask(
      owner, deal.request, deal.record,
      [this, deal, show](const Value& reply) { reveal(reply, wonBy(deal, reply), show); }, {},
      [page, deal](const Value& reply) {
        if (!page.alive()) wonBy(deal, reply)();
      });
}

void ZoneView::reveal(const Value& reply, std::function<void()> tellWon, const Show& show) {
  constexpr double kPatience = 10;
  end();
  tellWon_ = std::move(tellWon);
  over_ = scheduler().after(this, kPatience, [this] { end(); });
  setShown("Panel_wait", true);
  const auto over = [this, which = over_] {
    if (which == over_) end();
  };
  show ? show(reply, over) : over();
}

void ZoneView::end() {
  if (!over_) return;
  scheduler().cancel(std::exchange(over_, 0));
  setShown("Panel_wait", false);
  const auto tellWon = std::exchange(tellWon_, {});
  showed();
  tellWon();
}

void ZoneView::removeSelf() {
  const auto tellWon = std::exchange(tellWon_, {});
  ViewBase::removeSelf();
  if (tellWon) tellWon();
}

void showCounts(const Parts& parts, std::string_view panel, std::string_view cell,
                const std::vector<int>& growIds, float gap) {
  Value ids = Value::list();
  for (const int id : growIds) ids.push(id);
  parts.fillPanel(
      panel, cell, ids,
      [](Row row, const Value& growId) {
        const int id = int(growId.toInt());
        const auto& count = row.part("Text_count");
        row.setPicture("Image_icon", itemIcon(id));
        row.setText("Text_count", amountText(data().player.grow(id)),
                    row.node.getContentSize().width - count.getPosition().x);
      },
      gap);
}

void showChances(const Parts& parts, std::string_view panel, const Value& growIds) {
  parts.fillPanel(
      panel, "Image_item", growIds,
      [](Row row, const Value& growId) {
        showItemIcon(dynamic_cast<Sprite&>(row.node), int(growId.toInt()));
      },
      8);
}
