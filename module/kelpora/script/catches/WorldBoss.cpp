#include "module/kelpora/script/catches/WorldBoss.h"

#include "engine/action/Actions.h"
#include "engine/layout/Layout.h"
#include "engine/ui/Progress.h"
#include "module/kelpora/script/animations/Winnings.h"
#include "module/kelpora/script/catches/Catch.h"
#include "module/kelpora/script/catches/Plates.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/def/FishType.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/utils/Units.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/pb/Cmd.h"

WorldBoss::WorldBoss(Room& room) : room_(room) {
  // The boss may have left while the program was in the background.
  room.cleared.connect(this, [this] {
    hideLife();
    if (ends_ && VQTimeUtil::getCurrentServerTime() >= ends_) isActive = false;
  });
}

Fish* WorldBoss::boss(const Value& message) const {
  return room_.part<FishField>()->find(message["fishId"].toInt());
}

void WorldBoss::updateEnd(const Value& message) {
  if (message.has("residueTime"))
    ends_ = VQTimeUtil::getCurrentServerTime() + message["residueTime"].toInt();
}

// --- Life ---

void WorldBoss::showLife(const Value& message) {
  const Fish* boss = this->boss(message);
  if (!boss) return hideLife();
  if (!life_) {
    life_ = &addChild(loadLayout("kelpora/res/worldBoss/Life.csb"));
    life_->setPosition(640, room_.fieldView.height() - 190);
    Parts(*life_).setText("Text_name", boss->kind.chinesename);
    showEffect("lifeSpark", life_->child("Node_spark"), {});
    constexpr double kLooked = 0.5;
    life_->schedule(
        [this, message] {
          if (!this->boss(message)) hideLife();  // it has swum away
        },
        kLooked);
  }
  const Parts parts(*life_);
  auto& bar = parts.part<LoadingBar>("LoadingBar_life");
  bar.setPercent(float(left_));
  Node& spark = parts.part("Node_spark");
  spark.setVisible(left_ > 0 && left_ < 100);
  spark.setPositionX(bar.getContentSize().width * (float(left_) / 100 - 0.5f));
}

void WorldBoss::hideLife() {
  if (Node* before = std::exchange(life_, nullptr)) before->removeFromParent();
}

// The life is shown after the banner of the boss.
void WorldBoss::onArrived(const Value& message) {
  constexpr double kBanner = 4;
  if (!isActive) return;
  updateEnd(message);
  hideLife();
  if (!message.has("hpProgress")) return;
  left_ = message["hpProgress"].toInt();
  showLife(message);
  if (!life_ || message["aiTime"].toInt()) return;
  life_->setVisible(false);
  life_->runAction(sequence(wait(kBanner), show()));
}

void WorldBoss::onLifeChanged(const Value& message) {
  if (!isActive) return;
  updateEnd(message);
  const int64_t before = left_;
  if (message.has("hpProgress")) left_ = message["hpProgress"].toInt();
  showLife(message);
  if (life_ && left_ != before) showEffect("lifeFlash", *life_, {});
  Fish* boss = this->boss(message);
  if (boss && message["aiTime"].toInt()) boss->correctStart(secondsOf(message["aiTime"]));
  constexpr std::string_view kWeak = "Weak";
  if (boss && left_ <= 1 && !boss->findChild(kWeak))
    showEffect("bossWeak", *boss, {100, 50}).setName(kWeak);
}

// --- Prizes ---

void WorldBoss::mark(int seat, int kind, int64_t coins) {
  static constexpr const char* kMarks[] = {"", "bossHit1", "bossHit2", "bossHit3", "bossKilled"};
  if (kind < 1 || kind > 4) return;
  Node& mark = showEffect(kMarks[kind], *room_.part<Coins>(), placeForPlate(room_, seat));
  if (coins) setEffectText(mark, "amount", std::to_string(coins));
}

