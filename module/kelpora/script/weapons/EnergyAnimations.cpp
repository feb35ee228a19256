/*
 * Animates a hook that pulls a fish to a new place, and a lightning bolt with the chain of flashes
 * between fish. Both look their fish up by id in every frame, because it can leave the field at
 * any time. For the player's own bolts, room.roomData.boltTargets holds the hits that the server
 * hasn't been told about. shootBolt() adds an entry and reporting the hit removes it, so an entry
 * left over from a lost connection can still be sent by reportPendingBoltHits().
 */
#include "module/kelpora/script/weapons/EnergyAnimations.h"

#include <algorithm>

#include "engine/core/PathPoint.h"
#include "engine/node/Actions.h"
#include "engine/node/Sprite.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/guns/Bullets.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/sdk/pb/Cmd.h"
#include "module/sdk/pb/ConnectManager.h"

namespace {

class Hook : public Node {
 public:
  Hook(Room& room, const HookThrow& hookThrow)
      : room_(room),
        hookThrow_(hookThrow),
        gunCenter_(room.fieldView.gunCenter(hookThrow.seatNumber)),
        rope_(make<Sprite>("game/animation/hook/rope.png")),
        hook_(make<Sprite>("game/animation/hook/hook.png")) {
    rope_->setTiled(true);
    // With the anchor at its left end, the rope stays fixed to the gun and only its length and
    // angle change.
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
    // The throw takes 5/14 of the time, and pull and return share the rest. Of 2.8 seconds, the
    // throw gets 1 and the other two 1.8 together.
    constexpr double kThrowFraction = 5. / 14;
    elapsed_ += seconds;
    const double progress = std::clamp(elapsed_ / hookThrow_.totalSeconds, 0., 1.);
    if (progress < kThrowFraction) {
      // The aim follows the fish while the hook is on its way. If the fish disappears, the hook
      // goes on to the last place known.
      if (fish()) caughtPosition_ = fish()->getPosition();
      return showHookAt(gunCenter_ +
                        (caughtPosition_ - gunCenter_) * float(progress / kThrowFraction));
    }
    const float pullDistance = caughtPosition_.distance(hookThrow_.destination),
                returnDistance = hookThrow_.destination.distance(gunCenter_);
    // Pull and return run at one speed. With 200 points to pull and 400 to return, half of the
    // remaining time makes 300 points, so the hook is 100 points past the destination on its way
    // to the gun.
    const float travelledDistance =
        (pullDistance + returnDistance) * float((progress - kThrowFraction) / (1 - kThrowFraction));
    const Vec2 fishPosition = travelledDistance < pullDistance
                                  ? caughtPosition_ + (hookThrow_.destination - caughtPosition_) *
                                                          (travelledDistance / pullDistance)
                                  : hookThrow_.destination;
    // This goes on during the return too and holds the fish at the destination until the stun
    // begins.
    if (fish()) fish()->moveTo(fishPosition);
    // The check of returnDistance avoids a division by zero when the destination is the gun's
    // centre.
    showHookAt(travelledDistance < pullDistance || returnDistance <= 0
                   ? fishPosition
                   : hookThrow_.destination +
                         (gunCenter_ - hookThrow_.destination) *
                             ((travelledDistance - pullDistance) / returnDistance));
    if (progress < 1) return;
    if (fish()) fish()->stun(hookThrow_.stunSeconds);
    removeFromParent();
  }

  void showHookAt(Vec2 hookPosition) {
    constexpr float kRopeWidth = 16;
    const Vec2 ropeOffset = hookPosition - gunCenter_;
    rope_->setContentSize({ropeOffset.length(), kRopeWidth});
    rope_->setRotation(-headingOf(ropeOffset));
    hook_->setPosition(hookPosition);
    // The hook keeps pointing the way it was thrown, also while it comes back.
    hook_->setRotation(-headingOf(caughtPosition_ - gunCenter_));
  }

  Room& room_;
  const HookThrow hookThrow_;
  const Vec2 gunCenter_;
  const Ref<Sprite> rope_, hook_;
  Vec2 caughtPosition_;
  double elapsed_ = 0;
};

}  // namespace

void throwHook(Room& room, Node& parent, const HookThrow& hookThrow) {
  if (!room.part<FishField>()->find(hookThrow.fishId)) return;
  parent.addChild(make<Hook>(room, hookThrow));
  sounds().playEffect("hookThrow");
}

