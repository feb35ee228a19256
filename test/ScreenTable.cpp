// Screens of the lobby, and what leads to them. ScenarioTest.h explains the columns.
#include "test/ScenarioTest.h"

namespace {

const Scenario kRows[] = {
    // A button next to a total leads to the shop that sells more of it
    {.at = "lobby",
     .given = R"({"facts": {"firstCharge": 101}})",
     .steps = {"btn_add_diamond"},
     .seen = {"Panel_card#2 60钻石"},
     .opened = "ShopView"},
    {.at = "lobby", .steps = {"btn_add_jq"}, .opened = "ExchangeMallView"},
    // The player claims the gift of the level that is shown, not that of his own level
    {.at = "showVip",
     .given = R"({"has": {"VIP": 3}})",
     .steps = {"Button_left", "Button_get"},
     .seen = {"Text_level 会员2特权", "Button_get 已领取"},
     .sent = {"vip_award_get index=2"}},
    // An unfinished task leads to its screen, a finished one is claimed
    {.at = "showTask",
     .given = R"({"task_info": {"hallTasks": [{"taskId": 1}]}})",
     .steps = {"Panel_item=分享一次/Button_state"},
     .opened = "ShareView"},
    {.at = "showTask",
     .steps = {"Button_state=领取"},
     .sent = {"task_receive_award gameId=0 taskId=3"},
     .opened = "CurrentAwardView"},
    {.at = "showRank",
     .seen = {"Panel_item=金鲨克星/Text_rank 4", "Panel_item=金鲨克星/Label_text 1.89万",
              "my_item/Label_text 2万"}},
    // The newest mail is first. The player reads another one and claims its gift
    {.at = "showMail", .seen = {"Panel_MailItem 实物大奖", "Panel_MailItem#2 开服好礼"}},
    {.at = "showMail",
     .steps = {"Panel_MailItem=开服好礼", "Button_Receive_Reward"},
     .sent = {"operation_mail operation=readMail mailId=[2]",
              "operation_mail operation=readMail mailId=[1]",
              "operation_mail operation=getMailReward mailId=[1]"},
     .opened = "CurrentAwardView"},
    // Popups over a room
    {.at = R"(popup Message {"index": 2})", .seen = {"Text_desc 您的钻石不足，是否立即购买？"}},
    {.at = R"(popup Message {"index": 2})", .steps = {"Button_confirm"}, .opened = "PayFirstView"},
    {.at = "showVip",
     .given = R"({"has": {"VIP": 3}})",
     .steps = {"Button_left"},
     .seen = {"Panel_items/Text_count x2万", "Panel_items/Text_count#2 x10"}},
    {.at = "showMail",
     .seen = {"Panel_MailItem=开服好礼/Text_Date 2023-11-15",
              "Panel_MailItem=实物大奖/Text_Date 2023-11-15"}},
};

INSTANTIATE_TEST_SUITE_P(Screens, ScenarioTest, testing::ValuesIn(kRows), nameOfRow);

}  // namespace
