// The buttons for gift packs and events. The best event and the best pack have separate buttons
// with their remaining time. The zone's own packs fold out of another button. RoomData keeps the
// offers of the server, by the popups that sell them.
#pragma once

#include "module/kelpora/script/room/HudButtons.h"
#include "module/public/script/mvc/ViewBase.h"

class KelporaGiftBtnDatas;
struct OfferButton;

class Offers : public PartsNode {
 public:
  explicit Offers(Room& room);

  // Offers a kind of packs until this server time in ms. 0 ends the offer.
  void setEndTime(int goodsGroup, int64_t endTime);
  void setOffer(const char* popupKey, const Value& record);  // and updates an open popup
  void removeOffer(const char* popupKey);                    // also closes the popup
  // Opens the popup as soon as nothing covers the room, unless the offer has ended by then.
  void openWhenUncovered(const char* popupKey);
  std::vector<HudButton> eventButtons();  // without the one that has a separate button
  Signal<> changed;

 private:
  void refresh();
  HudButton buttonOf(const OfferButton& offer);
  void showOfferTimeLeft(Node& button, const OfferButton& offer, bool withHours = true);
  void showPromotedOffers();
  void fillPackRow();

  Room& room_;
  KelporaGiftBtnDatas& giftButtons_;
  std::string shownPromotedContent_;  // the content of the separate buttons
};

// A popup that sells an offer. `record` is what the server has sent about it.
struct OfferPopup : ViewBase {
  using ViewBase::ViewBase;
  void onCreate() override { showOffer(arguments()); }
  virtual void showOffer(const Value& record) = 0;
};
