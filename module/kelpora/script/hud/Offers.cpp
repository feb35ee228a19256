/*
 * Turns offers into buttons, and a press on one into a popup, a window of the hall or a topic. The
 * message handlers store a record for a popup and an end time for a group of packs. A new end time
 * calls refresh(), as do changes of the switches and of some player values. refresh() updates the
 * promoted row and the button for packs, then tells listeners through changed(). The records
 * belong to the room's data, so they are there for a popup that opens later.
 */
#include "module/kelpora/script/hud/Offers.h"

#include <algorithm>

#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/GoodsGroup.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/data/TopicData.h"
#include "module/hall2/script/managers/GameItemManager.h"
#include "module/kelpora/script/data/KelporaGiftBtnDatas.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/guides/Guide.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/views/ActiveItemNode.h"
#include "module/public/script/utils/DoubleTap.h"
#include "module/public/script/utils/MessageBox.h"

namespace {

constexpr float kButtonStep = 88;

// A popup has priority and gets the last record stored under its name. Without a topic, the hall
// opens the window. A topic opens only if its package has the status NORMAL; otherwise a tip
// appears instead.
void open(const Node& owner, const GiftButton& gift, const Value& records) {
  if (!gift.popup.empty()) return void(showPopup(gift.popup, records[gift.popup]));
  if (!gift.topic) return void(hall().open(gift.opener));
  const auto package = make<GameItemManager>(TopicData::getVersionInfo(*gift.topic));
  if (package->checkStatus() != GameItemManager::GameStatus::NORMAL) return newTip(gift.outdated);
  openTopic(owner, *gift.topic);
}

}  // namespace

Offers::Offers(Room& room) : room_(room), offers_(*room.roomData.offers) {
  Node& side = addHudSide(*this, Corner::Left);
  HudEdges& edges = *room.part<HudEdges>();
  Node& promoted = side.addChild(make<Node>(), 0, "promoted");
  promoted.setVisible(false);
  edges.add(promoted, {Corner::Left, 4});
  // In zones for new players and for coupons, another button has this place.
  if (!room.zone.newcomerExtras && !room.zone.couponLevels) {
    Node& packs = side.addChild(make<Node>(), 0, "packs");
    edges.add(packs, {Corner::Left, 3});
    packs.addChild(make<Node>(), 0, "gifts").setVisible(false);
    // The row is filled right before it is toggled, so it unfolds with the gifts of this moment.
    const auto open = ignoreDoubleTap([this] {
      fillGifts();
      toggleRow(part("gifts"));
    });
    showHudButton(
        packs, {.name = "Button_yCLB", .picture = "gameUI/yclb.png", .text = "礼包", .open = open});
  }
  data().switches.changed.connect(this, [this](std::string_view) { refresh(); });
  data().player.changed.connect(this, [this](int id) {
    if (id == 0 || id == Grow::KVOR_GUN_LV) refresh();
  });
  refresh();
}

void Offers::setEndTime(int group, int64_t endTime) {
  offers_.setGiftBagTime(group, endTime);
  refresh();
}

// Stores the record first, for a popup that is opened later by its button, and then hands it to
// the popup if that is open now.
void Offers::offer(const char* popup, const Value& record) {
  offers_.records.set(popup, record);
  if (auto* open = getPopup<OfferPopup>(popup)) open->sell(record);
}

void Offers::withdraw(const char* popup) {
  offers_.records.set(popup, {});
  if (ViewBase* open = findPopup(popup)) open->removeSelf();
}

// The callback keeps its own copy of the gift, because the one passed in may not live as long as
// the button.
HudButton Offers::buttonOf(const GiftButton& gift) const {
  return {.name = gift.funcType,
          .picture = gift.btnImage,
          .text = gift.name,
          .open = [this, gift] { open(*this, gift, offers_.records); },
          .feature = gift.stateKey};
}

std::vector<HudButton> Offers::events() const {
  std::vector<HudButton> buttons;
  for (const GiftButton& event : offers_.leftButtons()) buttons.push_back(buttonOf(event));
  return buttons;
}

void Offers::refresh() {
  showPromoted();
  // Finds nothing in zones where the constructor has left out the packs.
  if (const auto buttons = all("Button_yCLB"); !buttons.empty()) {
    const auto gifts = offers_.rightButtons(room_.zone);
    // Finds the gift that ends first and skips those with limitTimes 0. From 0, 5000 and 3000 it
    // takes 5000, then 3000. If no gift has a limit, it stays empty and showTime() gets 0.
    GiftButton firstToEnd;
    for (const GiftButton& gift : gifts)
      if (gift.limitTimes && (!firstToEnd.limitTimes || gift.limitTimes < firstToEnd.limitTimes))
        firstToEnd = gift;
    setShown("packs", !gifts.empty());
    showTime(*buttons.front(), firstToEnd);
  }
  changed();
}

