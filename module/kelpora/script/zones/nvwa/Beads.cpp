/*
 * Shows the player's bead counts and lets the number of spent beads rise from the same panel.
 * showBeads() fills the panel from the player's data in the order of kBeadIds, while
 * showSpentBeads() runs on server replies and looks the panel up in the open window. Both use a
 * kind's index in kBeadIds as its place, so that order must stay the same for both. The counting
 * helpers take the first kSpiritBeadKindCount ids as the spirit beads.
 */
#include "module/kelpora/script/zones/nvwa/Beads.h"

#include <numeric>

#include "module/kelpora/script/utils/PopupManager.h"

namespace {

void showSpentBeads(Room&, const Value& reply) {
  ViewBase* window = findPopup("popupNvWaSecretSea");
  if (!window || resultCode(reply) != 0) return;
  const Parts parts(static_cast<Node&>(*window));
  const auto panels = parts.findAll("Panel_beads"),
             templates = parts.findAll("Panel_beads/Panel_spent");
  // The window may be open on a page without this layout, so this must come before panels[0] and
  // templates[0].
  if (panels.empty() || templates.empty()) return;
  Node* const beadsPanel = panels[0];
  const auto [width, height] = beadsPanel->getContentSize();
  for (const Value& item : mergeItems(itemsOf(reply["consumeGrowId"], reply["consumeGrowValue"]))) {
    const auto bead = std::ranges::find(kBeadIds, int(item["growId"].toInt()));
    if (bead == kBeadIds.end()) continue;
    Node& spentPanel = beadsPanel->addChild(templates[0]->clone(), 1, "spent");
    const Row row(spentPanel, size_t(bead - kBeadIds.begin()));
    row.setPicture("Image_icon", itemIconPath(*bead));
    row.setText("Text_count", "-" + item["value"].toText());
    // Aims at the middle of the kind's equal share of the width: with six kinds and a width of
    // 600, index 2 gives 250.
    spentPanel.setPosition({width / kBeadIds.size() * (float(row.index) + 0.5f), height});
    spentPanel.setVisible(true);
    // removeSelf() comes last, so clones that have faded don't pile up in the panel.
    spentPanel.runAction(sequence(together(moveBy(0.5, {0, 25}), fadeOut(0.5)), removeSelf()));
  }
}

const bool areHandlersAdded = Room::addHandlers({{"spirit_power_award", showSpentBeads},
                                                 {"nuwa_wish_award", showSpentBeads},
                                                 {"nuwa_spirit_compound", showSpentBeads},
                                                 {"nuwa_spirit_exchange", showSpentBeads}});

}  // namespace

Value beadIdList(size_t kindCount) {
  Value ids = Value::list();
  // Indexes without a check, so kindCount must not exceed kBeadIds.size().
  for (size_t i = 0; i < kindCount; ++i) ids.push(kBeadIds[i]);
  return ids;
}

std::array<int64_t, kSpiritBeadKindCount> spiritBeadCounts() {
  std::array<int64_t, kSpiritBeadKindCount> counts;
  for (size_t i = 0; i < kSpiritBeadKindCount; ++i) counts[i] = data().player.count(kBeadIds[i]);
  return counts;
}

int64_t ownedSpiritBeadTotal() {
  const auto counts = spiritBeadCounts();
  return std::accumulate(counts.begin(), counts.end(), int64_t());
}

void showBeads(const Parts& page) {
  page.fillPanel(
      "Panel_beads", "Panel_count", beadIdList(),
      [](Row row, const Value& growId) {
        const int id = int(growId.toInt());
        row.setPicture("Image_icon", itemIconPath(id));
        row.setText("Text_count", data().player.displayedCount(id), 60);
      },
      4);
}
