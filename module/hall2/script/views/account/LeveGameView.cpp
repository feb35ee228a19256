// Asks before a logout, and shows the rewards that the player would miss.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/WelfareData.h"
#include "module/sdk/util/VQInterface.h"

namespace {

// Fills three reminders from the player's counts, his VIP row and the next sign-in reward, then
// waits for his choice. Staying, or a tap on the mask, just closes the window. Leaving goes
// through logOut, which picks the way by the channel's account provider.
class LeveGameView : public ViewBase {
 public:
  LeveGameView() : ViewBase("hall2/res/Personal/LeaveGame.csb") {}

 protected:
  void onCreate() override {
    closeBy("Button_playagain", "Panel_mask");
    click("Button_leave", SoundCue::Close, [] { logOut(); });
    const auto& player = data().player;
    const Value& vipRow = data().csv.getMember(player.getMemberInfo().level);
    // May be empty. The sign-in row is still shown then, but with a blank reward and a blank note.
    const auto nextSignIn = data().welfare.getNextDay();
    // Each row may have a name, a money text and a note. The first has no money, as it only tells
    // the time.
    const Value reminders =
        Value::list({{{"name", "定时礼包"}, {"note", "领奖时间:\n" + timedGiftPeriodText()}},
                     {{"name", "破产补助"},
                      {"money", "x" + amountText(vipRow["goldnumber"].toInt())},
                      {"note", "还可以领" + std::to_string(player.count(Grow::RELIEF_CNT)) + "次"}},
                     {{"name", "每日签到"},
                      {"money", nextSignIn ? "x" + nextSignIn->rewardAmount : ""},
                      {"note", nextSignIn ? nextSignIn->hint : ""}}});
    fillPanel("Panel_reminders", "Panel_reminder", reminders,
              [](const Row& row, const Value& reminder) {
                row.setText("Text_name", reminder["name"]);
                row.setText("Text_money", reminder["money"]);
                row.setText("Text_frequency", reminder["note"]);
              });
  }

 private:
  // Some stores log the player out themselves and then notify the program.
  static void logOut() {
    const std::string accountProvider = data().channelData.get_product_band();
    // For these two the login screen isn't opened here. The report is all that this view does.
    if (accountProvider == "iapppay" || accountProvider == "vuzazoz")
      return vqInterface().report("logout");
    hall().showLogin();
  }
};

}  // namespace

REGISTER_VIEW(LeveGameView);
