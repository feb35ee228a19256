#include "module/kelpora/script/hud/HudEdges.h"

#include <algorithm>

#include "module/kelpora/script/data/Zones.h"

HudEdges::HudEdges(Room& room) {
  scheduleUpdate([this](double) { arrange(); });
  // The button of the zone's own prop belongs to the skills. This node reserves its place here.
  if (room.zone.summonProp) add(addChild(make<Node>()), {Corner::Right, 2});
}

void HudEdges::add(Node& thing, EdgePlace place) {
  things_.push_back({place, &thing});
  std::ranges::stable_sort(things_, {}, &Entry::place);
  arrange();
}

void HudEdges::arrange() {
  constexpr float kLine = 90;
  constexpr Vec2 kLeft{50, 548}, kRight{1235, 562};
  constexpr float kInwards = 88, kOutwards = -82;
  Vec2 next;
  EdgePlace last{Corner::Left, 0};
  for (const auto& [place, node] : things_) {
    if (!node || !node->isShown()) continue;
    const bool isLeft = place.side == Corner::Left, isFirst = !last.line || place.side != last.side;
    if (isFirst)
      next = isLeft ? kLeft : kRight;
    else if (place.line == last.line)
      next.x += isLeft ? kInwards : kOutwards;
    else
      next = {isLeft ? kLeft.x : kRight.x, next.y - kLine};
    last = place;
    node->setPosition(next);
  }
}

// Created before the parts that use it.
REGISTER_ROOM_PART(HudEdges, RoomLayer::Menu);
