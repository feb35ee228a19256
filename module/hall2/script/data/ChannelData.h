// What differs by the channel that a build is given out through: above all its band, the family of
// the store whose login, payment and reports it uses. The channels stand in
// hall2/res/json/channels.json.
#pragma once

#include <string>

#include "engine/core/Value.h"

class ChannelData {
 public:
  ChannelData();

  // "VQ" where players have accounts of ours.
  std::string get_product_band() const { return row_["band"].toText("VQ"); }
  // The channel's row: band, appid, qqappid, wxappid, … Null for a channel without one.
  const Value& row() const { return row_; }

  bool isThirdLogin() const { return row_["loginPanel"] == 2; }  // players log in with the store
  bool isHideQuckLogin() const;                                  // no way in as a guest
  bool isphoneBind() const { return row_["phoneBind"] != 2; }
  bool isHideModifyName() const { return isIn("hideModifyName"); }
  bool ishideService() const;
  bool isxieyi() const;  // who comes to the login screen has agreed

  // What an analytics service hears of.
  bool reyun_reportRegister() const { return isIn("reyun_reportRegister"); }
  bool reyun_reportPurchase() const { return isIn("reyun_reportPurchase"); }

  // What the server switches for the channel.
  static bool isNickShow();         // players' names in rank lists
  static bool isHideShowOneYuan();  // the first offer of one yuan
  static bool isHideGoods();        // what costs 1000 yuan and more

  // --- The style of the lobby, and where its pictures lie ---
  std::string channelWithUI() const;          // UI0, UI2 or UI3
  std::string getHallLoginSpinePath() const;  // the animation of the login screen
  std::string getHallBtnAnimPath() const;     // goes before the animations of buttons
  static std::string getChannelLoadingImg();

 private:
  bool isIn(const char* list) const;  // of channels

  Value all_, row_;
};
