/*
 * Animates the hook and the lightning, and reports the hits of the player's own bolts. The hook
 * and the ball compute their positions anew in each frame and look up their fish by id, since it
 * can disappear during the flight. Own bolts wait in the room's data from the shot until their
 * report, which links shootBolt with the two report functions. The chain only draws between points
 * it is given.
 */
#include "module/kelpora/script/skills/EnergyAnimations.h"

#include <algorithm>

#include "engine/action/Actions.h"
#include "engine/core/PathPoint.h"
#include "engine/draw/Sprite.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/guns/Bullets.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/sdk/network/ConnectManager.h"
#include "module/sdk/pb/Cmd.h"

namespace {

// Has no stored phase: each frame derives the positions of hook, rope and fish from the elapsed
// time, and the last one stuns the fish and removes the node.
class Hook : public Node {
 public:
  Hook(Room& room, const HookThrow& hookThrow)
      : room_(room),
        hookThrow_(hookThrow),
        gunCenter_(room.fieldView.center(hookThrow.seat)),
        rope_(make<Sprite>("game/animation/hook/rope.png")),
        hook_(make<Sprite>("game/animation/hook/hook.png")) {
    rope_->setTiled(true);
    // With the anchor at the middle of its left edge, the rope grows and turns around the gun.
    rope_->setAnchorPoint({0, 0.5f});
    rope_->setPosition(gunCenter_);
    addChild(rope_);
    addChild(hook_);
    scheduleUpdate([this](double seconds) { advance(seconds); });
  }

 private:
  Fish* fish() const { return room_.part<FishField>()->find(hookThrow_.fishId); }

  // The hook flies to the fish and pulls it to its new place. From there the hook returns without
  // it.
  void advance(double seconds) {
    // The way out takes 5/14 of the flight. Of 2.8 seconds, 1 is for flying out and 1.8 for
    // pulling and returning.
    constexpr double kOutFraction = 5. / 14;
    time_ += seconds;
    const double progress = std::clamp(time_ / hookThrow_.flightSeconds, 0., 1.);
    if (progress < kOutFraction) {
      // The target follows the fish as it swims. If the fish is gone, the last position seen
      // remains the target.
      if (fish()) caughtPosition_ = fish()->getPosition();
      return show(gunCenter_ + (caughtPosition_ - gunCenter_) * float(progress / kOutFraction));
    }
    const float pullDistance = caughtPosition_.distance(hookThrow_.to),
                returnDistance = hookThrow_.to.distance(gunCenter_);
    // Pull and return share one constant speed. With 300 points to pull and 600 to return, the
    // fish arrives after a third of the remaining time.
    const float travelled =
        (pullDistance + returnDistance) * float((progress - kOutFraction) / (1 - kOutFraction));
    const Vec2 fishPosition =
        travelled < pullDistance
            ? caughtPosition_ + (hookThrow_.to - caughtPosition_) * (travelled / pullDistance)
            : hookThrow_.to;
    if (fish()) fish()->moveTo(fishPosition);
    // The check of returnDistance avoids a division by zero if the fish is pulled right to the
    // gun.
    show(travelled < pullDistance || returnDistance <= 0
             ? fishPosition
             : hookThrow_.to +
                   (gunCenter_ - hookThrow_.to) * ((travelled - pullDistance) / returnDistance));
    if (progress < 1) return;
    // The stun starts only when the hook is back. Until then, moveTo holds the fish in place in
    // each frame.
    if (fish()) fish()->stun(hookThrow_.stunSeconds);
    removeFromParent();
  }

  void show(Vec2 tip) {
    constexpr float kWidth = 16;
    const Vec2 rope = tip - gunCenter_;
    rope_->setContentSize({rope.length(), kWidth});
    rope_->setRotation(-headingOf(rope));
    hook_->setPosition(tip);
    // The hook keeps pointing from the gun towards the place of the catch, on its way back, too.
    hook_->setRotation(-headingOf(caughtPosition_ - gunCenter_));
  }

  Room& room_;
  const HookThrow hookThrow_;
  const Vec2 gunCenter_;
  const Ref<Sprite> rope_, hook_;
  Vec2 caughtPosition_;
  double time_ = 0;
};

}  // namespace

void throwHook(Room& room, Node& parent, const HookThrow& hookThrow) {
  if (!room.part<FishField>()->find(hookThrow.fishId)) return;
  parent.addChild(make<Hook>(room, hookThrow));
  sounds().playEffect("hookThrow");
}

