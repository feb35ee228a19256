/*
 * Keeps a list of nodes sorted by side, line and order, and gives each visible one its position.
 * The list is walked again on each update, so when a node is shown or hidden, those after it move
 * by themselves.
 */
#include "module/kelpora/script/room/HudEdges.h"

#include <algorithm>

#include "module/kelpora/script/data/Zones.h"

HudEdges::HudEdges(Room& room) {
  scheduleUpdate([this](double) { arrange(); });
  // The button of the zone's own prop belongs to the skills. This node reserves its place here.
  if (room.zone.summonPropId) placeAtEdge(addChild(make<Node>()), {Side::Right, 2});
}

void HudEdges::placeAtEdge(Node& node, EdgePlace place) {
  entries_.push_back({place, &node});
  std::ranges::stable_sort(entries_, {}, &Entry::place);
  arrange();
}

void HudEdges::arrange() {
  constexpr float kLineHeight = 90;
  constexpr Vec2 kFirstLeftPosition{50, 548}, kFirstRightPosition{1235, 562};
  constexpr float kLeftStep = 88, kRightStep = -82;
  Vec2 position;
  EdgePlace previousPlace{Side::Left, 0};
  for (const auto& [place, node] : entries_) {
    if (!node || !node->isVisibleWithParents()) continue;
    const bool isLeft = place.side == Side::Left,
               isFirst = !previousPlace.line || place.side != previousPlace.side;
    // On the left, the first visible node lands at (50, 548), a second in its line at (138, 548),
    // and the next line with a visible node starts at (50, 458).
    if (isFirst)
      position = isLeft ? kFirstLeftPosition : kFirstRightPosition;
    else if (place.line == previousPlace.line)
      position.x += isLeft ? kLeftStep : kRightStep;
    else
      position = {isLeft ? kFirstLeftPosition.x : kFirstRightPosition.x, position.y - kLineHeight};
    previousPlace = place;
    node->setPosition(position);
  }
}

// Created before the parts that use it.
REGISTER_ROOM_PART(HudEdges, RoomLayer::Menu);
