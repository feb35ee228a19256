/*
 * Maps the zone table, with its nested records, to typed rows and answers lookups in them. The
 * constructor reads the zones once: readRow takes the columns of Zone, and cells that hold records
 * are read in the same way through the columns of their own types. The lookups go through the rows
 * in the order of the table, so that order decides which zone is the fallback and which one wins
 * if several match.
 */
#include "module/kelpora/script/data/Zones.h"

#include <algorithm>

#include "module/kelpora/script/data/TableRows.h"

template <>
const Columns<ZoneBuff>& columns<ZoneBuff>() {
  // This serves both "buff" and "secondBuff" of a zone. The item ids can be written as numbers or
  // as names that numberForName knows, while the three art columns are plain text.
  static const Columns<ZoneBuff> all{{"high", &ZoneBuff::highItemId},
                                     {"low", &ZoneBuff::lowItemId},
                                     {"art", &ZoneBuff::figure},
                                     {"highArt", &ZoneBuff::highAnimation},
                                     {"lowArt", &ZoneBuff::lowAnimation}};
  return all;
}

template <>
const Columns<Zone::NoticeRule>& columns<Zone::NoticeRule>() {
  using Notice = Zone::NoticeRule;
  // "zone" has to be a number: numberForName searches the grow ids and fish types, not the
  // enumerators of Zone::Id. A column left out stays 0, so without "least" the smallest win is 0
  // coins.
  static const Columns<Notice> all{{"zone", &Notice::zoneId},
                                   {"rewardType", &Notice::rewardType},
                                   {"multiFish", &Notice::multiFish},
                                   {"least", &Notice::minCoins}};
  return all;
}

template <>
const Columns<Zone::SeaTask>& columns<Zone::SeaTask>() {
  using Task = Zone::SeaTask;
  // subtypes is a vector, so a single value works too: "subtypes": 4 is read as the list {4}.
  static const Columns<Task> all{{"type", &Task::type}, {"subtypes", &Task::subtypes}};
  return all;
}

template <>
const Columns<Zone::Reward>& columns<Zone::Reward>() {
  using Reward = Zone::Reward;
  // The id can also be written as a grow id's name, which readCell turns into its number.
  static const Columns<Reward> all{{"id", &Reward::id}, {"name", &Reward::name}};
  return all;
}

// OfferButton has its columns defined elsewhere. This declaration tells the compiler that a
// specialization exists before the "giftButtons" column below uses it.
template <>
const Columns<OfferButton>& columns<OfferButton>();

template <>
const Columns<Zone>& columns<Zone>() {
  // Creating a column instantiates the readCell for its field, so the specializations for the
  // nested row types have to be declared above this point. A column that a record leaves out keeps
  // the default from the header. Flags that default to true, such as "coinCheck" and "bulletCap",
  // therefore must be written as false to turn them off. Pairs such as "outgrownAt" and
  // "guideSteps" are read by position: "outgrownAt": [50, 10] means cannon level 50 and player
  // level 10. Each name must be unique, since readRow takes the last column that matches.
  static const Columns<Zone> all{{"id", &Zone::id},
                                 {"name", &Zone::name},
                                 {"island", &Zone::islandName},
                                 {"rankWord", &Zone::islandLevelName},
                                 {"islandLevel", &Zone::islandLevel},
                                 {"levelLimit", &Zone::levelLimit},
                                 {"autoBuy", &Zone::autoBuy},
                                 {"vipLimit", &Zone::vipLimit},
                                 {"outgrownAt", &Zone::outgrownLevels},
                                 {"lowCannon", &Zone::lowCannonMessage},
                                 {"cardTitle", &Zone::cardTitlePicture},
                                 {"cardItem", &Zone::cardItemId},
                                 {"cardBoss", &Zone::bossFishId},
                                 {"desc", &Zone::desc},
                                 {"rewards", &Zone::rewards},
                                 {"sceneFish", &Zone::introducedFishIds},
                                 {"background", &Zone::backgroundNumber},
                                 {"music", &Zone::music},
                                 {"fish", &Zone::extraFishNames},
                                 {"armatures", &Zone::effectFigureNames},
                                 {"worldBoss", &Zone::hasWorldBoss},
                                 {"hudLayer", &Zone::hudLayer},
                                 {"hudPanel", &Zone::hudPanel},
                                 {"hudAsks", &Zone::panelRequests},
                                 {"window", &Zone::popupKey},
                                 {"water", &Zone::popupColor},
                                 {"giftButtons", &Zone::giftButtons},
                                 {"summonProp", &Zone::summonPropId},
                                 {"summonPrice", &Zone::summonPrice},
                                 {"summonArt", &Zone::summonPicture},
                                 {"summonEffect", &Zone::summonEffect},
                                 {"freeLockUntil", &Zone::freeLockItemId},
                                 {"freeFuryUntil", &Zone::freeFuryItemId},
                                 {"buff", &Zone::buff},
                                 {"secondBuff", &Zone::secondBuff},
                                 {"coinCheck", &Zone::shotsCostCoins},
                                 {"bulletCap", &Zone::limitsBullets},
                                 {"raceBullet", &Zone::raceBulletId},
                                 {"raceScore", &Zone::raceScoreId},
                                 {"raceBonus", &Zone::raceBonusIds},
                                 {"minRaceLevel", &Zone::minRaceCannonLevel},
                                 {"asksScore", &Zone::requestsScore},
                                 {"fixedLevel", &Zone::hasFixedCannonLevel},
                                 {"couponLevels", &Zone::isCouponZone},
                                 {"chainLightning", &Zone::allowsChainLightning},
                                 {"coinDrop", &Zone::dropsCoins},
                                 {"nextTier", &Zone::nextZoneId},
                                 {"offersNewZone", &Zone::offersZoneOpenedByLevel},
                                 {"offerAt100", &Zone::offersNextZoneAtLevel100},
                                 {"guideSteps", &Zone::guideStepRange},
                                 {"guideSetting", &Zone::guideSettingName},
                                 {"limitedGiftWaits", &Zone::startsWithGuide},
                                 {"startGift", &Zone::showsStartReward},
                                 {"firstFireMark", &Zone::isFirstShotGuideOnlyForNewcomers},
                                 {"newcomerExtras", &Zone::hasNewcomerExtras},
                                 {"notices", &Zone::noticeRules},
                                 {"seaTasks", &Zone::seaTasks}};
  return all;
}

Zones::Zones() : records_(readRows<Zone>("zones")) {
  // operator[] falls back to the first row, so there must be one. If the table is empty, a zone
  // with the defaults and id 0 takes its place, and find(0) returns it.
  if (records_.empty()) records_.emplace_back();
}

// The pointer leads into records_ and is valid as long as this object. Use this instead of
// operator[] where an unknown zone must be told apart from the first one.
const Zone* Zones::find(int id) const { return findRow(records_, &Zone::id, id); }

const Zone& Zones::operator[](int id) const {
  const Zone* zone = find(id);
  // front() relies on the constructor, which never leaves records_ empty.
  return zone ? *zone : records_.front();
}

int Zones::zoneIdOfTask(int type, int subtype) const {
  // Both the type and one of the subtypes must match. For a zone with type 3 and subtypes {1, 2},
  // task (3, 2) leads to it, but (3, 5) doesn't. A task without subtypes matches nothing. If
  // several zones list the same task, the first in the table wins.
  for (const Zone& zone : records_)
    for (const Zone::SeaTask& task : zone.seaTasks)
      if (task.type == type && std::ranges::count(task.subtypes, subtype)) return zone.id;
  return 0;
}
