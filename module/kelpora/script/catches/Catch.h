// Somebody has caught something. Some thirty messages say so, and all go one way: the fish leave
// the field, each one's worth is held back until its coins land, items fall, a plate shows the sum,
// and whoever counts catches hears of it. How a kind of fish dies, and its plate, stand with the
// kind; what is different in a catch is a column of its rule, and an odd step a small function:
//   const bool catches = Catch::hears({"kvor_fish_catch", Room::SinceState},
//                                     {{}, {.type = FishType::EFT_Bomb, .othersDie = 1.3}});
#pragma once

#include "module/kelpora/script/coins/Coins.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/public/script/utils/Items.h"

struct Catch;

// Where the message has it; "" for what it never tells.
struct CatchMessage {
  std::string_view name;
  Room::When when = Room::Always;
  const char* fish = "fishId";  // one, or a list whose first decides on the show
  // Coins, one sum or one for each fish; "": what the purse has grown by.
  const char* win = "";
  const char* level = "bulletLevel";
  const char* skill = "skillTypeId";
  const char *items = "growId", *counts = "growCnt";
};

struct CatchRule {
  int type = 0;  // of the first fish; 0: whatever no other row names

  double dies = 0, othersDie = 0;  // s after the message; until then they stay where they were
  bool coins = true;               // fly; else the purse shows the win at once
  double itemsAfter = 1;
  float itemsTo = 0;  // a counter for own ones, as in Coins::items
  bool plate = true;
  bool bounty = true;                 // counts for it
  bool tasks = true;                  // and for those of the player, and of races
  void (*prepare)(Catch&) = nullptr;  // may change what is above
  void (*also)(Catch&) = nullptr;     // shows something more, while the fish still stand
};

// Some servers say it twice. Then it is paid already.
bool isToldAgain(Room& room, const Value& message);

Value goodsOf(const Value& dropped);  // {goodsId, goodsCnt} each become items

// What a fish of the lottery has paid that died with others; servers call it either way.
int64_t coinsOf(const Value& lotteryFish);

// What a boss leaves beside its coins, and those of the lottery that died with it.
void payBossGoods(Catch& caught);
void payBoss(Catch& caught);  // and the panel, when one is caught in passing

struct Catch {
  struct Prey {
    Ref<Fish> fish;
    int64_t win = 0;
  };

  Room& room;
  SeatRecord& seat;
  const CatchMessage& words;
  const Value& message;
  CatchRule rule;
  int level = 1;
  std::vector<Prey> prey;      // only those that were there
  int64_t win = 0;             // of them all
  Vec2 from = Sight::kMiddle;  // of the first
  double trophy = 0;           // s until one tells the win; 0: none does

  Coins& coins() const { return *room.part<Coins>(); }
  const FishKind& kind() const { return prey.front().fish->kind; }  // of the first
  const Value& told(const char* word) const;
  Value items() const;  // that it brings

  static bool hears(const CatchMessage& message, std::vector<CatchRule> rules);
};
