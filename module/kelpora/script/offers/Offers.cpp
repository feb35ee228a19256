/*
 * Shows the buttons of the room's offers and keeps what the server says about them. The message
 * handlers at the end pass end times to setEndTime and records to setOffer or removeOffer. A new
 * end time leads to refresh, which updates the promoted row and the pack button and then emits
 * changed, so that FreeGold can update its events. Records are kept in packRecords, where a tapped
 * button or a waiting popup finds them. Popups that should open by themselves are queued in the
 * room's waitingWindows.
 */
#include "module/kelpora/script/offers/Offers.h"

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
#include "module/kelpora/script/offers/ActiveItemNode.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/public/script/utils/DoubleTap.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

constexpr float kButtonStep = 88;

// An offer opens in one of three ways, tried in this order: a popup with its stored record, a
// window of the hall, or a topic. The window is used when there is neither a popup key nor a
// topic.
void openOffer(const Node& owner, const OfferButton& offer, const Value& packRecords) {
  if (!offer.popupKey.empty()) return void(showPopup(offer.popupKey, packRecords[offer.popupKey]));
  if (!offer.topic) return void(hall().open(offer.windowName));
  // This manager only checks the package. If it isn't ready, the player gets a tip and no download
  // starts here.
  const auto eventPackage = make<GameItemManager>(TopicData::getVersionInfo(*offer.topic));
  if (eventPackage->checkStatus() != GameItemManager::GameStatus::NORMAL)
    return newTip(offer.updateNeededText);
  openTopic(owner, *offer.topic);
}

}  // namespace

Offers::Offers(Room& room) : room_(room), giftButtons_(*room.roomData.offerButtonData) {
  Node& layout = addHudLayout(*this, Side::Left);
  HudEdges& edges = *room.part<HudEdges>();
  Node& promotedRow = layout.addChild(make<Node>(), 0, "promoted");
  promotedRow.setVisible(false);
  edges.placeAtEdge(promotedRow, {Side::Left, 4});
  // In zones for new players and for coupons, another button has this place.
  if (!room.zone.hasNewcomerExtras && !room.zone.isCouponZone) {
    // Only these zones get the pack button and its row, so code that uses them must allow for
    // their absence.
    Node& buttonArea = layout.addChild(make<Node>(), 0, "packs");
    edges.placeAtEdge(buttonArea, {Side::Left, 3});
    buttonArea.addChild(make<Node>(), 0, "gifts").setVisible(false);
    // The row is rebuilt at each tap before it is toggled, so it opens with the packs of that
    // moment.
    const auto togglePackRow = ignoreDoubleTap([this] {
      fillPackRow();
      toggleRow(part("gifts"));
    });
    createHudButton(buttonArea, {.name = "Button_yCLB",
                                 .picture = "gameUI/yclb.png",
                                 .text = "礼包",
                                 .open = togglePackRow});
  }
  data().switches.changed.connect(this, [this](std::string_view) { refresh(); });
  data().player.changed.connect(this, [this](int growId) {
    if (growId == PlayerStore::kPlayerRecord || growId == Grow::KVOR_GUN_LV) refresh();
  });
  refresh();
}

// An end time of 0 means that the group has no running offer; the handlers for closed offers and
// expired countdowns pass it.
void Offers::setEndTime(int goodsGroup, int64_t endTime) {
  giftButtons_.setGiftBagTime(goodsGroup, endTime);
  refresh();
}

void Offers::setOffer(const char* popupKey, const Value& record) {
  giftButtons_.packRecords.set(popupKey, record);
  // An open popup is updated in place. A closed one gets the stored record when it is opened.
  if (auto* openedPopup = getPopup<OfferPopup>(popupKey)) openedPopup->showOffer(record);
}

void Offers::removeOffer(const char* popupKey) {
  // The empty record also cancels a popup that is still waiting: its callback finds nothing to
  // show.
  giftButtons_.packRecords.set(popupKey, {});
  if (ViewBase* openedPopup = findPopup(popupKey)) openedPopup->removeSelf();
}

