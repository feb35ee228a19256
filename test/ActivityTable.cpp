// What a player reads on the pages of activities, page by page: a row opens one, presses some of it
// in order, and says what is there then. "given" is what the servers answer otherwise than
// peer/answers/ does, by request; what was won is closed on the way.
#include "engine/core/Text.h"
#include "engine/file/Json.h"
#include "module/hall2/script/data/ActiveData.h"
#include "test/ActivityStage.h"

namespace {

// A row is written by position, as {type, given, pressed, seen, news}, so a new field belongs at
// the end or the whole table must be rewritten. The order is also that of the test: the answers
// are changed, the page is opened, the steps are done, then the nodes and the red dot are looked
// at. The texts are plain pointers to literals, which live as long as the program, so copies of a
// row stay valid.
struct Case {
  int type;
  // The key is the name of the request, not that of the reply. One row may change several: the
  // eggs of type 22 change both active_egg_info and active_egg_lottery. An empty text changes
  // nothing, but a null would be read through by give(), so write "" instead.
  const char* given;                 // {"active_…": {"field": …}}
  // A name goes to press() as it stands, with its "#2" or its path. What begins with a number
  // other than zero is a wait, so a node whose name starts that way can't be pressed from here.
  // The closing of award windows isn't listed, because pressAll() does it between the steps.
  std::vector<const char*> pressed;  // names of nodes; "4.5" waits so many seconds
  // The first space ends the name and what follows belongs to the words, further spaces included:
  // "Text_gold 60000   +" asks Text_gold for "60000   +". After "!" the whole rest is the name, so
  // a row can say that a node is absent, but not that a node lacks certain words.
  std::vector<const char*> seen;  // "Text_own 情缘值：130", or only a name; "!Panel_gift" is not
  // Whether the entry still has its red dot once the last step is done, not when the page opens.
  // Type 210 shows both: On if nothing is pressed, Off after "Button_all".
  enum News { Off, On } news;
};

// Rows of one type stand together, but each runs as a test of its own and takes nothing from the
// row before. A purchase needs two steps: rows that stop at the buy button look for "PayWay", and
// those that go on to press "PayWay" look for what was bought. The place of a row in the table is
// part of its test's name, so a row put in the middle renames those after it, while one put at the
// end leaves the names alone.
const Case kCases[] = {
    // 11: pearls draw gems, gems buy gold, and many draws earn gifts
    {11, "", {}, {"Text_lastTimes 12", "Button_start 抽1次", "Text_gold 6元得60000金币"}, Case::On},
    {11, "", {"Button_less", "Button_more", "Button_more"}, {"Button_start 抽3次"}, Case::On},
    {11,
     R"({"active_dragon_treasure": {"growValue": [0, 0, 0, 0, 0, 30], "accumulateInfo": []}})",
     {"Button_more"},
     {"Button_start 抽1次", "Text_lastTimes 0"},
     Case::Off},
    {11,
     R"({"active_dragon_treasure_lottery": {"result": 1}})",
     {"Button_start"},
     {"Text_text 宝珠数量不足", "Text_lastTimes 12"},
     Case::On},
    {11,
     "",
     {"Button_exchange", "Button_ex"},
     {"Panel_offer/Text_name 10000金币", "Panel_offer#5/Text_name 青铜弹头", "Text_count 1"},
     Case::On},
    {11,
     "",
     {"Image_gift", "Button_receive"},
     {"Text_des 抽奖10次，可获得奖励", "Text_point 11/10", "Button_receive 已领取"},
     Case::On},
    // 15: tasks of the best hunters; what can be taken stands first
    {15,
     "",
     {"Button_lq"},
     {"Text_name 捕获3条金鲨", "Text_times 活动可领一次", "Text_times#2 每日可领一次"},
     Case::On},
    {15,
     R"({"active_hunting_fish_elite": {"taskInfos": [{"id": 1, "taskId": 1, "state": 1}]},
         "active_hunting_fish_elite_get_award": {"resultId": 4}})",
     {"Button_lq"},
     {"Text_text 任务还未完成", "Button_lq 领取", "Text_progress 0/0"},
     Case::On},
    // 17: scores of warheads, on two boards
    {17,
     "",
     {},
     {"Text_myRank 我的名次：4", "Text_myReward 我的奖励：金币 钻石", "Text_score 23000"},
     Case::Off},
    {17,
     "",
     {"Button_period", "Button_help"},
     {"Text_myReward 我的奖励：无", "Text_rule#2 *上榜积分需不低于5000点"},
     Case::Off},
    {17,
     R"({"active_torpedo_score_rank": {"dayOnOff": false}})",
     {},
     {"!Button_day", "Text_myScore 本期积分：21400"},
     Case::Off},
    // 22: eggs to smash, and what was in them to exchange
    {22, "", {}, {"Text_hammers 25", "Text_charge 6元", "Text_count#2 x0"}, Case::On},
    {22,
     R"({"active_egg_info": {"lotteryCount": 0, "growValue": [0, 0, 0, 0, 0]},
         "active_egg_lottery": {"resultId": 3}})",
     {"Panel_egg2/Button_more"},
     {"Text_text 没有足够的祝福小锤噢~", "Panel_egg2/Image_egg"},
     Case::Off},
    {22,
     "",
     {"Button_exchange", "Button_get#2"},
     {"Text_times 不限次", "Text_times#2 2/2", "Button_get#2 已兑换", "Text_times#3 不限次"},
     Case::On},
    {22,
     "",
     {"Button_exchange", "Button_get"},
     {"Text_text 将消耗所有的彩蛋进行奖励兑换"},
     Case::On},
    // 28: sticks with a fortune
    {28,
     "",
     {},
     {"Panel_draw/Text_count 16", "Button_buy 6元购60000金币", "Text_s 赠送10支"},
     Case::On},
    {28,
     "",
     {"Button_open", "Button_dh#2"},
     {"Text_times 剩余1次", "Text_times#2 剩余0次", "Text_times#4 无限次"},
     Case::On},
    // 43: tasks that pay in flower signs; these buy lots
    {43, "", {}, {"Text_signs 35", "Text_cost x10", "Button_tab1 签到任务"}, Case::On},
    {43, "", {"Button_all"}, {"Text_signs 45", "Image_taken 已领取"}, Case::On},
    {43,
     R"({"active_flower_sign_task_info": {"gameType": 1},
         "active_flower_sign_exchange": {"resultId": 6}})",
     {"Button_excBtn"},
     {"Text_text 兑换次数不足！", "Panel_good/Text_tip 限兑0/3", "!Panel_wheel"},
     Case::On},
    {43, "", {"Button_sell"}, {"Text_text 是否出售所有花签，每个花签将获得500金币。"}, Case::On},
    {43,
     R"({"active_flower_sign_task_info": {"turntableConsume": 0, "gameInfo": []}})",
     {"Button_cj"},
     {"Text_signs 35", "!Panel_lot"},
     Case::On},
    // 3: a board of ten
    {3,
     "",
     {"Button_start", "Button_close"},
     {"Text_times 剩余次数：2", "Text_count#4 x12万", "Text_text 点击太快了！"},
     Case::Off},
    {3,
     R"({"active_turntablelottery_roll": {"result": false, "msg": "活动太火爆了"}})",
     {"Button_start", "Button_start"},
     {"Text_times 剩余次数：3", "Text_text 活动太火爆了"},
     Case::Off},
    // 5: three reels; without enough points they stand still
    {5,
     R"({"active_big_carnival": {"consume": 0, "integral": 0}})",
     {},
     {"Text_price 免费"},
     Case::Off},
    {5,
     R"({"active_big_carnival": {"integral": 49}})",
     {"Button_start"},
     {"Text_times 剩余3次", "Text_points 49"},
     Case::Off},
    // 12: wheels for what was charged; those of the test are over
    {12,
     "",
     {"Button_start"},
     {"Text_text 活动已结束", "Text_charge 累计充值200元", "Text_count x12.3456万",
      "Text_draws 抽奖次数：1"},
     Case::Off},
    // 18: several draws at once
    {18,
     R"({"active_deep_sea_snatch": {"lotteryCount": 5}})",
     {"Button_draw3", "Button_draw2", "Button_draw1"},
     {"Text_left 9", "Text_text 点击太快了！"},
     Case::On},
    {18,
     R"({"active_deep_sea_snatch": {"lotteryCount": 0}})",
     {"Button_start"},
     {"Text_text 您的抽奖次数不足"},
     Case::Off},
    {18,
     R"({"active_deep_sea_snatch_rank": {"currRank": -1}})",
     {"Button_rank"},
     {"Text_myRank 我的名次：未上榜", "Text_score 9800"},
     Case::On},
    // 19, 58, 203: a draw multiplies the gold of packs
    {19,
     "",
     {"Button_buy"},
     {"Text_text 请先转动左侧转盘获得幸运加成噢！", "Text_gold 60000*倍数", "!Text_resetTime"},
     Case::Off},
    {19,
     R"({"active_parvenu": {"endTime": 1}})",
     {"Button_start"},
     {"Text_text 活动已结束！", "Text_activeTime 活动已结束!"},
     Case::Off},
    {58,
     "",
     {"Button_buy"},
     {"Text_text 请先转动左侧转盘获得幸运加成噢！", "Text_gold 60000   +"},
     Case::On},
    {58,
     R"({"active_gem_maze": {"lotteryCount": 0, "curRate": 3, "curLotteryId": 4}})",
     {"Button_buy", "PayWay"},
     {"Text_gold 60000x3 +", "Image_light", "Text_resetTime", "Button_buy 已购买"},
     Case::Off},
    // 202: a fund pays for each level that was reached
    {202, "", {"Button_receive"}, {"Text_text 需要购买等级礼包才能领取哦!"}, Case::Off},
    {202,
     R"({"active_level_fund": {"alreadyBuyState": true}})",
     {"Button_receive", "Button_receive"},
     {"Text_des 达到15级"},
     Case::Off},
    {203,
     R"({"active_noob": {"lotteryCount": 0, "curRate": 5}})",
     {"Button_buy", "PayWay"},
     {"Text_gold 60000*5", "Image_light", "Button_buy 已购买", "Button_buy#2 30元"},
     Case::Off},
    // 39: groups of tasks, with steps
    {39,
     "",
     {},
     {"Text_reset 以下任务每日重置", "Text_done 3/3", "Text_progress#2 当前进度:61分钟"},
     Case::On},
    {39, "", {"Panel_all/Button_all"}, {"Button_all 已完成"}, Case::On},
    {39, "", {"Button_get", "Button_get"}, {"Text_taken#2 已领取", "Text_goal 100"}, Case::On},
    {39,
     R"({"active_challenge_task_info": {"categoryInfo": []}})",
     {},
     {"!Panel_all", "!Panel_group"},
     Case::Off},
    {39,
     R"({"active_challenge_task_info": {"categoryInfo": [{"groupInfo": [{"taskGroupName": "一"}]}]}})",
     {},
     {"Panel_group/Text_name 一", "!Panel_all"},
     Case::Off},
    // 40: secret orders
    {40, "", {}, {"Button_tab1 密探报到", "Text_tip 提示：密探报到活动期间仅可完成一次"}, Case::On},
    {40, "", {"Button_tab3", "Button_all"}, {"Button_lq 未完成"}, Case::On},
    // 41: medals of the secret orders
    {41, "", {"Button_unlock"}, {"MLGXGiftView/Button_buy 18元解锁购买"}, Case::On},
    {41,
     "",
     {"Button_unlock", "Button_buy", "PayWay"},
     {"MLGXGiftView/Button_buy 已购买", "Text_open#2 已解锁"},
     Case::On},
    // 44: thresholds, and tiers that are bought
    {44, "", {}, {"Text_own 情缘值：130", "Button_unlock 18元解锁", "!Panel_gift"}, Case::On},
    {44,
     "",
     {"Button_unlock", "Button_buy", "PayWay"},
     {"Panel_gift", "Button_buy 已购买", "Button_buy#2 68元解锁"},
     Case::On},
    {44,
     R"({"active_flower_relation_award": {"resultId": 2}})",
     {"Button_all"},
     {"Text_text 当前没有可领取的奖励!"},
     Case::On},
    {44, R"({"active_flower_relation_info": {"valueItems": []}})", {}, {"!Text_goal"}, Case::On},
    // 46: tasks in categories
    {46,
     "",
     {"Button_all"},
     {"Text_name 在线捕鱼10分钟", "Text_progress 2/10", "Button_lq 未完成"},
     Case::On},
    {46, "", {"Button_tab4"}, {"Text_tip 收集资源:650/10000", "!Button_all"}, Case::On},
    {46,
     R"({"active_warship_task_award": {"resultId": 3}})",
     {"Button_lq"},
     {"Text_text 您该奖励已经领取过，不能重复领取！", "Button_lq 领取"},
     Case::On},
    // 47: as 44, with a rebate
    {47,
     "",
     {"Button_unlock"},
     {"Text_own 85", "Text_rebate 返利150%", "Text_gold 金币x30万"},
     Case::On},
    // 48: fish or gold
    {48, "", {}, {"Text_info 捕获任意鱼一定条数后，可领取对应进度奖励"}, Case::On},
    // 49: bosses, on two boards
    {49, "", {}, {"Text_place 日榜名次", "Text_myRank 我的名次：4", "Text_score 9800"}, Case::Off},
    {49,
     R"({"active_boss_score_rank": {"activityOnOff": false, "dayRanks": []}})",
     {},
     {"!Button_day", "Text_myRank 我的名次：未上榜", "Text_name 虚位待补", "Text_score 1000"},
     Case::Off},
    // 50: tiers and the day's hunting
    {50, "", {}, {"Text_own 460", "Text_tips 购买礼包后解锁", "Button_buy 30元购买"}, Case::On},
    {50, "", {"Button_buy", "PayWay"}, {"Text_tips 已解锁", "Button_buy 已购买"}, Case::On},
    {50, "", {"Button_hunting", "Button_lq", "Button_lq"}, {"Text_name 捕获10条三头龙"}, Case::On},
    // 54: charging in all and by days; a claim frees the next one whatever it was answered
    {54, "", {}, {"Text_progress 30/30", "Text_days 已累计3天", "Text_days#2 已累计2天"}, Case::On},
    {54,
     R"({"active_charge_continue_award": {"resultId": 9}})",
     {"Button_get", "Button_get"},
     {"Button_get 领取"},
     Case::On},
    {54,
     "",
     {"Button_get", "Button_get"},
     {"Text_words 累积充值198元可得:", "!Panel_peek"},
     Case::On},
    {54, "", {"Panel_box#3"}, {"Panel_peek/Text_count x4.2万"}, Case::On},
    // 57: single payments, and all together
    {57, "", {"Button_get"}, {"Text_words 完成单笔30元和单笔98元充值"}, Case::On},
    {57, "", {"Button_total"}, {"Text_words 完成累计50元充值", "Text_progress 50/50元"}, Case::On},
    {57,
     R"({"active_combine_recharge_info": {"combineRechargeInfo": [{"id": 1, "priceCombine": [648]}],
          "curTotalCharge": 0}})",
     {},
     {"Text_words 完成单笔648元充值"},
     Case::Off},
    // 62, 63: boards for some kinds of fish
    {62,
     "",
     {},
     {"Text_time 活动时间：1970.01.01-1970.01.02", "Text_myRank 我的名次：5"},
     Case::Off},
    {63,
     R"({"active_custom_rank": {"rankLimit": 500}})",
     {"Button_help"},
     {"Text_rule *活动期间玩家通过捕获龙王、*聚宝鱼获得积分。",
      "Text_rule#3 *榜单为特定捕鱼榜，上榜门槛为500分。"},
     Case::Off},
    {62,
     R"({"active_custom_rank": {"lastDayRankHistorys": []}})",
     {"Button_yesterday"},
     {"Text_nolist"},
     Case::Off},
    // 23: a duel of fish, and what its points are good for
    {23,
     "",
     {"Image_stadium3"},
     {"Text_rivalName 大鲨鱼", "Text_duelTips 消耗100决斗点参战", "Text_buyGold#2 20万金币"},
     Case::Off},
    {23,
     "",
     {"Image_startDuel", "3"},
     {"Image_evaluate 评价 A", "Text_fightingPoint 120", "!Image_startDuel"},
     Case::Off},
    {23, "", {"Image_startDuel", "4.5"}, {"Image_startDuel", "!Image_evaluate"}, Case::Off},
    {23,
     "",
     {"Image_exchangePoint", "Image_btnEx"},
     {"Text_pointNum 110", "Text_limit 兑换1/1次", "Image_btnEx 已兑换", "Image_btnEx#4 全部兑换"},
     Case::Off},
    // 26: fireworks; what they light up is taken by itself
    {26, "", {"But_show1", "3"}, {"Text_yanHuaCount 15", "Text_jinDu 80/100"}, Case::Off},
    {26,
     R"({"active_revelry_night_info": {"hasPoint": 100}})",
     {"0.1"},
     {"Text_jinDu 100/100", "But_buy 30元购买"},
     Case::Off},
    {26,
     R"({"active_revelry_night_info": {"nextNeedPoint": 0, "hasFireworks": 9, "shopInfo": []}})",
     {},
     {"Text_jinDu 0/0", "Text_yanHuaCount 9", "!But_buy"},
     Case::Off},
    // 52: monsters, one after the other
    {52,
     "",
     {"Button_boom", "1"},
     {"Text_title 关卡：3/9海湾兽王", "Text_per 600/1500", "award_txt 获得1.5万金币,3锁定"},
     Case::Off},
    {52,
     "",
     {"Text_throw10", "Button_boom", "4", "quick_begin", "1"},
     {"Text_title 关卡：4/9深海神兽", "Text_per 2000/2000", "Text_cur_boom_num 0"},
     Case::Off},
    {52,
     R"({"active_drive_monster_throw_cannon_ball": {"growId": [100001], "growValue": [10500]}})",
     {"Button_boom", "1"},
     {"award_txt 获得1.0万金币"},
     Case::Off},
    {52,
     R"({"active_drive_monster_throw_cannon_ball": {"resultId": 2}})",
     {"Button_boom"},
     {"Text_text 炮弹数量不足", "Text_cur_boom_num 60"},
     Case::Off},
    {52, "", {"Button_boom", "Button_boom"}, {"Text_text 点击太快"}, Case::Off},
    {52,
     "",
     {"Button_getCannon", "Button_receive", "Button_close"},
     {"Text_cur_boom_num 70"},
     Case::Off},
    {52,
     R"({"active_drive_monster_info": {"passLevelInfo": {"curLevel": 1, "levels": [{}]}}})",
     {"Button_rank"},
     {"Text_per 0/0", "rank_data 我的名次：未上榜"},
     Case::Off},
    // 55: the stars choose what can be bought
    {55, "", {}, {"Button_buy 6元购买", "Text_chouWord 剩余次数：6次", "!Image_orn"}, Case::On},
    {55, "", {"But_beginChou", "5"}, {"Image_orn", "Text_chouWord 剩余次数：5次"}, Case::On},
    {55,
     R"({"active_star_plate_lottery": {"lotteryShopId": 99}})",
     {"But_beginChou", "Panel_item2", "But_getAward"},
     {"But_getAward 已领取"},
     Case::Off},
    {55, "", {"Panel_item3", "But_rest"}, {"Text_chouWord 剩余次数：10次"}, Case::On},
    // 59: a battery that comes out several times
    {59, "", {"Button_sign"}, {"Button_sign 30元购买", "Text_cn_Total 充能电池8.6万"}, Case::On},
    {59,
     "",
     {"Button_start", "4"},
     {"Text_title 抽取4.0倍", "txt2 会员额外加成10%", "Text_count x3.4万", "Text_count#2 x34.4万"},
     Case::On},
    {59,
     R"({"active_battery_info": {"alreadyBuyGift": false, "signIn": true}})",
     {},
     {"Image_tip", "!Text_cn_tip", "Text_cn_4 4倍"},
     Case::Off},
    // 21: carts that the player fills
    {21, "", {"Button_buy"}, {"PayWay"}, Case::Off},
    {21,
     "",
     {"Panel_shelf_1/Panel_thing#2"},
     {"Panel_cart/Text_name 锁定", "Panel_cart/Text_count x20"},
     Case::Off},
    {21, "", {"Panel_cart#2", "Button_buy"}, {"Text_text 您还未选择购买的商品哦~"}, Case::Off},
    {21,
     R"({"active_happy_purchase_update_shelf": {"purchaseShelf": []}})",
     {"Button_refresh", "Button_buy"},
     {"Text_text 您选择物品已经不在购物架上,请重新选择！", "Text_lastNum 剩余4次"},
     Case::Off},
    {21,
     "",
     {"Panel_cart#2", "Panel_shelf_1/Panel_thing", "Panel_shelf_2/Panel_thing", "Button_buy"},
     {"PayWay"},
     Case::Off},
    // 25: lucky bags
    {25, "", {"Panel_bag#2"}, {"Button_buy 12元购买", "Button_get 领取"}, Case::Off},
    {25,
     R"({"active_lucky_bag_info": {"totalBuyShopCount": 0}})",
     {},
     {"Text_next 任购1个福袋，获得\n额外奖励", "!Button_get"},
     Case::Off},
    // 29: draws for diamonds; the price counts, not the number of draws
    {29,
     "",
     {},
     {"Text_own 活动道具：188", "Text_tips#10 再抽30次必得", "Button_get 抽1次"},
     Case::Off},
    {29,
     R"({"active_diamond_lottery_info": {"costInfo": [
          {"lotteryCount": 1, "costItemId": 61001, "costItemNum": 5},
          {"lotteryCount": 10, "costItemId": 100010, "costItemNum": 189}]}})",
     {"Button_get#2"},
     {"Text_text 活动道具不足"},
     Case::Off},
    // 30: a pool of the player's own
    {30,
     "",
     {},
     {"Text_jc_gold 奖池金币（已x1.5倍）", "Text_tip （再购任意礼包，\n奖池x2.0倍）",
      "Text_jc#2 奖池金币增加9.9万", "Text_receive_num 300000", "Text_tips2 已购买次数2/5"},
     Case::On},
    {30, "", {"Button_receive"}, {"Text_receive_num 0"}, Case::Off},
    {30,
     R"({"active_privilege_choose_info": {"alreadyBuyCount": 7}})",
     {"Button_buy"},
     {"Text_text 剩余购买次数为0", "Text_jc_gold 奖池金币（已x4.0倍）",
      "Text_tip （提升会员等级，\n增加购买次数）"},
     Case::On},
    // 31, 204: draws for cards
    {31,
     R"({"active_card_lottery_info": {"cardCount": 9}})",
     {"Button_get#2"},
     {"Text_text 您的抽奖卡不足", "Text_own 抽奖卡：9"},
     Case::Off},
    {204, "", {}, {"Panel_showcase/Text_name 冰雪风刀Ⅰ", "Text_own 抽奖卡：12"}, Case::Off},
    // 33: what comes with the first, the second and the third
    {33, "", {}, {"Limit_sm 每人限购0/3", "Button_Award 未完成"}, Case::Off},
    {33,
     R"({"active_group_purchase_info": {"alreadyReceiveIds": [1], "shopInfo":
         {"shopId": 5751, "price": 650, "alreadyBuyCount": 2, "limitCount": 3}}})",
     {},
     {"Button_buy 6.5元购买", "Button_Award 已领取", "Button_Award#2 领取",
      "Button_Award#3 未完成"},
     Case::On},
    {33,
     "",
     {"Button_buy", "PayWay", "Button_buy", "PayWay", "Button_Award", "Button_Award#2"},
     {"Limit_sm 每人限购2/3", "Button_Award#2 已领取", "Button_Award#3 未完成"},
     Case::Off},
    // 34: who comes back
    {34, "", {"Button_receive#2"}, {"Button_receive#2 已签到"}, Case::On},
    {34, "", {"Image_3", "Button_receive"}, {"Text_des 累计充值30/30元"}, Case::On},
    // 35: magic cards and what the stars say
    {35,
     "",
     {},
     {"Text_limit 限购 1/5", "Rich_best 最高可得20万金币", "Rich_blast 最高可炸150万金币",
      "Text_num#5 五星运势：x10倍"},
     Case::On},
    {35,
     "",
     {"Panel_card#2", "Image_ball"},
     {"Text_text 占卜次数不足", "Button_buy 30元"},
     Case::On},
    {35,
     R"({"active_divination_info": {"showShopId": 1, "currAlreadyBuyTimes": 5}})",
     {},
     {"!Panel_star", "!Button_buy"},
     Case::On},
    {35,
     R"({"active_divination_info": {"currAlreadyBuyTimes": 5}})",
     {"Button_buy"},
     {"Text_text 无购买次数"},
     Case::On},
    // 37: packs that bring draws, and a pool for all
    {37,
     "",
     {},
     {"Text_tips 当前会员等级为2,会员奖池加成10%,总限购0/20", "Text_left x2", "!Text_left#2"},
     Case::On},
    {37, "", {"Button_record"}, {"VIPGoldPoolHistory/Text_name 青铜弹头"}, Case::On},
    // 38: questions
    {38, "", {"Button_next"}, {"Text_text 您还没有做答"}, Case::Off},
    {38,
     "",
     {"Panel_answer", "Button_next", "Panel_answer", "Panel_answer#2", "Panel_answer#3"},
     {"Text_text 最多选择2项答案", "Text_Q 2、您常用哪些道具？（最多选两项）"},
     Case::Off},
    // 45, 212: packs with an extra that the player chooses
    {45, "", {"Image_right/Button_buy"}, {"Text_text 请先选择自定奖励"}, Case::Off},
    {45,
     "",
     {"Panel_extra#2", "Button_sure", "Image_right/Button_buy"},
     {"PayWay", "Text_prop_sel 已选择"},
     Case::Off},
    {212, "", {"Button_selected", "Button_sure"}, {"Button_selected 已选择"}, Case::Off},
    {212,
     "",
     {"Button_leftArrow", "Button_selected", "Button_sure", "Button_leftArrow", "Button_buy"},
     {"PayWay", "Text_tips 30元自选礼包"},
     Case::Off},
    // 51, 56: packs, and something for nothing
    {51, "", {"Button_receive"}, {"Button_receive 已签到", "Text_limit 限购 0/1"}, Case::Off},
    {56, "", {}, {"Button_receive 立即领取", "Text_old 原价12元"}, Case::On},
    // 53: prices that fall
    {53,
     "",
     {"Button_buy#2"},
     {"Text_text 还差 350积分即可获得减价优惠，是否继续购买？", "Text_price 积分已集满！减价1.5元"},
     Case::Off},
    // 60: charged today
    {60, "", {"Button_gift"}, {"Button_purchase 6.5元购买", "Text_limit 限购0/1"}, Case::On},
    // 64: each alone, or all together
    {64,
     "",
     {"Button_buy"},
     {"Text_text 购买优惠礼包将无法再进行全部购买,是否继续购买?\n(全部购买可立即节省10元)"},
     Case::Off},
    {64,
     "",
     {"Button_purchase", "PayWay"},
     {"Button_purchase 已购买", "Button_buy 6元购买"},
     Case::Off},
    // 205: offers, a page each
    {205, "", {"Button_right"}, {"Text_info 出海第二天：召唤与狂暴", "Button_left"}, Case::Off},
    {205,
     "",
     {"Button_right", "Button_buy", "PayWay"},
     {"Text_info 出海第二天：召唤与狂暴", "Button_buy 已购买", "Button_left"},
     Case::On},
    // 207: signing in; a missed day is made up
    {207,
     R"({"active_novice_sign_info": {"noviceSignDay": 7}})",
     {"Button_stage2"},
     {"Text_text 1天后开启", "Button_stage3/Text_open 8天后开启", "Button_sign#3 补签"},
     Case::On},
    {207, "", {"Button_sign#3"}, {"Button_sign#3 已签到"}, Case::On},
    {207,
     R"({"active_novice_sign_info": {"activeNeedMinCannonLevel": 9999}})",
     {"Button_stage2"},
     {"Text_text 活动尚未激活", "Text_time 活动开启条件:炮倍等级达到9999", "Button_sign#3 未激活"},
     Case::On},
    // 208, 213: steps of experience; what was bought leaves its card
    {208, "", {"Button_unlock"}, {"Text_badge2 最后返奖!!", "Text_about 额外奖励"}, Case::On},
    {208,
     "",
     {"Button_unlock", "Panel_card/Button_up"},
     {"Text_about 解锁后每日最高可得", "Text_about#2 额外奖励"},
     Case::On},
    {208,
     "",
     {"Button_unlock", "Panel_card/Button_buy", "PayWay"},
     {"Panel_card/Button_buy 30元解锁", "!Panel_card#2"},
     Case::On},
    {208,
     R"({"active_novice_exp_exchange_info": {"alreadyActive": false}})",
     {},
     {"Text_time 活动开启条件:炮倍等级达到10"},
     Case::On},
    {213, "", {"Button_unlock"}, {"!Text_badge2", "Text_about 解锁后每日最高可得"}, Case::On},
    // 210: minutes of fishing
    {210, "", {}, {"Text_online 已在线时间：22分钟", "Text_minutes 在线1.5分钟"}, Case::On},
    {210, "", {"Button_all"}, {"Image_taken"}, Case::Off},
    {210,
     R"({"active_novice_online_info": {"totalFishOnlineSecond": 0}})",
     {},
     {"Text_online 已在线时间：0分"},
     Case::Off},
    // 211: a cannon for less
    {211, "", {}, {"Text_price 特价:68元", "Button_buy 立即购买"}, Case::Off},
    {211, R"({"active_gun_gift_bag_info": {"count": 0}})", {}, {"Button_buy 已购买"}, Case::Off},
};

