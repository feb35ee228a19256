/*
 * Decides which event and pack buttons a room shows at the moment. The constructor sorts both
 * lists by ascending priority, and the filters keep that order, so the last button of a filtered
 * list is the promoted one. eventButtons and packButtons drop it, while promotedButtons returns
 * just it. Nothing is cached: each call checks switches, levels and end times again.
 */
#include "module/kelpora/script/data/KelporaGiftBtnDatas.h"

#include <algorithm>

#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/OfferData.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/data/TopicData.h"
#include "module/kelpora/script/data/TableRows.h"
#include "module/kelpora/script/data/Zones.h"

static auto namesOf(EventTopic) {
  return std::to_array<std::string_view>({"Active", "Small", "Elf"});
}
static void readCell(const Value& value, std::optional<EventTopic>& cell) {
  // Creates the value inside the optional first and then fills it through the overload for a plain
  // EventTopic.
  readCell(value, cell.emplace());
}

template <>
const Columns<OfferButton>& columns<OfferButton>() {
  using Button = OfferButton;
  // The keys of the file differ from some members, such as "opener" for windowName. endTime has no
  // column, because offeredPacks sets it.
  static const Columns<Button> all{{"btnImage", &Button::btnImage},
                                   {"name", &Button::name},
                                   {"funcType", &Button::funcType},
                                   {"popup", &Button::popupKey},
                                   {"opener", &Button::windowName},
                                   {"topic", &Button::topic},
                                   {"outdated", &Button::updateNeededText},
                                   {"stateKey", &Button::stateKey},
                                   {"rank", &Button::priority},
                                   {"groupType", &Button::groupType}};
  return all;
}

namespace {

constexpr int kMinTopicCannonLevel = 800;  // the cannon level that opens the topics
constexpr const char kCustomPackKey[] = "btnMakeGift", kSmallTopicKey[] = "btnTopicSmallActive";

bool isEventShown(const OfferButton& button) {
  // The switch comes first and applies to all events. After that, the event for new players
  // depends on the player's record, "btnActivity" needs nothing more, and the others need the
  // cannon level.
  if (!data().switches.isOn(button.stateKey)) return false;
  if (button.stateKey == "btnNewPlayerAct")
    return data().player.getPlayer()["noviceActivePeriod"].toBool();
  return button.stateKey == "btnActivity" ||
         data().player.count(Grow::KVOR_GUN_LV) >= kMinTopicCannonLevel;
}

std::vector<OfferButton> withoutHighestPriority(std::vector<OfferButton> buttons) {
  // Relies on the ascending order. The check is needed because pop_back on an empty vector is
  // undefined.
  if (!buttons.empty()) buttons.pop_back();
  return buttons;
}

}  // namespace

KelporaGiftBtnDatas::KelporaGiftBtnDatas()
    : events_(readRows<OfferButton>("event-buttons")),
      packs_(readRows<OfferButton>("gift-buttons")) {
  // Stable, so buttons with equal priority keep the order of the file, and the last of them is
  // promoted.
  for (auto* buttons : {&events_, &packs_})
    std::ranges::stable_sort(*buttons, {}, &OfferButton::priority);
}

std::vector<OfferButton> KelporaGiftBtnDatas::visibleEvents() const {
  std::vector<OfferButton> shownEvents;
  std::ranges::copy_if(events_, std::back_inserter(shownEvents), isEventShown);
  // Changes the picture only in the copies, so events_ keeps the one from the table.
  for (OfferButton& button : shownEvents)
    if (button.stateKey == kSmallTopicKey && TopicData::getPackageId(EventTopic::Small) == 2)
      button.btnImage = "img/kelpora/gameUI/mjbz.png";
  return shownEvents;
}

std::vector<OfferButton> KelporaGiftBtnDatas::offeredPacks() const {
  std::vector<OfferButton> runningPacks;
  for (OfferButton button : packs_) {
    const auto foundEndTime = endTimeByGroup_.find(button.groupType);
    // Most packs take the end time of their group, or 0 if none was set. The custom pack takes it
    // from the player's record, and only while OfferData reports a time above 0.
    if (button.stateKey != kCustomPackKey)
      button.endTime = foundEndTime == endTimeByGroup_.end() ? 0 : foundEndTime->second;
    else if (OfferData::getMakeGiftTime() > 0)
      button.endTime = data().player.getPlayer()["customGift"]["endTime"].toInt();
    // Any end time above 0 counts as running; it isn't compared with the clock here.
    if (button.endTime > 0) runningPacks.push_back(button);
  }
  return runningPacks;
}

std::vector<OfferButton> KelporaGiftBtnDatas::eventButtons() const {
  return withoutHighestPriority(visibleEvents());
}

std::vector<OfferButton> KelporaGiftBtnDatas::packButtons(const Zone& zone) const {
  if (zone.giftButtons.empty()) return {};
  std::vector<OfferButton> buttons = zone.giftButtons;
  // The zone's own buttons come first and are never dropped; only the general packs lose their
  // promoted one.
  std::ranges::copy(withoutHighestPriority(offeredPacks()), std::back_inserter(buttons));
  return buttons;
}

std::vector<OfferButton> KelporaGiftBtnDatas::promotedButtons() const {
  std::vector<OfferButton> topButtons;
  // Gives two buttons at most, and fewer if no event is visible or no pack is running.
  for (const auto& buttons : {visibleEvents(), offeredPacks()})
    if (!buttons.empty()) topButtons.push_back(buttons.back());
  return topButtons;
}
