// The groups of the shop's goods, as its table and the server number them in "groupType". Contains
// only the groups that the code needs.
#pragma once

namespace GoodsGroup {

constexpr int WeekAndMonthCards = 3;
constexpr int Gold = 4;
constexpr int Props = 10;
constexpr int Skins = 11;
constexpr int CardGameScenes = 13;
constexpr int CardGameRoles = 14;
constexpr int BossGift = 15;
constexpr int DayGifts = 16;
constexpr int VipPacks = 36;
constexpr int DayBoxes = 37;
constexpr int LimitedPacks = 43;
constexpr int MonthlyVipPacks = 44;
constexpr int LuckyGift = 55;
constexpr int LimitedGift = 56;
constexpr int CustomGift = 59;  // players put it together
constexpr int Voyage = 80;

}  // namespace GoodsGroup
