/*
 * Translates server messages into calls on the room's FishField. Messages that create fish pass
 * through addFishList(), addGoldFish() or addWorldBoss(), which set the type and origin, and end
 * in addFish(), which fills in the rest from the record and the tables. The other handlers freeze,
 * stun or chase away fish. Server times are converted to the room's clock and durations from
 * milliseconds to seconds before they reach the field.
 */
#include "module/kelpora/script/fish/FishMessages.h"

#include <utility>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "module/kelpora/script/data/FishPathConfig.h"
#include "module/kelpora/script/data/FishType.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/utils/Units.h"

namespace {

// The fields of one fish, from a message with parallel lists or with a single fish. Fields that the
// message doesn't have are null.
class FishRecord {
 public:
  // Keeps only a reference, so the message must outlive the record.
  FishRecord(const Value& message, size_t index) : message_(message), index_(index) {}
  const Value& operator[](std::string_view field) const {
    // Static, because the operator returns a reference to it.
    static const Value kMissing;
    if (!message_.has(field)) return kMissing;
    const Value& value = message_[field];
    // A single value stands for all indices, so a field that is the same for the whole group
    // needn't be a list.
    return value.isList() ? value[index_] : value;
  }

 private:
  const Value& message_;
  const size_t index_;
};

// The start time of a fish. If the time that it has swum doesn't match, the fish was stopped on its
// way and this time is used instead. Small differences are only the delay of the message.
double startTimeOf(const FishRecord& record, const RoomClock& clock) {
  constexpr double kMaxMessageDelay = 0.5;
  const double startsAt = clock.toRoomTime(record["activedTime"]),
               swumSeconds = secondsFromMillis(record["aiTime"]);
  // With the clock at 100 and 10 seconds swum, the start should be 90. A stated start of 89.8 is
  // kept, but one of 85 is 5 seconds off and is replaced by 90. A fish that hasn't swum yet keeps
  // its stated start.
  const bool wasStopped =
      swumSeconds > 0 && std::abs(clock.now() - swumSeconds - startsAt) > kMaxMessageDelay;
  return wasStopped ? clock.now() - swumSeconds : startsAt;
}

void warnIfOnOtherClock(double secondsToStart) {
  static bool hasWarned = false;
  // The exchange runs only for a start at least an hour ahead, so ordinary fish don't use up the
  // single warning.
  if (secondsToStart < kSecondsPerHour || std::exchange(hasWarned, true)) return;
  logWarn("a fish starts in %.0f hours: activedTime must be on the same clock as curStep",
          secondsToStart / kSecondsPerHour);
}

void addFish(Room& room, const FishRecord& record, NewFish newFish) {
  const int kindId = int(record["kindId"].toInt());
  // The type takes part in the lookup, so the caller must have set it. Without a kind the fish is
  // dropped, while a missing path is only logged.
  newFish.kind = tables().fish.getRecordById(kindId, newFish.type);
  if (!newFish.kind) return logError("fish.json has no fish %d", kindId);
  const int pathId = int(record["aiId"].toInt());
  if (!tables().fishPaths.has(pathId)) logError("KvorPath.json has no path %d", pathId);
  newFish.id = record["fishId"].toInt();
  newFish.path = &tables().fishPaths.getPath(pathId);
  // The whole path is shifted to begin at the server's point: a path from (0, 300) and a point of
  // (20, 330) give an offset of (20, 30).
  newFish.pathOffset = serverPointOf(record) - newFish.path->startPosition();
  newFish.startsAt = startTimeOf(record, room.clock) + newFish.kind->startDelay;
  warnIfOnOtherClock(newFish.startsAt - room.clock.now());
  // Needs the id, kind and start from above, and comes before the sound and the banner so that a
  // repeated message doesn't trigger them again.
  if (room.part<FishField>()->isKnown(newFish)) return;
  // A fish that has already swum for a while isn't held back, even if the message has the freeze
  // flag.
  newFish.waitsForThaw = record["freeze"].toBool() && !record["aiTime"].toInt();
  newFish.prizeItemId = int(record["sectype"].toInt());
  newFish.coinCounterValue = record["monkeyCoin"].toInt();
  newFish.multiplier = newFish.type == FishType::EFT_Bubble ? record["scoreValue"].toInt() : 0;
  // The alarm also sounds for a boss that was here before the player. Such a boss has no banner.
  if (newFish.kind->hasAlarm && !newFish.isSummoned) sounds().playEffect("BigBossTip");
  // The banner of a boss appears before it starts, that of another fish when it starts.
  const bool isBannerShownAtStart = newFish.kind->arrival.style == FishArrival::Style::strip ||
                                    newFish.type == FishType::EFT_FlamingPhoenix;
  // A time of 0 or a missing field means that this moment isn't past yet. A player who joins later
  // therefore gets no late banner.
  if (!record[isBannerShownAtStart ? "aiTime" : "excutedTime"].toInt())
    room.part<FishField>()->bannerDue(newFish);
  // Comes last, as newFish is moved away here.
  room.part<FishField>()->add(std::move(newFish));
}

void addFishList(Room& room, const Value& message, bool isSummoned = false) {
  // The length of fishId sets the number of fish; the other lists are read at the same index.
  for (size_t i = 0; i < message["fishId"].size(); ++i) {
    const FishRecord record(message, i);
    addFish(room, record,
            {.type = int(record["type"].toInt(FishType::EFT_Normal)), .isSummoned = isSummoned});
  }
}

void addGoldFish(Room& room, const Value& message, bool isSummoned = false) {
  NewFish newFish{.type = FishType::EFT_Gold,
                  .isSummoned = isSummoned,
                  .formationId = int(message["formationId"].toInt())};
  const Value &ids = message["childID"], &kinds = message["childKindId"];
  // The two lists are paired up to the end of the shorter one. Members of an unknown kind are left
  // out, but the gold fish still comes.
  for (size_t i = 0; i < std::min(ids.size(), kinds.size()); ++i)
    if (const FishKind* kind = tables().fish.getRecordById(int(kinds[i].toInt())))
      newFish.members.emplace_back(ids[i].toInt(), kind);
  addFish(room, FishRecord(message, 0), std::move(newFish));
}

FishField& fishField(Room& room) { return *room.part<FishField>(); }

const bool areHandlersAdded = Room::addHandlers({
    {"kvor_create_fish", Room::OnlyWithRoomState,
     [](Room& room, const Value& message) { addFishList(room, message); }},
    {"kvor_create_type_fish", Room::OnlyWithRoomState,
     [](Room& room, const Value& message) { addFishList(room, message); }},
    {"kvor_create_gold_fish", Room::OnlyWithRoomState,
     [](Room& room, const Value& message) { addGoldFish(room, message); }},
    {"kvor_create_summon_fish",
     [](Room& room, const Value& message) {
       // A summon has either one gold fish or a list of bosses. The flag makes them appear even
       // during a freeze.
       if (message.has("goldFish"))
         addGoldFish(room, message["goldFish"], true);
       else
         addFishList(room, message["bossFish"], true);
     }},

    {"kvor_scene_change", [](Room& room, const Value&) { fishField(room).makeFishFlee(); }},
    {"kvor_fish_season",
     [](Room& room, const Value& tide) {
       // Must happen before the restart, while the old time can still be read. At 100, a fish that
       // started at 95 gets -5 and is still 5 seconds old when the clock begins again at 0. The
       // new groups are added afterwards, on the restarted clock.
       fishField(room).shiftTimes(-room.clock.now());
       room.clock.restart();
       for (const Value& group : tide["kvorGroup"]) addFishList(room, group);
     }},

    {"kvor_user_prop",
     [](Room& room, const Value& notice) {
       if (notice["propType"].toInt() != KelporaDef::Prop_Frozen) return;
       const double frozenAt = room.clock.toRoomTime(notice["startTime"]),
                    thawsAt = frozenAt + secondsFromMillis(notice["lifeTime"]);
       // A freeze that is already over, for example in a late message, is ignored.
       if (thawsAt > room.clock.now()) fishField(room).freeze(frozenAt, thawsAt);
     }},
    {"kvor_ice_bullet_freeze_fish",
     [](Room& room, const Value& notice) {
       // Freezes just the listed fish, without the ice and without delaying others. An announced
       // fish is started so that it can be hit.
       const double now = room.clock.now();
       for (size_t i = 0; i < notice["fishId"].size(); ++i)
         if (Fish* fish = fishField(room).findOrStart(notice["fishId"][i].toInt()))
           fish->freeze(now, now + secondsFromMillis(notice["freezeTime"][i]));
     }},
    {"kvor_hook_dizziness_fish",
     [](Room& room, const Value& notice) {
       // Unlike the ice bullet, this doesn't start announced fish; they are skipped.
       for (size_t i = 0; i < notice["fishId"].size(); ++i)
         if (Fish* fish = fishField(room).find(notice["fishId"][i].toInt()))
           fish->stun(secondsFromMillis(notice["dizzinessTime"][i]));
     }},
});

}  // namespace

void addWorldBoss(Room& room, const Value& message) {
  addFish(room, FishRecord(message, 0), {.type = FishType::EFT_FlamingPhoenix});
}