void Offers::openWhenUncovered(const char* popupKey) {
  // The server may send an offer again while its popup is open or waiting.
  if (findPopup(popupKey) || !giftButtons_.waitingPopupKeys.insert(popupKey).second) return;
  // The callback runs later and keeps the pointer, not a copy of the text. Callers must pass a key
  // that lives on, such as a literal.
  room_.roomData.waitingWindows.push_back([&giftButtons = giftButtons_, popupKey] {
    // If the key is missing, the player has opened the popup with its button.
    if (!giftButtons.waitingPopupKeys.erase(popupKey)) return;
    // Read when the popup's turn comes, so it shows the latest record and not the one that queued
    // it.
    const Value& record = giftButtons.packRecords[popupKey];
    // The server's message about the end may have been lost with the connection.
    const int64_t endTime =
        (record.has("shopInfo") ? record["shopInfo"] : record)["endTime"].toInt();
    // An end time of 0 means that none is known, so the offer counts as running.
    const bool hasEnded = endTime && endTime <= VQTimeUtil::getCurrentServerTime();
    if (record && !hasEnded) showPopup(popupKey, record);
  });
}

HudButton Offers::buttonOf(const OfferButton& offer) {
  // The offer is captured by value, as the button outlives the list it came from. The record is
  // read at the tap, so a later message needs no new button.
  return {.name = offer.funcType,
          .picture = offer.btnImage,
          .text = offer.name,
          .open =
              [this, offer] {
                // The player opens the offer himself, so the waiting popup must not show it a
                // second time.
                giftButtons_.waitingPopupKeys.erase(offer.popupKey);
                openOffer(*this, offer, giftButtons_.packRecords);
              },
          .feature = offer.stateKey};
}

std::vector<HudButton> Offers::eventButtons() {
  std::vector<HudButton> buttons;
  for (const OfferButton& event : giftButtons_.eventButtons()) buttons.push_back(buttonOf(event));
  return buttons;
}

void Offers::refresh() {
  showPromotedOffers();
  // Finds nothing in zones without the pack button, and the rest is skipped.
  if (const auto buttons = findAll("Button_yCLB"); !buttons.empty()) {
    const auto packs = giftButtons_.packButtons(room_.zone);
    // Finds the pack that ends first. Of the end times 0, 500 and 300 it takes 300, as 0 means no
    // end. If no pack ends, the empty offer is passed on.
    OfferButton firstEndingPack;
    for (const OfferButton& pack : packs)
      if (pack.endTime && (!firstEndingPack.endTime || pack.endTime < firstEndingPack.endTime))
        firstEndingPack = pack;
    setShown("packs", !packs.empty());
    showOfferTimeLeft(*buttons.front(), firstEndingPack);
  }
  // Comes last, so listeners that ask for eventButtons() find this part up to date. FreeGold
  // updates its button on this signal.
  changed();
}

void Offers::showOfferTimeLeft(Node& button, const OfferButton& offer, bool withHours) {
  // When the time runs out, the group is ended here without waiting for the server, and
  // setEndTime() refreshes the buttons.
  showTimeLeft(
      button, offer.endTime, [this, goodsGroup = offer.groupType] { setEndTime(goodsGroup, 0); },
      withHours);
}

void Offers::showPromotedOffers() {
  const std::vector<OfferButton> promotedOffers = giftButtons_.promotedButtons();
  std::string promotedContent;
  for (const OfferButton& offer : promotedOffers)
    promotedContent += offer.btnImage + std::to_string(offer.endTime);
  // exchange() stores the new content and returns the old. If pictures and end times are the same,
  // the buttons stay; rebuilding them would take away one that is being pressed.
  if (std::exchange(shownPromotedContent_, promotedContent) == promotedContent)
    return;  // the player may be pressing one
  Node& row = part("promoted");
  row.removeAllChildren();
  row.setVisible(!promotedOffers.empty());
  Vec2 position;
  for (const OfferButton& offer : promotedOffers) {
    // position.x is 0 only for the first button, so the first one alone shows its time with hours.
    showOfferTimeLeft(createHudButton(row, buttonOf(offer), position), offer, !position.x);
    position.x += kButtonStep;
  }
}