void WorldBoss::hit(SeatRecord& seat, const Value& won) {
  const int kind = int(won["scaleType"].toInt());
  const int64_t coins = won["scaleGold"].toInt();
  Coins& drops = *room_.part<Coins>();
  Fish* boss = this->boss(won);
  if (coins > 0) mark(seat.seat, kind, coins);
  if (boss && coins > 0)
    drops.burst(boss->aimPoint(), seat.seat, seat.purse().hold(coins), boss->kind.point, 0, false);
  if (boss && kind > 1) showEffect("bossBurns", *boss, {40, 0});
  drops.dropItems(boss ? boss->aimPoint() : FieldView::kMiddle, seat.seat,
                  itemsOf(won["growId"], won["growCnt"]), 0);
  if (kind == 3 && won["bomb"].toBool())
    showEffect("fallingFlames", *this, {640, room_.fieldView.height() / 2});
}

void WorldBoss::burn() {
  for (const char* flames : {"fallingFlames", "allFlames"})
    showEffect(flames, *this, {640, room_.fieldView.height() / 2});
}

// Shows all players who has killed the boss.
void WorldBoss::onKilled(const Value& message) {
  constexpr double kNamed = 6;
  hideLife();
  burn();
  Node& plate = showEffect("bossKiller", *this, {640, room_.fieldView.height() - 300});
  setEffectText(plate, "name", message["playerName"].toText(), 180);
  plate.runAction(sequence(wait(kNamed), removeSelf()));
  if (const SeatRecord* killer = room_.roomData.getPlayerInfoByUserId(message["playerId"].toInt()))
    mark(killer->seat, 4, 0);

  const auto boss = room_.part<FishField>()->remove(message["fishId"].toInt());
  if (SeatRecord* own = room_.ownSeat())
    Winnings(room_, *own, itemsOf(message["selfBuffAwardId"], message["selfBuffAwardValue"]))
        .flyToWinner(boss ? boss->aimPoint() : FieldView::kMiddle);
  if (boss) boss->die();
}

void WorldBoss::flees() {
  isActive = false;
  ends_ = 0;
  hideLife();
  FishField& field = *room_.part<FishField>();
  std::vector<int64_t> bosses;
  for (const auto& [id, fish] : field.all())
    if (fish->type == FishType::EFT_FlamingPhoenix) bosses.push_back(id);
  for (const int64_t id : bosses) field.remove(id)->flee();
}

REGISTER_ROOM_PART(WorldBoss, RoomLayer::Front);

namespace {

// If the message has no gold total, the win is added here.
void payBlast(Catch& caught) {
  if (!caught.message.has("gold"))
    caught.room.addGold(caught.seat, caught.message["bombGold"].toInt());
}

const bool blasts = Catch::addRules(
    {.name = "kvor_world_boss_bomb", .fish = "fishIds", .level = "bulletLv"},
    {{.firstDiesAfter = 0.5, .othersDieAfter = 0.5, .prepare = payBlast, .showMore = payBoss}});

template <auto Act>
void handleWith(Room& room, const Value& message) {
  (room.part<WorldBoss>()->*Act)(message);
}

const bool handlers = Room::addHandlers({
    {"kvor_world_boss_start",
     [](Room& room, const Value& message) {
       WorldBoss& boss = *room.part<WorldBoss>();
       boss.updateEnd(message);
       if (message.has("first") && room.zone.worldBoss) boss.isActive = true;
     }},
    {"kvor_world_boss_fish_hp", handleWith<&WorldBoss::onLifeChanged>},
    {"kvor_world_boss_hp_discolor",
     [](Room& room, const Value& message) {
       WorldBoss& boss = *room.part<WorldBoss>();
       boss.onLifeChanged(message);
       if (boss.isActive) boss.burn();
     }},
    {"kvor_world_boss_scale", [](Room& room, SeatRecord& seat,
                                 const Value& won) { room.part<WorldBoss>()->hit(seat, won); }},
    {"kvor_world_boss_dead", handleWith<&WorldBoss::onKilled>},
    {"kvor_world_boss_stop", [](Room& room, const Value&) { room.part<WorldBoss>()->flees(); }},
    {"world_boss_start_or_over_push", [](Room&, const Value&) { cmd("world_boss_rank_info"); }},
});

}  // namespace
