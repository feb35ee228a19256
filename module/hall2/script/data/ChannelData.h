// Settings of the channel: the store or website that distributes this build. The most important one
// is the band, the family of stores whose login, payment and reports are used. The channels are in
// hall2/res/json/channels.json.
#pragma once

#include <string>

#include "engine/core/Value.h"

class ChannelData {
 public:
  ChannelData();

  // "VQ" if players have accounts of the game's own servers.
  std::string get_product_band() const { return channelRow_["band"].toText("VQ"); }
  // The channel's row: band, appid, qqappid, wxappid, … Null for a channel without one.
  const Value& row() const { return channelRow_; }

  bool isThirdLogin() const { return channelRow_["loginPanel"] == 2; }  // with the store's account
  bool isHideQuckLogin() const;                                         // no guest login
  bool isphoneBind() const { return channelRow_["phoneBind"] != 2; }    // players can bind a phone
  bool isHideModifyName() const { return isChannelListedIn("hideModifyName"); }
  bool ishideService() const;  // hide most contacts of the customer service
  bool isxieyi() const;        // the player agrees to the terms ("xieyi") by default

  // What is reported to an analytics service.
  bool reyun_reportRegister() const { return isChannelListedIn("reyun_reportRegister"); }
  bool reyun_reportPurchase() const { return isChannelListedIn("reyun_reportPurchase"); }

  // Settings that the server sends for the channel.
  static bool isNickShow();         // show names in leaderboards
  static bool isHideShowOneYuan();  // hide the first offer of one yuan
  static bool isHideGoods();        // hide goods for 1000 yuan and more

  // --- The style of the lobby, and the paths of its pictures ---
  std::string channelWithUI() const;          // UI0, UI2 or UI3
  std::string getHallLoginSpinePath() const;  // the animation of the login screen
  std::string getHallBtnAnimPath() const;     // prefix of the paths of button animations
  static std::string getChannelLoadingImg();

 private:
  bool isChannelListedIn(const char* listName) const;  // the list has this channel

  Value settings_, channelRow_;
};