// googletest finds this by the type of its argument, which works because it stands in the same
// namespace as Case. Without it a failed row would be shown as raw bytes. What was expected is
// left out, as the checks print that themselves.
void PrintTo(const Case& row, std::ostream* out) {
  *out << "type " << row.type << ", " << row.given;
  // The steps follow in order, so a failure can be replayed by hand. The row of type 30 that
  // presses one button reads "type 30, , press Button_receive"; the gap between the commas is its
  // empty "given".
  for (const char* name : row.pressed) *out << ", press " << name;
}

// The stage brings the hall, the peer that answers and the searching of nodes; WithParamInterface
// adds GetParam() to a fixture that is a test already. give() only lays down rules for later
// requests, while pressAll() acts on the open page, so they belong before and after open().
class ActivityTable : public ActivityStage, public testing::WithParamInterface<Case> {
 protected:
  // The fields of the reply that the test says, and the others as ever.
  void give(const char* text) {
    // An empty text is no JSON, so it is never parsed; an empty Value takes its place and the loop
    // below has nothing to do. Text that is there must be an object whose fields are requests.
    const Value given = *text ? parseJson(text, "given") : Value();
    for (const Field& request : given.fields()) {
      // The name is copied into a string of its own, which then serves as key both for reading the
      // old rule and for storing the new one.
      const std::string name(request.name);
      // This has to be a copy, since the next statement overwrites the same place. With a
      // reference the new rule would find itself in "before" and call itself without end. A
      // request that had no rule yields an empty one here.
      const auto before = peer->game.rules[name];
      // The rule runs long after give() has returned, when the page sends its request. So it holds
      // the old rule and the fields by value; references to the locals of this loop would be dead
      // by then.
      peer->game.rules[name] = [=, fields = request.value](const Value& asked, Value replies) {
        // The older rule goes first and the fields of the row are laid over its result, so the row
        // has the last word. The other way round, a rule that computes its reply could undo what
        // the test asked for. Where there was none, the reply goes on as it came.
        if (before) replies = before(asked, std::move(replies));
        // The fields go into the first reply, under whatever name it has, which is why a row
        // needn't know that name. There must be at least one reply, and any further ones stay as
        // they are. For type 35 the usual answer shows "限购 1/5"; with currAlreadyBuyTimes merged
        // in as 5 the limit is reached, and buying says "无购买次数".
        replies.at(replies.fields().front().name).merge(fields);
        return replies;
      };
    }
  }
  // Does the steps one by one, and after each lets time pass and clears away an award window if
  // one came up. Thus the next step, and the checks after the last, meet the page itself and not a
  // window on top of it.
  void pressAll(const std::vector<const char*>& names) {
    for (const char* name : names) {
      // atof gives 0 for text that doesn't start with a number, and 0 means a name: "4.5" waits,
      // "Button_start" is pressed. A plain "0" would therefore be looked for as a node.
      if (const double seconds = std::atof(name))
        pass(seconds);
      else
        press(name);
      // This pause comes after waits too, so "4.5" lasts 5 seconds in all. Its length matters:
      // type 52 presses "Button_boom" twice and expects "点击太快", so two presses this far apart must
      // still count as too fast. A longer pause could change what such rows see.
      pass(0.5);
      // Looked for once after each step. An award that comes later than the pause is met only
      // after the following step, which is done with the window open or still to come. Where a
      // prize takes its time, as after a turning wheel, a row should put a wait behind the press.
      if (!hall().getView("CurrentAwardView")) continue;
      // The window gets this long before its button is pressed. A press that wins something
      // therefore takes 0.5 + 1.2 + 0.5 = 2.2 seconds, against 0.5 for one that doesn't, which
      // counts in rows that depend on time.
      pass(1.2);
      press("But_ok");
      // Time for the window to go, before the next name is looked for or the checks begin.
      pass(0.5);
    }
  }
};

