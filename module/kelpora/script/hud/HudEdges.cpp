/*
 * Places the nodes at the edges of a room by side, line and order. The entries stay sorted, and
 * arrange runs on every update as well as on each add, so a node that is hidden or shown needs no
 * further call.
 */
#include "module/kelpora/script/hud/HudEdges.h"

#include <algorithm>

#include "module/kelpora/script/data/Zones.h"

HudEdges::HudEdges(Room& room) {
  scheduleUpdate([this](double) { arrange(); });
  // The button of the zone's own prop belongs to the skills. This node reserves its place here.
  if (room.zone.summonProp) add(addChild(make<Node>()), {Corner::Right, 2});
}

void HudEdges::add(Node& node, EdgePlace place) {
  entries_.push_back({place, &node});
  std::ranges::stable_sort(entries_, {}, &Entry::place);
  arrange();
}

void HudEdges::arrange() {
  constexpr float kLineHeight = 90;
  constexpr Vec2 kFirstLeft{50, 548}, kFirstRight{1235, 562};
  constexpr float kLeftStep = 88, kRightStep = -82;
  Vec2 next;
  EdgePlace previous{Corner::Left, 0};
  for (const auto& [place, node] : entries_) {
    if (!node || !node->isShown()) continue;
    const bool isLeft = place.side == Corner::Left,
               isFirst = !previous.line || place.side != previous.side;
    if (isFirst)
      next = isLeft ? kFirstLeft : kFirstRight;
    else if (place.line == previous.line)
      next.x += isLeft ? kLeftStep : kRightStep;
    else
      next = {isLeft ? kFirstLeft.x : kFirstRight.x, next.y - kLineHeight};
    previous = place;
    node->setPosition(next);
  }
}

// Created before the parts that use it.
REGISTER_ROOM_PART(HudEdges, RoomLayer::Menu);
