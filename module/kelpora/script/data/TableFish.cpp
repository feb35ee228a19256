/*
 * Loads the kinds of fish and hands out pointers to them. The constructor first fills typeRows_,
 * then builds each FishKind from the row of its type and its own row, in that order.
 * getRecordById() with a type returns the loaded kind if the type matches, otherwise a changed
 * copy that it keeps in retypedKinds_. The readCell() and namesOf() overloads serve the columns
 * whose types are special to fish.
 */
#include "module/kelpora/script/data/TableFish.h"

#include "engine/core/Log.h"
#include "module/kelpora/script/data/FishType.h"
#include "module/kelpora/script/data/TableRows.h"

// A shape is [x, y, width, height] for a box around that point, or a list of the corners of a
// polygon.
static void readCell(const Value& value, Shape& shape) {
  std::vector<Vec2> points;
  // Takes numbers in pairs; a single number left at the end is ignored.
  for (size_t i = 0; i + 1 < value.size(); i += 2)
    points.push_back({float(value[i].toDouble()), float(value[i + 1].toDouble())});
  // Two pairs are a box: [0, -10, 80, 40] is 80 wide and 40 high around (0, -10). A polygon
  // therefore needs at least three corners, or six numbers.
  shape = points.size() == 2 ? Shape::box({points[1].x, points[1].y}, points[0])
                             : Shape::polygon(std::move(points));
}

static void readCell(const Value& value, std::optional<Vec2>& point) {
  // emplace() makes the optional hold a point, which the overload for Vec2 then fills. Without it
  // there would be no object to write to.
  readCell(value, point.emplace());
}

// The parameter only selects the overload. The position of a name is the value of its enumerator:
// "upright" is at 3, like Orientation::upright. A new enumerator needs its name at the same place
// here, and the same holds for the three lists below.
static auto namesOf(FishKind::Orientation) {
  return std::to_array<std::string_view>({"free", "level", "right", "upright"});
}
static auto namesOf(FishKind::Targetable) {
  return std::to_array<std::string_view>({"no", "alone", "yes"});
}
static auto namesOf(FishArrival::Style) {
  return std::to_array<std::string_view>({"none", "banner", "dragon", "strip"});
}
static auto namesOf(FishKind::Death) {
  return std::to_array<std::string_view>({"pop", "own", "silent", "lightning", "bomb", "hole"});
}

template <>
const Columns<FishSign>& columns<FishSign>() {
  // "ring" is the position of the bubble. "mirrored" and "ring" set optional fields, which stay
  // empty unless a row gives them.
  static const Columns<FishSign> all{
      {"pos", &FishSign::pos},           {"mirrored", &FishSign::mirroredPos},
      {"scale", &FishSign::scale},       {"item", &FishSign::itemId},
      {"picture", &FishSign::picture},   {"figure", &FishSign::figure},
      {"artScale", &FishSign::artScale}, {"artPos", &FishSign::artPos},
      {"ring", &FishSign::bubblePos},    {"bobs", &FishSign::bobs}};
  return all;
}

template <>
const Columns<FishParticle>& columns<FishParticle>() {
  static const Columns<FishParticle> all{
      {"file", &FishParticle::file}, {"pos", &FishParticle::pos}, {"scale", &FishParticle::scale}};
  return all;
}

template <>
const Columns<FishArrival>& columns<FishArrival>() {
  static const Columns<FishArrival> all{{"kind", &FishArrival::style},
                                        {"reward", &FishArrival::rewardItemId}};
  return all;
}

