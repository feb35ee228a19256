/*
 * Answers questions about the channel from several sources: the packaged channels.json, the
 * package's options from the server, the switches and the player's record. The constructor reads
 * the file once and picks the row of the host's channel.
 */
#include "module/hall2/script/data/ChannelData.h"

#include "engine/file/Files.h"
#include "host/Host.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/sdk/network/ServerConfigManager.h"

namespace {

bool hidesGoodsPricedInYuan(int yuan) {
  return data().player.getPlayer()["channelHideChargeMappers"].contains(yuan);
}

}  // namespace

// The row is looked up in `settings_`, which therefore has to be declared before `channelRow_`.
ChannelData::ChannelData()
    : settings_(files().readJson("hall2/res/json/channels.json")),
      channelRow_(settings_["channels"][host().facts.channel]) {}

bool ChannelData::isChannelListedIn(const char* listName) const {
  return settings_[listName].contains(host().facts.channel);
}

// A channel without a row keeps the guest login, whatever the option says.
bool ChannelData::isHideQuckLogin() const {
  return channelRow_ && serverConfig().isPackageOptionOn("hideguest");
}

bool ChannelData::ishideService() const {
  return settings_["hideService"].contains(get_product_band());
}

// The option works the other way round: turning it on removes the agreement by default.
bool ChannelData::isxieyi() const { return !serverConfig().isPackageOptionOn("xieyi"); }

bool ChannelData::isNickShow() { return data().switches.isOn("rankPlayerNickShow"); }
bool ChannelData::isHideShowOneYuan() { return hidesGoodsPricedInYuan(1); }
bool ChannelData::isHideGoods() { return hidesGoodsPricedInYuan(1000); }

// The server's package settings come first, then the channel's row, then "UI0".
std::string ChannelData::channelWithUI() const {
  return serverConfig().packageConfig()["uistyle"].toText(channelRow_["uistyle"].toText("UI0"));
}

// Only UI2 and UI3 have a folder of their own, such as "UI/UI3/login/". Other styles share
// "login/".
std::string ChannelData::getHallLoginSpinePath() const {
  const std::string style = channelWithUI();
  return style == "UI2" || style == "UI3" ? "UI/" + style + "/login/" : "login/";
}

std::string ChannelData::getHallBtnAnimPath() const {
  return channelWithUI() == "UI3" ? "UI/UI3/" : "";
}

std::string ChannelData::getChannelLoadingImg() {
  const std::string& channel = host().facts.channel;
  return "UI/" + channel + "/" + channel + ".jpg";
}
