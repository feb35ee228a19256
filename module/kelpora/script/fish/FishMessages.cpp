// Handles messages about fish: new fish, freezes, stuns and tides.
#include "engine/core/Log.h"
#include "module/kelpora/script/animations/WinAnimations.h"
#include "module/kelpora/script/catches/WorldBoss.h"
#include "module/kelpora/script/data/FishPathConfig.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/def/FishType.h"
#include "module/kelpora/script/def/KelporaDef.h"
#include "module/kelpora/script/fish/ArrivalBanners.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/utils/Units.h"

namespace {

// The fields of one fish, from a message with parallel lists or with a single fish. Fields that the
// message doesn't have are null.
class Row {
 public:
  Row(const Value& message, size_t index) : message_(message), index_(index) {}
  const Value& operator[](std::string_view field) const {
    static const Value kMissing;
    if (!message_.has(field)) return kMissing;
    const Value& value = message_[field];
    return value.isList() ? value[index_] : value;
  }

 private:
  const Value& message_;
  const size_t index_;
};

// The start time of a fish. If the time that it has swum doesn't match, the fish was stopped on its
// way and this time is used instead. Small differences are only the delay of the message.
double startOf(const Row& row, const RoomClock& clock) {
  constexpr double kMaxMessageDelay = 0.5;
  const double startsAt = clock.at(row["activedTime"]), swumSeconds = secondsOf(row["aiTime"]);
  const bool wasStopped =
      swumSeconds > 0 && std::abs(clock.now() - swumSeconds - startsAt) > kMaxMessageDelay;
  return wasStopped ? clock.now() - swumSeconds : startsAt;
}

void add(Room& room, const Row& row, Spawn spawn) {
  const int kindId = int(row["kindId"].toInt());
  spawn.kind = tables().fish.getRecordById(kindId, spawn.type);
  if (!spawn.kind) return logError("fish.json has no fish %d", kindId);
  const int pathId = int(row["aiId"].toInt());
  if (!tables().paths.has(pathId)) logError("KvorPath.json has no path %d", pathId);
  spawn.id = row["fishId"].toInt();
  spawn.path = &tables().paths.getPath(pathId);
  spawn.offset = pointOf(row) - spawn.path->start();
  spawn.startsAt = startOf(row, room.clock) + spawn.kind->startsLate;
  if (room.part<FishField>()->isKnown(spawn)) return;
  spawn.waitsForThaw = row["freeze"].toBool() && !row["aiTime"].toInt();
  spawn.prizeItem = int(row["sectype"].toInt());
  spawn.monkeyCoin = row["monkeyCoin"].toInt();
  spawn.score = spawn.type == FishType::EFT_Bubble ? row["scoreValue"].toInt() : 0;
  // Bosses are announced before they start, other fish when they start.
  const bool isAnnouncedAtStart = spawn.kind->arrival.kind == FishArrival::Kind::strip ||
                                  spawn.type == FishType::EFT_FlamingPhoenix;
  const bool paysCoins = !spawn.prizeItem || spawn.prizeItem == KelporaDef::Item_FishCoin;
  if (!row[isAnnouncedAtStart ? "aiTime" : "excutedTime"].toInt())
    room.part<ArrivalBanners>()->announce(*spawn.kind, spawn.isSummoned, paysCoins);
  room.part<FishField>()->add(std::move(spawn));
}

void addAll(Room& room, const Value& message, bool isSummoned = false) {
  for (size_t i = 0; i < message["fishId"].size(); ++i) {
    const Row row(message, i);
    add(room, row,
        {.type = int(row["type"].toInt(FishType::EFT_Normal)), .isSummoned = isSummoned});
  }
}

void addGoldFish(Room& room, const Value& message, bool isSummoned = false) {
  Spawn spawn{.type = FishType::EFT_Gold,
              .isSummoned = isSummoned,
              .formation = int(message["formationId"].toInt())};
  const Value &ids = message["childID"], &kinds = message["childKindId"];
  for (size_t i = 0; i < std::min(ids.size(), kinds.size()); ++i)
    if (const FishKind* kind = tables().fish.getRecordById(int(kinds[i].toInt())))
      spawn.members.emplace_back(ids[i].toInt(), kind);
  add(room, Row(message, 0), std::move(spawn));
}

FishField& field(Room& room) { return *room.part<FishField>(); }

const bool handlers = Room::addHandlers({
    {"kvor_create_fish", Room::SinceState,
     [](Room& room, const Value& message) { addAll(room, message); }},
    {"kvor_create_type_fish", Room::SinceState,
     [](Room& room, const Value& message) { addAll(room, message); }},
    {"kvor_create_gold_fish", Room::SinceState,
     [](Room& room, const Value& message) { addGoldFish(room, message); }},
    {"kvor_create_world_boss_fish",
     [](Room& room, const Value& message) {
       WorldBoss& boss = *room.part<WorldBoss>();
       if (!boss.isActive) return;
       add(room, Row(message, 0), {.type = FishType::EFT_FlamingPhoenix});
       boss.onArrived(message);
     }},
    {"kvor_create_summon_fish",
     [](Room& room, const Value& message) {
       if (message.has("goldFish"))
         addGoldFish(room, message["goldFish"], true);
       else
         addAll(room, message["bossFish"], true);
     }},

    {"kvor_scene_change",
     [](Room& room, const Value&) {
       room.part<ArrivalBanners>()->showTide();
       room.part<WinAnimations>()->closeLevelUp();
       field(room).flee();
     }},
    {"kvor_fish_season",
     [](Room& room, const Value& season) {
       field(room).shiftTimes(-room.clock.now());
       room.clock.restart();
       for (const Value& group : season["kvorGroup"]) addAll(room, group);
     }},

    {"kvor_user_prop",
     [](Room& room, const Value& prop) {
       if (prop["propType"].toInt() != KelporaDef::Prop_Frozen) return;
       const double since = room.clock.at(prop["startTime"]),
                    until = since + secondsOf(prop["lifeTime"]);
       if (until > room.clock.now()) field(room).freeze(since, until);
     }},
    {"kvor_ice_bullet_freeze_fish",
     [](Room& room, const Value& ice) {
       const double now = room.clock.now();
       for (size_t i = 0; i < ice["fishId"].size(); ++i)
         if (Fish* fish = field(room).startNow(ice["fishId"][i].toInt()))
           fish->freeze(now, now + secondsOf(ice["freezeTime"][i]));
     }},
    {"kvor_hook_dizziness_fish",
     [](Room& room, const Value& hook) {
       for (size_t i = 0; i < hook["fishId"].size(); ++i)
         if (Fish* fish = field(room).find(hook["fishId"][i].toInt()))
           fish->stun(secondsOf(hook["dizzinessTime"][i]));
     }},
});

}  // namespace
