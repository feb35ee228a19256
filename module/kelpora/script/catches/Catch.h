// Handles catches. The server reports them with about thirty different messages, but the steps are
// always the same:
//   1. The fish are removed from the field.
//   2. Coins and items fly to the winner. The purse doesn't show the coins before they land.
//   3. A plate over the winner's gun shows the sum.
//   4. Room::fishCaught is emitted, for tasks and races.
//
// How a fish dies and which plate it has is defined by its kind, in fish.json. What else differs is
// defined by a CatchRule. For a new message, register its rules; the first one is the default:
//   const bool areRulesAdded = Catch::addRules(
//       {"kvor_fish_catch", Room::OnlyWithRoomState},
//       {{}, {.type = FishType::EFT_Bomb, .othersDieAfter = 1.3}});
#pragma once

#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/wins/Coins.h"
#include "module/public/script/utils/Items.h"

struct Catch;

// The names of the message's fields. "" means that the message doesn't have the field.
struct CatchMessageFormat {
  std::string_view name;
  Room::When when = Room::Always;
  const char* fishField = "fishId";  // one id, or a list. The first fish decides which rule applies
  // The won coins: one sum, or a list with one for each fish. With "" they are calculated from the
  // new gold total of the seat.
  const char* wonCoinsField = "";
  const char* cannonLevelField = "bulletLevel";
  const char* skillField = "skillTypeId";
  const char *itemsField = "growId", *countsField = "growCnt";
};

struct CatchRule {
  int type = 0;  // the FishType of the first fish. 0 in the first rule: all other types

  // Seconds until the first fish dies, and until the others do.
  double firstDiesAfter = 0, othersDieAfter = 0;
  // Coins fly to the winner; if false, the purse shows them immediately.
  bool hasFlyingCoins = true;
  double itemDelay = 1;  // s until the items fly
  // The x that the player's own items fly to, 0 for the usual one. With an x, the catch itself
  // counts items whose total the server normally sends separately.
  float itemTargetX = 0;
  bool showsWinPlate = true;
  bool countsForBounty = true;              // the catch counts for the bounty
  bool countsForTasks = true;               // the catch counts for tasks and races
  void (*beforeShowing)(Catch&) = nullptr;  // called before anything is shown; may change the rule
  void (*extraStep)(Catch&) = nullptr;      // shows additional effects; the fish are still visible
};

// For `beforeShowing`, if the fish itself pays no coins.
void clearWonCoins(Catch& caught);

// Whether the same message came within the last second. Some servers send a catch twice, and it
// must be paid only once. Remembers the message, so call this once for each message.
bool isDuplicate(Room& room, const Value& message);

// Converts a list of {goodsId, goodsCnt} to a list of items.
Value droppedItems(const Value& drops);

// The coins of a lottery fish that died together with others. Servers use two names for this field.
int64_t lotteryFishCoins(const Value& lotteryRecord);

// Pays the items of a boss, and the lottery fish that died with it.
void payItemsAndLotteryFish(Catch& caught);
// The same, and shows the panel with the sum if a boss was caught.
void payBossCatch(Catch& caught);
// Catches of bosses with this bossType start a bonus game, which pays everything.
bool addBossGame(int bossType, void (*startGame)(Catch&));

struct Catch {
  struct CaughtFish {
    Ref<Fish> fish;
    int64_t wonCoins = 0;
  };

  Room& room;
  SeatRecord& seat;
  const CatchMessageFormat& messageFormat;
  const Value& message;
  CatchRule rule;
  int cannonLevel = 1;
  // The caught fish, except those that weren't on the field any more.
  std::vector<CaughtFish> fishList;
  int64_t wonCoins = 0;                // the coins of all fish together
  Vec2 position = FieldView::kMiddle;  // where the first fish was
  double rewardPanelDelay = 0;  // s until a panel in the middle shows the win; 0 for no panel

  Coins& coinsLayer() const { return *room.part<Coins>(); }
  // Only if `fishList` isn't empty.
  const FishKind& firstFishKind() const { return fishList.front().fish->kind; }
  const Value& messageValue(const char* field) const;
  Value items() const;  // the won items

  static bool addRules(const CatchMessageFormat& messageFormat, std::vector<CatchRule> rules);
};
