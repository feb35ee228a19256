// The buttons for gift packs and events. The best event and the best pack have separate buttons
// with their remaining time. The zone's own packs fold out of another button. RoomData keeps the
// offers of the server, by the popups that sell them.
#pragma once

#include "module/kelpora/script/hud/HudButtons.h"
#include "module/public/script/mvc/ViewBase.h"

class KelporaGiftBtnDatas;
struct GiftButton;

class Offers : public PartsNode {
 public:
  explicit Offers(Room& room);

  // Offers a kind of packs until this server time in ms. 0 ends the offer.
  void setEndTime(int group, int64_t endTime);
  void offer(const char* popup, const Value& record);  // and updates an open popup
  void withdraw(const char* popup);                    // also closes the popup
  std::vector<HudButton> events() const;               // without the one that has a separate button
  Signal<> changed;

 private:
  void refresh();
  HudButton buttonOf(const GiftButton& gift) const;
  void showTime(Node& button, const GiftButton& gift, bool withHours = true);
  void showPromoted();
  void fillGifts();

  Room& room_;
  KelporaGiftBtnDatas& offers_;
  std::string promoted_;  // the content of the separate buttons
};

// A popup that sells an offer. `record` is what the server has sent about it.
struct OfferPopup : ViewBase {
  using ViewBase::ViewBase;
  void onCreate() override { sell(arguments()); }
  virtual void sell(const Value& record) = 0;
};
