// What the lobby gives, and what players tell each other; SeenTable.h tells of the columns.
#include "test/SeenTable.h"

namespace {

const SeenRow kRows[] = {
    // Signing in: the day that it is, and the gift of the month that was pressed
    {.at = "showSign",
     .given = R"({"facts": {"signDay": 2}})",
     .steps = {"Button_get"},
     .seen = {"Panel_signed#3", "!Panel_signed#4", "Text_totalDay 本月已签到4天",
              "Button_get 今日已签到", "Panel_extra/Text_count x1000"},
     .sent = {"player_sign_get"}},
    {.at = "showSign",
     .given = R"({"player_sign_seach": {"signTotal": [
         {"growId": [100001], "growValue": [3000], "state": 2},
         {"growId": [100001], "growValue": [5000], "state": 1}, {}, {}, {}, {}]}})",
     .steps = {"Panel_total=5天"},
     .sent = {"player_sign_total_reward_get id=2"},
     .opened = "CurrentAwardView"},
    // Gold for who is broke, by his level, and what helps him otherwise
    {.at = "showWelfare",
     .steps = {"Button_Relief", "ReliefView/Button_close", "Button_Fixed", "FixedView/Button_close",
               "Button_DaySign"},
     .opened = "DaySignView"},
    {.at = "showRelief",
     .given = R"({"has": {"GOLD": 900, "VIP": 3}})",
     .steps = {"Button_GetRelief"},
     .seen = {"reliefMoney_Num X5000", "Text_GetCountsay 剩余2次，金币小于2000可领取*"},
     .sent = {"get_relief_fund"}},
    {.at = "showRelief", .seen = {"Button_GetRelief (off)"}},
    {.at = "ReliefAllView",
     .steps = {"Panel_card=120000金币/Button_buy"},
     .seen = {"Text_time 4:*", "Button_GetRelief (off)", "ShopName 120000金币价格：12元"}},
    {.at = "ReliefAllView", .steps = {"Button_offer"}, .opened = "PayFirstView"},
    // Who stays in the rooms
    {.at = "room 1",
     .steps = {R"(server game_time_progress_info {"curProgress": 2, "leftTime": 0,
         "gameTimeRewards": [{"time": 300, "growValue": [1000]}, {"time": 600, "growValue": [2000]},
                             {"time": 900, "growValue": [4000]}]})",
               "Panel_freegold", "OnlineIconView/icon"},
     .sent = {"game_time_progress_reward id=2"}},
    // The red packet of the day
    {.at = "RedBagView",
     .steps = {"Button_open"},
     .seen = {"Text_moneynum 0.88元", "Text_je 1.88元", "Panel_items/Text_count x2000",
              "Text_shuoming 累积30元即可在微信中提现"},
     .sent = {"red_packet_open"}},
    {.at = "RedBagView", .steps = {"Button_open", "Button_duih"}, .opened = "ExchangeMoneyView"},
    // Codes, of the house and of friends
    {.at = "showExchange",
     .steps = {"TextField_input FISH-2024", "Button_confirm"},
     .seen = {"awardBase/Text_count x8888"},
     .sent = {"cdkey cdkeyId=FISH-2024"},
     .opened = "CurrentAwardView"},
    {.at = "showFriendsShare",
     .steps = {"Button_share", "ShareInvitationCodeView/Button_close", "Button_input",
               "TextField_input AB77", "Button_ok"},
     .seen = {"Button_input 已领取"},
     .sent = {"friend_invite_code_award_get inviteCode=AB77",
              "!friend_invite_total_charge_award_get"}},
    {.at = "showFriendsShare",
     .steps = {"Button_check", "Button_get"},
     .seen = {"noAward_txtTip 还差40元可得下一档邀请奖励*"},
     .sent = {"friend_invite_total_charge_award_get", "!friend_invite_code_award_get"}},
    // Mails: a notice is only read, a prize goes by post
    {.at = "showMail",
     .steps = {"Button_mailNotice"},
     .seen = {"Text_Subject 维护公告", "Text_Content 今晚六点例行维护。",
              "!Button_Receive_Reward"}},
    {.at = "showMail",
     .steps = {"Button_Receive_Reward", "TextField_Name 王小明", "TextField_Phone 13800000000",
               "Button_Confirm"},
     .seen = {"Button_Receive_Reward 已领取"},
     .sent = {"fillin_realthing_mail_ship mailId=2 name=王小明 phone=13800000000 …"}},
    // Each board is asked for, and explained, for itself
    {.at = "showRank",
     .steps = {"Button_burst"},
     .seen = {"Text_info 爆庄次数", "Text_notice 注：爆庄榜*"},
     .sent = {"game_rank_seach rankType=1", "game_rank_seach rankType=2"}},
    {.at = "showRank",
     .given = R"({"game_rank_seach": {"ranks": [{"rank": 1, "playerId": 7, "score": 9}]}})",
     .seen = {"my_item/Text_rank 20+", "my_item/Label_text 未上榜"}},
    // What is said is what was pressed
    {.at = "showTalking",
     .steps = {"talk_item=人在江湖飘，哪能不挨刀"},
     .seen = {"!TalkingView"},
     .sent = {"chat_face faceId=203 toPlayerId=0 color=0"}},
    // Members
    {.at = "showVipCer",
     .steps = {"Text_mobile 13800000000", "Text_qq 88001", "Button_Award"},
     .seen = {"!VipCerView"},
     .sent = {"privilege_auth_get_award mobile=13800000000 wechat= qq=88001"}},
    {.at = "showPrivilegeGold",
     .seen = {"Text_invitation 您当前为会员2\n升级至会员4\n每日首次登录可补足金币至50万"}},
    {.at = "lobby",
     .steps = {R"(server push_vip_info {"level": 5})", "1.2", "GetVipRewardView/Button_1"},
     .seen = {"Text_level 会员5特权"},
     .opened = "VipView"},
};

INSTANTIATE_TEST_SUITE_P(Gifts, SeenTable, testing::ValuesIn(kRows), nameOfRow);

}  // namespace