template <>
const Columns<FishKind>& columns<FishKind>() {
  using Kind = FishKind;
  // Used for the rows of fish.json and for those of fish-types.json, so a type can set the same
  // columns as a fish. Names that are easy to mistake: "bossBackground" is the figure on the body,
  // "ornament" the one behind it and "kingPos" the position of the latter; "share" is the part
  // that is paid, "pickTimes" the factor for touches.
  static const Columns<Kind> all{{"id", &Kind::id},
                                 {"name", &Kind::name},
                                 {"figure", &Kind::figure},
                                 {"chinesename", &Kind::chinesename},
                                 {"type", &Kind::type},
                                 {"point", &Kind::baseValue},
                                 {"conches", &Kind::conchRange},
                                 {"lockClass", &Kind::lockClass},
                                 {"lockValue", &Kind::lockValue},
                                 {"pickTimes", &Kind::touchFactor},
                                 {"scale", &Kind::scale},
                                 {"imageFactor", &Kind::imageFactor},
                                 {"imageOffset", &Kind::imageOffset},
                                 {"shadowOffset", &Kind::shadowOffset},
                                 {"aim", &Kind::aimPoint},
                                 {"crash", &Kind::hitShapes},
                                 {"circles", &Kind::touchRadii},
                                 {"isFishFlipX", &Kind::isFishFlipX},
                                 {"z", &Kind::zOrder},
                                 {"particle", &Kind::particle},
                                 {"sign", &Kind::sign},
                                 {"coinCounter", &Kind::hasCoinCounter},
                                 {"bossBackground", &Kind::frontFigure},
                                 {"ornament", &Kind::backFigure},
                                 {"iceScale", &Kind::iceScale},
                                 {"icePos", &Kind::icePos},
                                 {"kingPos", &Kind::backFigurePos},
                                 {"dizzyStars", &Kind::dizzyStarsOffset},
                                 {"discOffset", &Kind::discOffset},
                                 {"markScale", &Kind::markScale},
                                 {"hook", &Kind::targetableByHook},
                                 {"torpedo", &Kind::targetableByTorpedo},
                                 {"refusesLightning", &Kind::lightningRefusalText},
                                 {"ignoresFreeze", &Kind::ignoresFreeze},
                                 {"staysAtTide", &Kind::staysAtTide},
                                 {"startsLate", &Kind::startDelay},
                                 {"arrival", &Kind::arrival},
                                 {"alarm", &Kind::hasAlarm},
                                 {"bossMusic", &Kind::hasBossMusic},
                                 {"death", &Kind::death},
                                 {"deathDelay", &Kind::deathDelay},
                                 {"dropDelay", &Kind::dropDelay},
                                 {"armour", &Kind::hasArmour},
                                 {"voices", &Kind::voices},
                                 {"voiceOwn", &Kind::ownVoiceChance},
                                 {"voiceOther", &Kind::otherVoiceChance},
                                 {"share", &Kind::paidFraction},
                                 {"countsForBounty", &Kind::countsForBounty},
                                 {"plate", &Kind::plate},
                                 {"rewardPanel", &Kind::rewardPanelDelay},
                                 {"goldTwin", &Kind::goldFishId},
                                 {"rank", &Kind::rank},
                                 {"taskPicture", &Kind::hasTaskPicture},
                                 {"cardScore", &Kind::isValueShown},
                                 {"size", &Kind::size},
                                 {"heading", &Kind::orientation}};
  return all;
}

TableFish::TableFish() {
  const Value types = readTable("fish-types");
  // Must be complete before the fish are read, because they take the values of their type from it.
  for (const auto& [name, type] : types.fields()) typeRows_[numberForName(name)] = type;
  for (const Value& record : readTable("fish")) {
    // The reference is used only until the end of this pass; the next emplace_back() may move the
    // vector's elements.
    FishKind& kind = records_.emplace_back();
    // The type's row comes first, so that the fish's own row can override it: with "z" 5 in the
    // type and 8 in the fish, zOrder becomes 8. A fish without a type starts from the defaults of
    // FishKind.
    if (const Value& type = record["type"]; !type.isNull())
      readRow(typeRows_[numberForName(type.toText())], kind);
    readRow(record, kind);
    // Has to follow both rows, since either may set the shapes or the size that the box is made
    // from.
    if (kind.hitShapes.empty()) kind.hitShapes = {Shape::box(kind.size)};
    // Only logs: the fish stays in the table with a value of 0.
    if (!kind.baseValue)
      logError("fish.json: fish %d (%s) needs a \"point\"", kind.id, kind.name.c_str());
  }
}

const FishKind* TableFish::getRecordById(int id) const {
  return findRow(records_, &FishKind::id, id);
}

// Compares with the figure's name, not with the name that players see.
const FishKind* TableFish::getRecordByName(std::string_view name) const {
  return findRow(records_, &FishKind::name, std::string(name));
}

const FishKind* TableFish::getRecordById(int id, int type) const {
  const FishKind* kind = getRecordById(id);
  // An unknown id gives null here too, and a matching type needs no copy.
  if (!kind || kind->type == type) return kind;
  // Copies the kind only at the first request for this pair of id and type; later ones get the
  // same object. A std::map doesn't move its elements when it grows, so pointers handed out
  // earlier stay valid.
  const auto [entry, isNew] = retypedKinds_.try_emplace({id, type}, *kind);
  if (isNew) {
    // The row of the normal type goes first and that of the wanted type over it, so the latter
    // wins where both have a column. Unlike in the constructor, type rows here override the fish's
    // own values; columns in neither row keep them. find() is used so that a type without a row is
    // skipped and not added to the map.
    for (int typeId : {int(FishType::EFT_Normal), type})  // resets the values of its former type
      if (const auto typeRow = typeRows_.find(typeId); typeRow != typeRows_.end())
        readRow(typeRow->second, entry->second);
    // Set after the rows, so that the copy has the requested type whatever they contain.
    entry->second.type = type;
  }
  return &entry->second;
}

int TableFish::getGoldFishIdByGoldKingFishId(int id) const {
  const FishKind* kind = getRecordById(id);
  // If the kind with id 120 has goldFishId 20, the result is 20. Ids without a gold fish, and
  // unknown ids, come back unchanged, so the result may have no record.
  return kind && kind->goldFishId ? kind->goldFishId : id;
}
