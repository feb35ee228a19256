// Handles catches. The server reports them with about thirty different messages, but the steps are
// always the same:
//   1. The fish are removed from the field.
//   2. Coins and items fly to the winner. The purse doesn't show the coins before they land.
//   3. A plate over the winner's gun shows the sum.
//   4. Room::caught is emitted, for tasks and races.
//
// How a fish dies and which plate it has is defined by its kind, in fish.json. What else differs is
// defined by a CatchRule. For a new message, register its rules; the first one is the default:
//   const bool catches = Catch::addRules(
//       {"kvor_fish_catch", Room::SinceState},
//       {{}, {.type = FishType::EFT_Bomb, .othersDieAfter = 1.3}});
#pragma once

#include "module/kelpora/script/coins/Coins.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/public/script/utils/Items.h"

struct Catch;

// The names of the message's fields. "" means that the message doesn't have the field.
struct CatchMessage {
  std::string_view name;
  Room::When when = Room::Always;
  const char* fish = "fishId";  // one id, or a list. The first fish decides which rule applies
  // The won coins: one sum, or a list with one for each fish. With "" they are calculated from the
  // new gold total of the seat.
  const char* win = "";
  const char* level = "bulletLevel";
  const char* skill = "skillTypeId";
  const char *items = "growId", *counts = "growCnt";
};

struct CatchRule {
  int type = 0;  // the FishType of the first fish. 0 in the first rule: all other types

  // Seconds until the first fish dies, and until the others do.
  double firstDiesAfter = 0, othersDieAfter = 0;
  bool coins = true;      // coins fly to the winner; if false, the purse shows them immediately
  double itemsAfter = 1;  // s until the items fly
  float counterX = 0;     // the x of the counter for the player's own items, see Coins::dropItems
  bool plate = true;
  bool countsForBounty = true;         // the catch counts for the bounty
  bool countsForTasks = true;          // the catch counts for tasks and races
  void (*prepare)(Catch&) = nullptr;   // called before anything is shown; may change the rule
  void (*showMore)(Catch&) = nullptr;  // shows additional effects; the fish are still visible
};

// For `prepare`, if the fish itself pays no coins.
void payNothing(Catch& caught);

// Whether the same message came within the last second. Some servers send a catch twice, and it
// must be paid only once.
bool isDuplicate(Room& room, const Value& message);

Value goodsOf(const Value& dropped);  // converts a list of {goodsId, goodsCnt} to a list of items

// The coins of a lottery fish that died together with others. Servers use two names for this field.
int64_t coinsOf(const Value& lotteryFish);

// Pays the items of a boss, and the lottery fish that died with it.
void payBossGoods(Catch& caught);
void payBoss(Catch& caught);  // the same, and shows the panel with the sum if a boss was caught

struct Catch {
  struct CaughtFish {
    Ref<Fish> fish;
    int64_t win = 0;
  };

  Room& room;
  SeatRecord& seat;
  const CatchMessage& fields;
  const Value& message;
  CatchRule rule;
  int level = 1;
  std::vector<CaughtFish> fish;  // the caught fish, except those that weren't on the field any more
  int64_t win = 0;               // the coins of all fish together
  Vec2 from = FieldView::kMiddle;  // where the first fish was
  double panelDelay = 0;           // s until a panel in the middle shows the win; 0 for no panel

  Coins& coins() const { return *room.part<Coins>(); }
  const FishKind& kind() const { return fish.front().fish->kind; }  // only if `fish` isn't empty
  const Value& valueOf(const char* field) const;
  Value items() const;  // the won items

  static bool addRules(const CatchMessage& message, std::vector<CatchRule> rules);
};