// One body for the whole table. Apart from the opening, the checks are of the kind that lets the
// test go on, so one run reports each wrong node of a row, the red dot and the errors together.
TEST_P(ActivityTable, SaysAndDoes) {
  const Case& row = GetParam();
  // Must come before the page is opened. Many rows change what the page is told at its start and
  // press nothing, such as the empty valueItems of type 44; laid down later, the rule would miss
  // that request.
  give(row.given);
  // Stops here if the page doesn't open, since the rest would only fail for want of a page. The
  // list holds a single entry, and the check of the red dot relies on that when it takes the first
  // one.
  ASSERT_TRUE(open(centreOf(row.type), Value::list({entry(row.type)})));
  pressAll(row.pressed);
  // Each text becomes a string here, which gives the searching and cutting below. The tree of
  // visible nodes is put together only if a check fails, so it costs nothing in a good run.
  for (const std::string seen : row.seen) {
    // With "Text_text 还差 350积分…" the cut falls after "Text_text", and the second space stays in
    // the words. Without a space this is npos: the name is then the whole text and "*" stands in
    // for the words.
    const size_t space = seen.find(' ');
    // A node that exists but is hidden counts as absent too, for only visible ones are searched.
    if (seen.starts_with("!"))
      EXPECT_FALSE(findVisible(seen.substr(1))) << seen;
    else
      EXPECT_TRUE(sees(seen.substr(0, space), space == seen.npos ? "*" : seen.substr(space + 1), 1))
          << seen << " in\n"
          << visibleTree();
  }
  // Types above 200 are kept in a store of their own: 202 is read from newerTopic, 63 from
  // activeData. It is a reference, so what is read below is the state the steps have left behind.
  const ActiveData& store = row.type > 200 ? data().newerTopic : data().activeData;
  // Both sides are truth values, so a dot that stays on is caught as well as one that is missing.
  // Any redPoint other than 1 counts as off.
  EXPECT_EQ(store.getEntries()[0]["redPoint"] == 1, row.news == Case::On) << "the red dot";
  // Comes last, to take in what was reported while opening, pressing and looking. A page that
  // shows the right things still fails if it left an error.
  EXPECT_EQ(takeErrors(), "");
}

INSTANTIATE_TEST_SUITE_P(Pages, ActivityTable, testing::ValuesIn(kCases), [](const auto& row) {
  // The type alone wouldn't do, as names must differ and types repeat. The index counts through
  // the whole table and doesn't start anew for each type: six rows of type 11 take 0 to 5, so the
  // first of type 15 is "15_6". Only letters, digits and underscores are allowed in such a name.
  return std::to_string(row.param.type) + "_" + std::to_string(row.index);
});

}  // namespace
