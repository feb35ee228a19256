/*
 * Shows arrivals at once, without a queue: a strip for special fish, a banner for others, and a
 * wave after the tide effect. Clearing the room removes whatever is still displayed.
 */
#include "module/kelpora/script/fish/Arrivals.h"

#include "engine/action/Actions.h"
#include "engine/scene/Director.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/fish/FishBody.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"

REGISTER_ROOM_PART(Arrivals, RoomLayer::Front);

Arrivals::Arrivals(Room& room) {
  setPosition(640, room.getContentSize().height / 2);
  room.cleared.connect(this, [this] { removeAllChildren(); });
}

void Arrivals::announce(const FishKind& kind, bool summoned) {
  // Comes before the check for summoned fish, so those get a strip too.
  if (kind.arrival.kind == FishArrival::Kind::strip)
    return write(play("fishComes", *this, {0, 140}), "name", kind.chinesename + "来袭");
  if (summoned || kind.arrival.kind == FishArrival::Kind::none) return;
  if (kind.alarm) sounds().playEffect("BigBossTip");
  banner(kind);
}

void Arrivals::banner(const FishKind& kind) {
  Node& banner = play("bossComes", *this, {});
  write(banner, "name", kind.chinesename);
  // A figure without this part still shows its banner, just without the fish.
  if (Node* place = findPart(banner, "boss")) {
    auto& boss = place->addChild(make<FishBody>(kind, Vec2{}, 0));
    boss.setPosition(0, 0);
  }
}

void Arrivals::tide() {
  play("tide", *this, {}, [this] {
    Node& wave = play("wave", *this, {955, 0});
    wave.runAction(sequence(moveBy(2, {-1910, 0}), removeSelf()));
  });
}
