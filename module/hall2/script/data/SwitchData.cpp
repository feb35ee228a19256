#include "module/hall2/script/data/SwitchData.h"

#include <algorithm>

#include "engine/core/Errors.h"
#include "module/public/script/utils/RedManager.h"

namespace {

// In the order of the server's list. "" has no button.
constexpr std::array<std::string_view, SwitchData::kCount> kKeys{"btnVipRight",
                                                                 "btnOneCharge",
                                                                 "btnMonth",
                                                                 "btnSign",
                                                                 "btnChargeDiscount",
                                                                 "btnExchangeCenter",
                                                                 "btnMall",
                                                                 "btnActivity",
                                                                 "",
                                                                 "btnMail",
                                                                 "btnRank",
                                                                 "btnExchangeCode",
                                                                 "btnShare",
                                                                 "btnBag",
                                                                 "btnChat",
                                                                 "btnWelfare",
                                                                 "btnRed",
                                                                 "btnTimeAward",
                                                                 "btnDayGiftCharge",
                                                                 "btnPdRank",
                                                                 "btnAdv",
                                                                 "CouponYuan",
                                                                 "btnShareFriends",
                                                                 "openBox",
                                                                 "btnCompetitive",
                                                                 "btnOppoCommunity",
                                                                 "btnBatteryGift",
                                                                 "btncustomService",
                                                                 "btnSeaTask",
                                                                 "btnHappyFishpond",
                                                                 "btnRealThingShow",
                                                                 "rankPlayerNickShow",
                                                                 "sendTorpeno",
                                                                 "treasuryRank",
                                                                 "dragonscore",
                                                                 "torpenotreasure",
                                                                 "torpenoRankLevMsg",
                                                                 "monkeyscore",
                                                                 "btnVipShop",
                                                                 "btnDayTreasure",
                                                                 "demonscore",
                                                                 "btnActiveTopic",
                                                                 "btnTimeBuy",
                                                                 "btnDiggold",
                                                                 "btnPhoenixRank",
                                                                 "btnFeedBack",
                                                                 "btnEliminateScoreRank",
                                                                 "btnTorpenoSell",
                                                                 "btnNewPlayerAct",
                                                                 "btnMakeGift",
                                                                 "btnSeekDrogan",
                                                                 "btnTopicSmallActive",
                                                                 "btnElfTopicActive",
                                                                 "btnBrokeTip"};

constexpr std::string_view kNeverSent[] = {"btnCustomer", "btnPhoneBind", "btnSetting"};

// Events that begin and end while the player is there: the program alone decides on them.
constexpr std::string_view kOurs[] = {"btnActiveTopic", "btnTimeBuy", "btnSeekDrogan",
                                      "btnTopicSmallActive", "btnElfTopicActive"};

// Whose red dot comes with the switch.
constexpr std::string_view kDotted[] = {
    "btnActiveTopic",     "btnActivity", "btnBatteryGift", "btnDayGiftCharge", "btnDiggold",
    "btnElfTopicActive",  "btnMail",     "btnMonth",       "btnNewPlayerAct",  "btnSeaTask",
    "btnTopicSmallActive"};

bool isIn(const auto& keys, std::string_view key) {
  return std::ranges::find(keys, key) != std::end(keys);
}

}  // namespace

size_t SwitchData::place(std::string_view key) {
  const auto found = std::ranges::find(kKeys, key);
  if (key.empty() || found == kKeys.end())
    throw ProgramError("no such switch: " + std::string(key));
  return size_t(found - kKeys.begin());
}

void SwitchData::setFuncs(const Value& functions) {
  for (size_t i = 0; i < std::min(functions.size(), kCount); ++i) {
    if (kKeys[i].empty()) continue;
    const int state = int(functions[i].toInt());
    states_[i] = {state, state != 0};
    if (isIn(kDotted, kKeys[i])) redManager().updateRedState(kKeys[i], state == 2);
    changed(kKeys[i]);
  }
}

SwitchData::Switch SwitchData::getVisiByKey(std::string_view key) const {
  if (isIn(kNeverSent, key)) return Switch::NeverSent;
  const State& state = states_[place(key)];
  return state.server && state.on ? Switch::On : Switch::Off;
}

void SwitchData::updateStateByKey(std::string_view key, bool on) {
  State& state = states_[place(key)];
  state.on = on;
  if (isIn(kOurs, key)) state.server = on ? 2 : 0;
  changed(key);
}

void SwitchData::changeFuncsValue(std::string_view key, int value) {
  State& state = states_[place(key)];
  if (state.server) state.server = value;
  changed(key);
}