void Offers::fillPackRow() {
  Node& row = part("gifts");
  row.removeAllChildren();
  Vec2 position;
  for (const OfferButton& pack : giftButtons_.packButtons(room_.zone)) {
    // The step is added before placing, so the packs stand at 88, 176 and so on. The promoted row
    // starts at 0 instead.
    position.x += kButtonStep;
    showOfferTimeLeft(addToRow(row, buttonOf(pack), position), pack);
  }
}

REGISTER_ROOM_PART(Offers, RoomLayer::Hud);

// --- What the server offers ---

namespace {

void handleLimitedGift(Room& room, const Value& message) {
  constexpr const char* kPopupKey = "fishlimit";
  Offers& offersPart = *room.part<Offers>();
  const bool isOpen = message["open"].toBool();
  // Set in both cases, as an end time of 0 takes the button away when the offer is closed.
  offersPart.setEndTime(GoodsGroup::LimitedGift,
                        isOpen ? message["shopInfo"]["endTime"].toInt() : 0);
  if (!isOpen) return offersPart.removeOffer(kPopupKey);
  const bool opensPopup = message["popup"].toBool(),
             isForThisZone = message["zoneId"] == room.zone.id;
  if (!isForThisZone || (opensPopup && isGuidePending(room))) {  // then only its button appears
    // The record is only stored, so a tap on the button can show it. An open popup isn't updated
    // and none is queued.
    room.roomData.offerButtonData->packRecords.set(kPopupKey, message);
    return;
  }
  // The record must be stored before the popup is queued, as the queued callback reads it from
  // there.
  offersPart.setOffer(kPopupKey, message);
  if (opensPopup) offersPart.openWhenUncovered(kPopupKey);
}

const bool areHandlersAdded = Room::addHandlers({
    {"fish_boss_fatwa_info",
     [](Room& room, const Value& message) {
       room.part<Offers>()->setOffer("popuplimitpackage", message);
       // A message without bossFatwaTime leaves the known end time alone; reading it anyway would
       // set 0 and end the offer.
       if (message.has("bossFatwaTime"))
         room.part<Offers>()->setEndTime(GoodsGroup::BossGift, message["bossFatwaTime"].toInt());
     }},
    {"fish_boss_fatwa_close",
     [](Room& room, const Value&) {
       room.part<Offers>()->setEndTime(GoodsGroup::BossGift, 0);
       room.part<Offers>()->removeOffer("popuplimitpackage");
     }},
    {"fish_power_gift_info",
     [](Room& room, const Value& message) {
       room.part<Offers>()->setEndTime(GoodsGroup::LuckyGift, message["endTime"].toInt());
       // Stored before the popup is queued. If the popup is already open, this updates it and
       // openWhenUncovered() does nothing.
       room.part<Offers>()->setOffer("luckgifts", message);
       if (message["popWindow"].toBool()) room.part<Offers>()->openWhenUncovered("luckgifts");
     }},
    {"fish_power_gift_close",
     [](Room& room, const Value&) {
       room.part<Offers>()->setEndTime(GoodsGroup::LuckyGift, 0);
       room.part<Offers>()->removeOffer("luckgifts");
     }},
    {"fish_limit_gift_info", handleLimitedGift},
    {"custom_gift_update",
     [](Room&, const Value& message) {
       if (message["customGift"]) hall().open("showMakeGiftLayer");
     }},
    {"fish_universal_gift",
     [](Room& room, const Value& message) {
       constexpr const char* kPopupKey = "omnipotentgift";
       // This offer gets no end time here. It goes when the server reports it as bought.
       if (message["universalGiftbagBuy"].toBool())
         room.part<Offers>()->removeOffer(kPopupKey);
       else
         room.part<Offers>()->setOffer(kPopupKey, message);
     }},
});

}  // namespace
