// The way to gift packs and events. The best event and the best pack stand alone, with the time
// that they last; the zone's own packs fold out of a button. What the server offers is kept with
// the room, by the popup that sells it.
#pragma once

#include "module/kelpora/script/hud/HudButtons.h"
#include "module/public/script/mvc/ViewBase.h"

class KelporaGiftBtnDatas;
struct GiftButton;

class Offers : public PartsNode {
 public:
  explicit Offers(Room& room);

  void run(int group, int64_t ends);  // a kind of packs, until that server ms; 0: no more
  void offer(const char* popup, const Value& record);  // an open popup shows it at once
  void withdraw(const char* popup);                    // and closes it
  std::vector<HudButton> events() const;               // that do not stand alone
  Signal<> changed;

 private:
  void refresh();
  HudButton buttonOf(const GiftButton& gift) const;
  void showTime(Node& button, const GiftButton& gift, bool hours = true);
  void showPromoted();
  void fillGifts();

  Room& room_;
  KelporaGiftBtnDatas& known_;
  std::string promoted_;  // what is shown of them
};

// A popup that sells what the room keeps of it.
struct OfferPopup : ViewBase {
  using ViewBase::ViewBase;
  void onCreate() override { sell(arguments()); }
  virtual void sell(const Value& record) = 0;
};
