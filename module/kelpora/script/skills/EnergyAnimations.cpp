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

class Hook : public Node {
 public:
  Hook(Room& room, const HookThrow& thrown)
      : room_(room),
        thrown_(thrown),
        gun_(room.fieldView.center(thrown.seat)),
        rope_(make<Sprite>("game/animation/hook/rope.png")),
        hook_(make<Sprite>("game/animation/hook/hook.png")) {
    rope_->setTiled(true);
    rope_->setAnchorPoint({0, 0.5f});
    rope_->setPosition(gun_);
    addChild(rope_);
    addChild(hook_);
    scheduleUpdate([this](double seconds) { pass(seconds); });
  }

 private:
  Fish* fish() const { return room_.part<FishField>()->find(thrown_.fish); }

  // The hook flies to the fish and pulls it to its new place. From there the hook returns without
  // it.
  void pass(double seconds) {
    constexpr double kOut = 5. / 14;
    time_ += seconds;
    const double part = std::clamp(time_ / thrown_.seconds, 0., 1.);
    if (part < kOut) {
      if (fish()) caughtAt_ = fish()->getPosition();
      return show(gun_ + (caughtAt_ - gun_) * float(part / kOut));
    }
    const float pulled = caughtAt_.distance(thrown_.to), home = thrown_.to.distance(gun_);
    const float gone = (pulled + home) * float((part - kOut) / (1 - kOut));
    const Vec2 drawn =
        gone < pulled ? caughtAt_ + (thrown_.to - caughtAt_) * (gone / pulled) : thrown_.to;
    if (fish()) fish()->moveTo(drawn);
    show(gone < pulled || home <= 0 ? drawn
                                    : thrown_.to + (gun_ - thrown_.to) * ((gone - pulled) / home));
    if (part < 1) return;
    if (fish()) fish()->stun(thrown_.stunned);
    removeFromParent();
  }

  void show(Vec2 tip) {
    constexpr float kWidth = 16;
    const Vec2 way = tip - gun_;
    rope_->setContentSize({way.length(), kWidth});
    rope_->setRotation(-headingOf(way));
    hook_->setPosition(tip);
    hook_->setRotation(-headingOf(caughtAt_ - gun_));
  }

  Room& room_;
  const HookThrow thrown_;
  const Vec2 gun_;
  const Ref<Sprite> rope_, hook_;
  Vec2 caughtAt_;
  double time_ = 0;
};

}  // namespace

void throwHook(Room& room, Node& parent, const HookThrow& thrown) {
  if (!room.part<FishField>()->find(thrown.fish)) return;
  parent.addChild(make<Hook>(room, thrown));
  sounds().playEffect("hookThrow");
}

// Reports the hit of an own bolt to the server: once, and only while there is a connection.
void landBolt(Room& room, int64_t id, int64_t fish) {
  if (connectManager().isConnect() && room.roomData.bolts.erase(id))
    cmd("kvor_chain_lighting_bullet_bomb", {{"fishId", Value::list({fish})}, {"bulletId", id}});
}

void landBolts(Room& room) {
  for (const auto& [id, fish] : std::map(room.roomData.bolts)) landBolt(room, id, fish);
}

void shootBolt(Room& room, Node& parent, const Bolt& bolt) {
  const Fish* target = room.part<FishField>()->find(bolt.fish);
  if (!target) return;
  if (bolt.seat == room.roomData.selfSeat) room.roomData.bolts[bolt.id] = bolt.fish;
  sounds().playEffect("flashBullet");
  const float degrees = room.fieldView.aim(bolt.seat, target->aim());
  Node& ball = showEffect("lightningBall", parent, room.fieldView.muzzle(bolt.seat, degrees));
  ball.scheduleUpdate([&room, &ball, bolt, heading = degrees](double seconds) mutable {
    constexpr Size kBall{60, 60};
    const Vec2 at = ball.getPosition();
    const float step = bolt.speed * float(seconds);
    const Fish* fish = room.part<FishField>()->find(bolt.fish);
    if (fish && fish->aim().distance(at) > step) {
      heading = headingOf(fish->aim() - at);
      return ball.setPosition(at + Vec2::fromAngle(heading) * step);
    }
    if (!fish) {  // flies straight on until it meets another fish
      const auto met = room.part<Bullets>()->met(Shape::box(kBall, at).points);
      if (met.empty()) {
        const PathPoint next = travelBounce(room.fieldView.visibleArea(), at, heading, step);
        heading = next.heading;
        return ball.setPosition(next.position);
      }
      fish = met.front();
    }
    landBolt(room, bolt.id, fish->id);
    ball.removeFromParent();
  });
}

void strikeChain(Node& parent, const std::vector<Vec2>& points) {
  constexpr double kStep = 0.1;  // s from one fish to the next
  constexpr float kLine = 330;   // the length of the picture of a flash, in points
  Node& chain = parent.addChild(make<Node>());
  chain.runAction(sequence(wait(kChain), removeSelf()));
  sounds().playEffect("flashConnect");
  for (size_t i = 0; i < points.size(); ++i) {
    const Vec2 here = points[i], next = points[std::min(i + 1, points.size() - 1)];
    chain.performWithDelay([&chain, here] { showEffect("lightningHit", chain, here); },
                           kStep * double(i));
    if (i + 1 < points.size())
      chain.performWithDelay(
          [&chain, here, way = next - here] {
            Node& flash = showEffect("lightningFlash", chain, here);
            flash.setRotation(-headingOf(way));
            flash.setScaleX(way.length() / kLine);
          },
          kStep * double(i + 1));
  }
}