// The callback ends the whole group, not just this gift, by setting its end time to 0. That
// refreshes the buttons.
void Offers::showTime(Node& button, const GiftButton& gift, bool withHours) {
  showTimeOn(
      button, gift.limitTimes, [this, group = gift.groupType] { setEndTime(group, 0); }, withHours);
}

void Offers::showPromoted() {
  const std::vector<GiftButton> gifts = offers_.promoted();
  // Images and end times together identify what is displayed. If they are unchanged, the nodes
  // stay; a new end time alone rebuilds the row.
  std::string content;
  for (const GiftButton& gift : gifts) content += gift.btnImage + std::to_string(gift.limitTimes);
  if (std::exchange(promoted_, content) == content) return;  // the player may be pressing one
  Node& row = part("promoted");
  row.removeAllChildren();
  row.setVisible(!gifts.empty());
  Vec2 place;
  for (const GiftButton& gift : gifts) {
    // place.x is 0 for the first button, so it alone gets withHours.
    showTime(showHudButton(row, buttonOf(gift), place), gift, !place.x);
    place.x += kButtonStep;
  }
}

void Offers::fillGifts() {
  Node& row = part("gifts");
  row.removeAllChildren();
  Vec2 place;
  for (const GiftButton& gift : offers_.rightButtons(room_.zone)) {
    // Steps before placing a button, unlike showPromoted(), so the first gift is at 88 and the
    // second at 176.
    place.x += kButtonStep;
    showTime(addToRow(row, buttonOf(gift), place), gift);
  }
}

REGISTER_ROOM_PART(Offers, RoomLayer::Hud);

// --- What the server offers ---

namespace {

void handleLimitedGift(Room& room, const Value& message) {
  constexpr const char* kPopupName = "fishlimit";
  Offers& offers = *room.part<Offers>();
  const bool isOpen = message["open"].toBool();
  offers.setEndTime(GoodsGroup::LimitedGift, isOpen ? message["shopInfo"]["endTime"].toInt() : 0);
  if (!isOpen) return offers.withdraw(kPopupName);
  const bool opensPopup = message["popup"].toBool(),
             isForThisZone = message["zoneId"] == room.zone.id;
  if (!isForThisZone || (opensPopup && isGuidePending(room))) {  // then only its button appears
    // Stored without offer(), so an open popup is not updated, but the button can still pass the
    // record on when it is pressed.
    room.roomData.offers->records.set(kPopupName, message);
    return;
  }
  offers.offer(kPopupName, message);
  if (opensPopup) showPopup(kPopupName, message);
}

const bool handlers = Room::addHandlers({
    {"fish_boss_fatwa_info",
     [](Room& room, const Value& message) {
       room.part<Offers>()->offer("popuplimitpackage", message);
       // A message without this field leaves the end time as it was.
       if (message.has("bossFatwaTime"))
         room.part<Offers>()->setEndTime(GoodsGroup::BossGift, message["bossFatwaTime"].toInt());
     }},
    {"fish_boss_fatwa_close",
     [](Room& room, const Value&) {
       room.part<Offers>()->setEndTime(GoodsGroup::BossGift, 0);
       room.part<Offers>()->withdraw("popuplimitpackage");
     }},
    {"fish_power_gift_info",
     [](Room& room, const Value& message) {
       room.part<Offers>()->setEndTime(GoodsGroup::PowerGift, message["endTime"].toInt());
       room.part<Offers>()->offer("luckgifts", message);
       if (message["popWindow"].toBool()) showPopup("luckgifts", message);
     }},
    {"fish_power_gift_close",
     [](Room& room, const Value&) {
       room.part<Offers>()->setEndTime(GoodsGroup::PowerGift, 0);
       room.part<Offers>()->withdraw("luckgifts");
     }},
    {"fish_limit_gift_info", handleLimitedGift},
    {"custom_gift_update",
     [](Room&, const Value& message) {
       if (message["customGift"]) hall().open("showMakeGiftLayer");
     }},
    {"fish_universal_gift",
     [](Room& room, const Value& message) {
       constexpr const char* kPopupName = "omnipotentgift";
       // No end time is set for this pack. It is withdrawn when a message says that it was bought.
       if (message["universalGiftbagBuy"].toBool())
         room.part<Offers>()->withdraw(kPopupName);
       else
         room.part<Offers>()->offer(kPopupName, message);
     }},
});

}  // namespace
