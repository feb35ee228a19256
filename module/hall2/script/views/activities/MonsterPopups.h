// The windows of the activity in DriverMonster.cpp.
#pragma once

#include "module/hall2/script/component/kit.h"

std::string monsterName(int64_t level);  // levels count from 1

// How to get cannon balls: two packs, and rewards for payments.
class GetCannon : public ViewBase {
 public:
  GetCannon() : ViewBase("hall2/res/Activity/new/DriveMonster/GetCannon/getCannor.csb") {}

  void showView(const Value& info);
  Signal<> claimed;

 protected:
  void onCreate() override { showView(arguments()); }

 private:
  void showRebates(const Value& rebates, int64_t paidTotal);
};

class MonsterRank : public ViewBase {
 public:
  MonsterRank() : ViewBase("hall2/res/Activity/new/DriveMonster/MonsterRank/monsterRank.csb") {}

  void setMsg(const Value& rankInfo);

 protected:
  void onCreate() override { setMsg(arguments()); }
};
