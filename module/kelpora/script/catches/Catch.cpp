#include "module/kelpora/script/catches/Catch.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "engine/core/Clock.h"
#include "module/game/def/Grow.h"
#include "module/kelpora/script/catches/Plates.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/def/FishType.h"
#include "module/kelpora/script/def/KelporaDef.h"
#include "module/kelpora/script/room/Bounty.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"

namespace {

// Removes the fish from the field. The key is the position in the list; fish that weren't on the
// field are missing.
std::map<size_t, Ref<Fish>> takeFish(Room& room, const Value& listed) {
  const Value ids = listed.isList() ? listed : Value::list({listed});
  std::map<size_t, Ref<Fish>> taken;
  for (size_t i = 0; i < ids.size(); ++i)
    if (auto fish = room.part<FishField>()->remove(ids[i].toInt())) taken[i] = std::move(fish);
  return taken;
}

// A single sum counts for the first fish. If the sum is missing, there were no coins. If this type
// of message never has a sum, the win is calculated from the value of the fish.
int64_t winOf(const Catch& caught, const Fish& fish, size_t place) {
  const Value& wins = caught.valueOf(caught.fields.win);
  if (wins.isList()) return wins[place].toInt();
  if (*caught.fields.win) return caught.fish.empty() ? wins.toInt() : 0;
  return std::llround(double(fish.kind.point) * caught.level * fish.kind.share);
}

// The tables only estimate the value of a fish. If the message contains no sums but a new gold
// total, the total shows how much was paid for all fish together, apart from the wins that the
// message does list.
void correct(Catch& caught) {
  const Value& message = caught.message;
  if (!message.has("gold")) return;
  int64_t paid = caught.seat.purse().recentGain() - amountOf(caught.items(), Grow::GOLD);
  if (message.has("lotteryFishCatch"))
    for (const Value& apart : message["lotteryFishCatch"]) paid -= coinsOf(apart);
  paid = std::max<int64_t>(0, paid);
  int64_t reckoned = std::exchange(caught.win, paid);
  for (Catch::CaughtFish& prey : caught.fish) {
    const int64_t share = std::llround(double(paid) * double(prey.win) / double(reckoned));
    reckoned -= std::exchange(prey.win, share);
    paid -= share;
  }
}

const CatchRule& ruleFor(const std::vector<CatchRule>& rules, int type) {
  const auto found = std::ranges::find(rules, type, &CatchRule::type);
  return found == rules.end() ? rules.front() : *found;
}

// The lightning jumps from one fish to the next before they die. Fish that explode don't wait for
// it.
double lightningDelay(const Catch& caught) {
  const bool waits =
      !caught.fish.empty() &&
      caught.valueOf(caught.fields.skill).toInt() == KelporaDef::ESkill_ID_ChainLighting &&
      caught.kind().death != FishKind::Death::bomb;
  return waits ? 1.2 : 0;
}

// A formation of gold fish has a separate plate.
const FishKind& plateOf(const Fish& fish) {
  const FishKind* shoal = fish.isFormation && fish.type == FishType::EFT_Gold
                              ? tables().fish.getRecordById(fish.kind.id, FishType::EFT_Formation)
                              : nullptr;
  return shoal ? *shoal : fish.kind;
}

void dropItems(const Catch& caught) {
  caught.coins().dropItems(caught.from, caught.seat.seat, caught.items(),
                           std::max(caught.rule.itemsAfter, lightningDelay(caught)),
                           caught.rule.counterX);
}

// The fish dies, and its coins fly. They are held back from now on until they land.
void finish(const Catch& caught, const Catch::CaughtFish& prey, double delay) {
  const Fish& fish = *prey.fish;
  const bool paysCoins = !fish.prizeItem || fish.prizeItem == KelporaDef::Item_FishCoin;
  if (caught.rule.coins && paysCoins && prey.win > 0 && caught.room.zone.coinDrop) {
    caught.coins().burst(fish.getPosition(), caught.seat.seat, caught.seat.purse().hold(prey.win),
                         fish.kind.point, delay, !fish.kind.bossMusic);
  }
  prey.fish->die(delay);
}

// Only single gold fish add to the lottery.
int64_t creditsOf(const Catch& caught, const Fish& fish) {
  if (fish.type != FishType::EFT_Gold || fish.isFormation) return 0;
  return std::llround(double(fish.kind.point) * caught.level * KelporaDef::LotteryPercentage);
}

void count(const Catch& caught, const Catch::CaughtFish& prey) {
  const FishKind& kind = prey.fish->kind;
  if (caught.rule.countsForBounty && kind.countsForBounty)
    caught.room.roomData.bounty->caught(caught.seat.seat, kind.id);
  caught.room.caught(
      {caught.seat, kind, prey.win, caught.rule.countsForTasks, creditsOf(caught, *prey.fish)});
}

void finishAll(const Catch& caught) {
  const double later = lightningDelay(caught);
  std::set<const FishKind*> voiced;
  for (const auto& prey : caught.fish) {
    const bool first = &prey == &caught.fish.front();
    const double delay = later + (first ? caught.rule.firstDiesAfter : caught.rule.othersDieAfter);
    const FishKind& kind = prey.fish->kind;
    if (voiced.insert(&kind).second)
      caught.coins().performWithDelay(
          [&kind, isOwn = caught.seat.isSelf] { sounds().playFishDeadSound(kind, isOwn); }, delay);
    finish(caught, prey, delay);
    count(caught, prey);
  }
}

void run(Room& room, const CatchMessage& fields, const std::vector<CatchRule>& rules,
         const Value& message) {
  SeatRecord* seat = room.updateSeat(message);
  const Value& listed = message[fields.fish];
  const auto fish = takeFish(room, listed);
  if (!seat) {  // the player has just left: remove the fish anyway, or it would stop bullets
    for (const auto& [place, one] : fish) one->die();
    return;
  }
  // Nothing was caught. The next message may be the same without being a duplicate.
  const bool isMiss = !listed.size() && !listed.toInt();
  if (isDuplicate(room, message) && fish.empty() && !isMiss) return;
  const Fish* first = fish.empty() ? nullptr : fish.begin()->second.get();
  Catch caught{room, *seat, fields, message, ruleFor(rules, first ? first->type : 0)};
  caught.level = seat->levelOf(caught.valueOf(fields.level).toInt());
  for (const auto& [place, one] : fish) {
    caught.fish.push_back({one, winOf(caught, *one, place)});
    caught.win += caught.fish.back().win;
  }
  if (!*fields.win && caught.win > 0) correct(caught);
  if (first) caught.from = first->getPosition();

  if (caught.rule.prepare) caught.rule.prepare(caught);
  dropItems(caught);
  if (caught.rule.showMore) caught.rule.showMore(caught);
  if (caught.rule.plate && first)
    showPlate(room, {.seat = seat->seat,
                     .kind = plateOf(*first),
                     .coins = caught.win,
                     .level = caught.level,
                     .panelDelay = caught.panelDelay});
  finishAll(caught);
  room.seatChanged(*seat);
}

}  // namespace

void payNothing(Catch& caught) {
  caught.win = 0;
  for (auto& fish : caught.fish) fish.win = 0;
}

bool isDuplicate(Room& room, const Value& message) {
  constexpr double kAtOnce = 1;
  auto& catches = room.roomData.recentCatches;
  const double now = steadySeconds();
  std::erase_if(catches, [now](const auto& one) { return one.receivedAt < now - kAtOnce; });
  const bool isAgain = std::ranges::count(catches, message, &RoomData::RecentCatch::message) > 0;
  catches.push_back({message, now});
  return isAgain;
}

const Value& Catch::valueOf(const char* field) const {
  static const Value kNothing;
  return *field ? message[field] : kNothing;
}

Value Catch::items() const {
  return *fields.items ? itemsOf(message[fields.items], message[fields.counts]) : Value::list();
}

bool Catch::addRules(const CatchMessage& message, std::vector<CatchRule> rules) {
  return Room::addHandlers({{message.name, message.when, [=](Room& room, const Value& record) {
                               run(room, message, rules, record);
                             }}});
}
