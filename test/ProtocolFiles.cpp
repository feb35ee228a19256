// Each protocol module has its messages in one file and their numbers in another.
#include <set>

#include "engine/codec/MessageTable.h"
#include "engine/core/Text.h"
#include "module/config/Paths.h"
#include "module/sdk/pb/Tips.h"
#include "test/EngineStage.h"

namespace {

using ProtocolFiles = EngineStage;

TEST_F(ProtocolFiles, EveryMessageHasOneNumber) {
  setSearchPaths();
  std::multiset<std::string> numbered, written;
  for (const std::string& protocol : files().list(paths().module)) {
    if (!protocol.ends_with(".proto")) continue;
    const MessageTable messages(protocol.substr(paths().module.size()));
    for (const auto& [id, name] : messages.names()) numbered.insert(name);
    for (const std::string& line : split(files().read(protocol).value(), "\n"))
      if (const auto words = split(line, " "); words[0] == "message")
        if (words[1].ends_with("_REQC") || words[1].ends_with("_ACKC")) written.insert(words[1]);
  }
  EXPECT_GT(numbered.size(), 1000u);
  EXPECT_EQ(numbered, written);
}

TEST_F(ProtocolFiles, TipsAreForRepliesOfTheirModule) {
  setSearchPaths();
  for (const std::string& tips : files().list(paths().module)) {
    if (!tips.ends_with(".tips")) continue;
    const MessageTable messages(tips.substr(paths().module.size()));
    for (const std::string& line : split(files().read(tips).value(), "\n"))
      if (!line.starts_with(' ') && !line.empty() && !messages.idOf(upper(line) + "_ACKC"))
        ADD_FAILURE() << tips << " has no reply " << line;
  }
}

TEST_F(ProtocolFiles, TheCodeChoosesTheTip) {
  setSearchPaths();
  const TipTable tips("hall2/res/pb/PBEca.pb");
  const std::pair<Value, const char*> replies[] = {
      {{{"result", 0}}, "热门大奖兑换后，请在邮件中查收！"},
      {{{"result", 2}, {"couponType", 2}}, "兑换活动已经结束"},
      {{{"result", 1}, {"couponType", 4}}, "未找到相关奖券兑换ID"},
      {{{"result", 1}, {"couponType", 2}}, "未找到相关兑换物品"},
      {{{"result", 99}}, ""},
      {{{"result", 99}, {"msg", "no"}}, "no"}};
  for (const auto& [reply, tip] : replies)
    EXPECT_EQ(tips.text("coupon_exchange_goods", reply), tip) << describe(reply);
  EXPECT_EQ(TipTable("hall2/res/pb/PBActive.pb").text("active_charge_torpedo", {}),
            "活动数据获取失败！")
      << "a reply that nobody can read";
}

}  // namespace