// Reports the hit of an own bolt to the server: once, and only while there is a connection.
void reportBoltHitIfOwn(Room& room, int64_t boltId, int64_t fishId) {
  // The connection is checked first so that the entry survives while there is none. erase()
  // returns 0 for another player's bolt or one already reported, and then nothing is sent.
  if (connectManager().isConnect() && room.roomData.boltTargets.erase(boltId))
    cmd("kvor_chain_lighting_bullet_bomb",
        {{"fishId", Value::list({fishId})}, {"bulletId", boltId}});
}

void reportPendingBoltHits(Room& room) {
  // Loops over a copy, because reporting erases entries from the map itself.
  for (const auto& [boltId, fishId] : std::map(room.roomData.boltTargets))
    reportBoltHitIfOwn(room, boltId, fishId);
}

void shootBolt(Room& room, Node& parent, const Bolt& bolt) {
  const Fish* target = room.part<FishField>()->find(bolt.fishId);
  if (!target) return;
  if (bolt.seatNumber == room.roomData.ownSeatNumber)
    room.roomData.boltTargets[bolt.id] = bolt.fishId;
  sounds().playEffect("flashBullet");
  const float degrees = room.fieldView.gunAngle(bolt.seatNumber, target->aimPoint());
  Node& ball = showEffect("lightningBall", parent, room.fieldView.muzzle(bolt.seatNumber, degrees));
  // The bolt is copied since the ball outlives this call. heading keeps its last value between
  // frames, which gives the direction once the target is gone.
  ball.scheduleUpdate([&room, &ball, bolt, heading = degrees](double seconds) mutable {
    constexpr Size kBallSize{60, 60};
    const Vec2 position = ball.getPosition();
    const float distance = bolt.speed * float(seconds);
    const Fish* fish = room.part<FishField>()->find(bolt.fishId);
    // The bolt hits when the rest of the way is no longer than one step. At 600 points a second
    // and a frame of 0.02 seconds, that is 12 points.
    if (fish && fish->aimPoint().distance(position) > distance) {
      heading = headingOf(fish->aimPoint() - position);
      return ball.setPosition(position + Vec2::fromAngle(heading) * distance);
    }
    if (!fish) {  // flies straight on until it meets another fish
      const auto touchedFish =
          room.part<Bullets>()->findTouchedFish(Shape::box(kBallSize, position).points);
      if (touchedFish.empty()) {
        const PathPoint pathPoint =
            pointAfterBounces(room.fieldView.visibleArea(), position, heading, distance);
        heading = pathPoint.heading;
        return ball.setPosition(pathPoint.position);
      }
      fish = touchedFish.front();
    }
    // The fish reported is the one really hit, which need not be the target.
    reportBoltHitIfOwn(room, bolt.id, fish->id);
    ball.removeFromParent();
  });
}

// Each flash appears together with the hit on the fish it leads to. For three fish the hits come
// at 0, 0.1 and 0.2 seconds, and the flashes at 0.1 and 0.2. All effects are children of one node
// and go when it is removed.
void showLightningChain(Node& parent, const std::vector<Vec2>& fishPositions) {
  constexpr double kHitInterval = 0.1;  // from one fish to the next
  constexpr float kFlashLength = 330;   // the length of the picture of a flash, in points
  Node& chain = parent.addChild(make<Node>());
  chain.runAction(sequence(wait(kChainSeconds), removeSelf()));
  sounds().playEffect("flashConnect");
  for (size_t i = 0; i < fishPositions.size(); ++i) {
    const Vec2 position = fishPositions[i],
               nextPosition = fishPositions[std::min(i + 1, fishPositions.size() - 1)];
    chain.performWithDelay([&chain, position] { showEffect("lightningHit", chain, position); },
                           kHitInterval * double(i));
    if (i + 1 < fishPositions.size())
      chain.performWithDelay(
          [&chain, position, offset = nextPosition - position] {
            Node& flash = showEffect("lightningFlash", chain, position);
            flash.setRotation(-headingOf(offset));
            // Stretches the picture to the gap between the fish: 165 points give a scale of 0.5.
            flash.setScaleX(offset.length() / kFlashLength);
          },
          kHitInterval * double(i + 1));
  }
}