// Reports the hit of an own bolt to the server: once, and only while there is a connection.
void reportBoltHit(Room& room, int64_t boltId, int64_t fishId) {
  // The connection is tested first, so that without one the bolt stays in the map and can be
  // reported later. erase returns 0 for a bolt already reported or shot by another player, and
  // then nothing is sent.
  if (connectManager().isConnect() && room.roomData.bolts.erase(boltId))
    cmd("kvor_chain_lighting_bullet_bomb",
        {{"fishId", Value::list({fishId})}, {"bulletId", boltId}});
}

void reportBoltHits(Room& room) {
  // Loops over a copy, because each report erases its entry from the original map.
  for (const auto& [boltId, fishId] : std::map(room.roomData.bolts))
    reportBoltHit(room, boltId, fishId);
}

void shootBolt(Room& room, Node& parent, const Bolt& bolt) {
  const Fish* target = room.part<FishField>()->find(bolt.fishId);
  if (!target) return;
  // Only own bolts are entered, which keeps the hits of other players from being reported.
  if (bolt.seat == room.roomData.selfSeat) room.roomData.bolts[bolt.id] = bolt.fishId;
  sounds().playEffect("flashBullet");
  const float degrees = room.fieldView.gunAngle(bolt.seat, target->aimPoint());
  Node& ball = showEffect("lightningBall", parent, room.fieldView.muzzle(bolt.seat, degrees));
  // The heading lives in the mutable callback from frame to frame, so the ball keeps its last
  // direction when its fish disappears.
  ball.scheduleUpdate([&room, &ball, bolt, heading = degrees](double seconds) mutable {
    constexpr Size kBallSize{60, 60};
    const Vec2 position = ball.getPosition();
    const float distance = bolt.speed * float(seconds);
    const Fish* fish = room.part<FishField>()->find(bolt.fishId);
    // A fish no farther away than this frame's step counts as hit. At speed 600 and 0.02 seconds
    // that is 12 points, so the ball can't overshoot it.
    if (fish && fish->aimPoint().distance(position) > distance) {
      heading = headingOf(fish->aimPoint() - position);
      return ball.setPosition(position + Vec2::fromAngle(heading) * distance);
    }
    if (!fish) {  // flies straight on until it meets another fish
      const auto touchedFish =
          room.part<Bullets>()->touchedFish(Shape::box(kBallSize, position).points);
      if (touchedFish.empty()) {
        // With nothing touched, the ball moves on within the visible area, and the heading after a
        // bounce is kept for the next frame.
        const PathPoint pathPoint =
            travelBounce(room.fieldView.visibleArea(), position, heading, distance);
        heading = pathPoint.heading;
        return ball.setPosition(pathPoint.position);
      }
      fish = touchedFish.front();
    }
    // The fish that was really hit is reported, which may be another than the one aimed at.
    reportBoltHit(room, bolt.id, fish->id);
    ball.removeFromParent();
  });
}

void strikeChain(Node& parent, const std::vector<Vec2>& points) {
  constexpr double kHitInterval = 0.1;  // from one fish to the next
  constexpr float kFlashLength = 330;   // the length of the picture of a flash, in points
  Node& chain = parent.addChild(make<Node>());
  // Hits and flashes are children of this node, so they all vanish with it.
  chain.runAction(sequence(wait(kChainSeconds), removeSelf()));
  sounds().playEffect("flashConnect");
  for (size_t i = 0; i < points.size(); ++i) {
    // The last point has no successor and is paired with itself, which keeps the index in range.
    const Vec2 point = points[i], nextPoint = points[std::min(i + 1, points.size() - 1)];
    chain.performWithDelay([&chain, point] { showEffect("lightningHit", chain, point); },
                           kHitInterval * double(i));
    // A flash appears together with the hit at its far end. Three points give hits at 0, 0.1 and
    // 0.2 seconds and flashes at 0.1 and 0.2.
    if (i + 1 < points.size())
      chain.performWithDelay(
          [&chain, point, offset = nextPoint - point] {
            Node& flash = showEffect("lightningFlash", chain, point);
            flash.setRotation(-headingOf(offset));
            // Stretches the picture to the gap between two fish, so a distance of 165 points gives
            // a scale of 0.5.
            flash.setScaleX(offset.length() / kFlashLength);
          },
          kHitInterval * double(i + 1));
  }
}
