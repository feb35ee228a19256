// The windows and plays of single zones; SeenTable.h tells of the columns.
#include "test/SeenTable.h"

namespace {

const SeenRow kRows[] = {
    // The dragon: its wheel rests on what the server has drawn
    {.at = "window ColorExchange 2",
     .given = R"({"has": {"Dragon_Integral": 5000}})",
     .steps = {"But_chou", "6"},
     .seen = {"Text_count@Image_needle x2万", "Text_score 神龙积分：4900"},
     .sent = {"dragon_score_lottery lotteryType=1"}},
    {.at = "window ColorExchange 2",
     .given = R"({"has": {"Dragon_Integral": 5000}})",
     .steps = {"Panel_kind#2", "But_chou", "1"},
     .sent = {"dragon_score_lottery lotteryType=2"}},
    {.at = "window ColorExchange 2",
     .given = R"({"has": {"Dragon_Integral": 5}})",
     .steps = {"But_chou"},
     .seen = {"Text_text 神龙积分不够，花色兑换可获得神龙积分"},
     .sent = {"!dragon_score_lottery"}},
    // Ten horns cost ten times as much
    {.at = "window ColorExchange 1",
     .given = R"({"has": {"BenLei_Horn": 19}})",
     .steps = {"Button_times10"},
     .seen = {"Panel_item/Text_count x20", "But_fenJie (off)"}},
    {.at = "window ColorExchange 1",
     .given = R"({"has": {"BenLei_Horn": 20}})",
     .steps = {"Button_times10", "But_fenJie"},
     .sent = {"color_extract itemId=1 times=10"},
     .opened = "CurrentAwardView"},
};

INSTANTIATE_TEST_SUITE_P(Zones, SeenTable, testing::ValuesIn(kRows), nameOfRow);

}  // namespace
