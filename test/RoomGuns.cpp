// Guns and bullets of a room, as each seat sees them.
#include "engine/core/Text.h"
#include "engine/walk/Visible.h"
#include "module/game/def/Grow.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/data/TableCannonSkin.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/guns/Bullets.h"
#include "module/kelpora/script/guns/Gun.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/guns/Trigger.h"
#include "test/RoomFixture.h"
#include "test/RoomVisitFixture.h"

namespace {

// These tests drive a room from outside and read back what it shows. Most of them open a room for
// one seat, pass it a server message such as kvor_bullet_create, advance some frames with step()
// and then look at the children of Bullets, the angle of a gun or the purse of a seat. The touch
// test sends its input through the director instead, and OwnRace enters a zone through
// RoomVisitFixture and counts the requests. bullet() skips hidden bullets and gives null if none
// is visible, whereas bullets() also counts the hidden ones.
class RoomGuns : public RoomFixture {
 protected:
  static const Bullet* bullet(const Room& room) {
    for (const auto& child : room.part<Bullets>()->getChildren())
      if (auto* found = dynamic_cast<const Bullet*>(child.get()); found && found->isVisible())
        return found;
    return nullptr;
  }
  static int bullets(const Room& room) {
    int count = 0;
    for (const auto& child : room.part<Bullets>()->getChildren())
      count += child->getName() == "Bullet";
    return count;
  }
};

// On screens of 720 and 592 points. Guns on the player's side of the field are at the lower edge.
TEST_F(RoomGuns, EachSeatSeesShotsLeaveTheirGun) {
  // Indexed by the shooter, not by the viewer: the two sides of the field swap for seats 2 and 3,
  // but left and right don't.
  constexpr float kGunX[] = {330, 950, 950, 330};
  for (const float height : {720.f, 592.f})
    for (int ownSeat = 0; ownSeat < 4; ++ownSeat) {
      // The screen must be set before the room is created, so that the room is built for this
      // height.
      director().setFrameSize({1280, height});
      director().setDesignResolution({1280, 720}, FitPolicy::FixedWidth);
      Room& room = openRoomFromSeat(ownSeat);
      for (int shooter = 0; shooter < 4; ++shooter) {
        SCOPED_TRACE(textf("%d sees %d on %.0f points", ownSeat, shooter, height));
        // True if both seats are on the same side. Seat 2 sees seat 3 below, as both comparisons
        // are false, but sees seat 0 above.
        const bool isBelow = (ownSeat < 2) == (shooter < 2);
        // With 592 points, the margin is 64, so the guns stand at y = 64 and y = 656 instead of 0
        // and 720.
        const float margin = (720 - height) / 2, degrees = isBelow ? 60 : -60;
        const Vec2 foot{kGunX[shooter], isBelow ? margin : 720 - margin};
        const Vec2 center = foot + Vec2{0, isBelow ? 50.f : -50.f};
        const Gun& gun = *room.part<Guns>()->gun(shooter);
        EXPECT_EQ(gun.getPosition(), foot);

        // The server's angles are clockwise, as seen from its own side of the field.
        sendToRooms("kvor_bullet_create", {{"seat", shooter},
                                           {"gold", kStartGold},
                                           {"bulletId", 1},
                                           {"angle", shooter < 2 ? -60 : 60}});
        // No frame has run since the message, so a first shot must be visible at once.
        const Bullet* shot = bullet(room);
        ASSERT_TRUE(shot);
        EXPECT_NEAR(shot->heading(), degrees, 0.1);
        // On 720 points, seat 0 sees its own gun turn around (330, 50). At 60 degrees the bullet
        // starts at about (365, 110.6).
        const Vec2 muzzle = center + Vec2::fromAngle(degrees) * 70;
        EXPECT_NEAR(shot->getPosition().distance(muzzle), 0, 0.1);
        // The player's own gun is left out here. TouchAimsAndFiresOwnGun covers how that one
        // turns.
        if (ownSeat != shooter) {
          EXPECT_NEAR(gun.degrees(), degrees, 0.1);
        }

        // The server's points start at the top. For the lower seats, this one is 500 above the
        // lower edge.
        room.part<Bullets>()->clear();
        // This message has a target point instead of an angle, and a list of bullet ids.
        sendToRooms("kvor_special_bullet_fire_create", {{"seat", shooter},
                                                        {"gold", kStartGold},
                                                        {"bulletId", Value::list({2})},
                                                        {"x", 640},
                                                        {"y", 220}});
        shot = bullet(room);
        ASSERT_TRUE(shot);
        // For seat 0 shooting on 720 points, this is (640, 500) - (330, 50) = (310, 450), a
        // heading of about 55.4 degrees.
        const Vec2 direction = Vec2{640, ownSeat < 2 ? 500.f : 220.f} - center;
        // Comparing unit vectors avoids trouble with angles that differ by a full turn. The
        // tolerance of 0.01 is about 0.6 degrees.
        EXPECT_NEAR(Vec2::fromAngle(shot->heading()).distance(direction / direction.length()), 0,
                    0.01);
        // Otherwise bullet() could return this shot for the next shooter, as it takes the first
        // visible one.
        room.part<Bullets>()->clear();
      }
      // The fixture still holds a reference to the room, so it keeps getting the messages sent in
      // later passes. The checks look at the newest room only.
      room.removeFromParent();
    }
}

// The replies arrive irregularly, but the bullets must leave at the intervals at which they were
// fired.
TEST_F(RoomGuns, BulletsLeaveAtRegularIntervals) {
  Room& room = openRoomFromSeat(0);
  // The gaps are 0.35, 0.05, 0.35, 0.05 and 0.2 s, which is 0.2 s on average.
  const double arrivalTimes[] = {0, 0.35, 0.4, 0.75, 0.8, 1.0};
  std::vector<double> firedAt;
  size_t sent = 0;
  // The limit of 120 frames, or 2 s, ends the loop if a bullet doesn't appear. The size check
  // below then fails.
  for (int frame = 0; firedAt.size() < std::size(arrivalTimes) && frame < 120; ++frame) {
    const double seconds = frame / 60.;
    // At most one reply is sent per frame. The ids run from 1 to 6, because sent is incremented
    // before it is used as the id.
    if (sent < std::size(arrivalTimes) && seconds >= arrivalTimes[sent])
      sendToRooms(
          "kvor_bullet_create",
          {{"seat", 0}, {"gold", kStartGold}, {"bulletId", int64_t(++sent)}, {"angle", -90}});
    // A bullet that waits for its turn is already a child but still hidden, so bullets() would
    // count it too early.
    int visibleBullets = 0;
    for (const auto& child : room.part<Bullets>()->getChildren())
      visibleBullets += child->getName() == "Bullet" && child->isVisible();
    // This notes one time per frame. Two bullets that leave together would get times one frame
    // apart and fail the check of the intervals.
    if (visibleBullets > int(firedAt.size())) firedAt.push_back(seconds);
    step(1, 1 / 60.);
  }
  ASSERT_EQ(firedAt.size(), std::size(arrivalTimes));
  // The first interval is left out: the second reply arrives after 0.35 s, so its bullet can't
  // leave 0.2 s after the first. The tolerance is a little more than one frame.
  for (size_t i = 2; i < firedAt.size(); ++i)
    EXPECT_NEAR(firedAt[i] - firedAt[i - 1], 0.2, 0.02) << i;
  EXPECT_EQ(room.part<Bullets>()->ownBulletsInFlight(), 6);
}

TEST_F(RoomGuns, OldShotsOfOthersAreSkippedAfterPause) {
  // All 200 shots arrive without a frame in between, like messages that piled up. Hidden bullets
  // count towards the limit, too.
  Room& room = openRoomFromSeat(0);
  for (int id = 1; id <= 200; ++id)
    sendToRooms("kvor_bullet_create",
                {{"seat", 1}, {"gold", kStartGold}, {"bulletId", id}, {"angle", -90}});
  EXPECT_LT(bullets(room), 30);
}

TEST_F(RoomGuns, BulletBouncesOffEdges) {
  Room& room = openRoomFromSeat(2);  // sees the room upside down
  sendToRooms("kvor_bullet_create", {{"seat", 2}, {"gold", 7}, {"bulletId", 1}, {"angle", 90}});
  // The total in the message replaces the starting gold, and is shown without waiting for a frame.
  EXPECT_EQ(room.ownSeat()->purse().shownAmount(), 7);
  step(60, 1 / 60.);
  ASSERT_TRUE(bullet(room));
  EXPECT_NEAR(bullet(room)->heading(), -90, 0.1) << "The bullet must bounce off the upper edge.";
  step(600, 1 / 60.);
  EXPECT_TRUE(bullet(room)) << "Without a fish to hit, the bullet must still fly.";
  // This must remove even a bullet that is still flying.
  room.clearAndAwaitState();
  EXPECT_EQ(bullets(room), 0);
}

// In such a frame, a bullet flies further than a small fish is long. This one swims to the right.
TEST_F(RoomGuns, BulletHitsSmallFishInSlowFrames) {
  Room& room = openRoomFromSeat(0);
  // Each list has one entry per fish. The activedTime equals the clock that openRoomFromSeat()
  // sets, so the fish starts now.
  sendToRooms("kvor_create_fish", {{"fishId", Value::list({1})},
                                   {"kindId", Value::list({1})},
                                   {"aiId", Value::list({0})},
                                   {"x", Value::list({29'500})},
                                   {"y", Value::list({42'000})},
                                   {"activedTime", Value::list({100'000})}});
  sendToRooms("kvor_bullet_create",
              {{"seat", 0}, {"gold", kStartGold}, {"bulletId", 1}, {"angle", -90}});
  // Three frames of 0.2 s each. As a bullet that meets no fish keeps flying, its absence
  // afterwards means that it has hit.
  step(3, 0.2);
  EXPECT_EQ(bullets(room), 0);
}

TEST_F(RoomGuns, RaceShotTakesOneBulletEvenWithWings) {
  Room& room = openRoomFromSeat(0, 5);
  SeatRecord& own = *room.ownSeat();
  own.wing = {.id = Grow::WING_AYLX_ID, .level = 7};
  own.setItemCount(room.zone.raceBulletId, 10);
  // Makes sure that the wing really raises the price. With a factor of 1, the check below would
  // pass even if the factor were applied to race bullets.
  ASSERT_GT(own.shotCostFactor(), 1.5);
  sendToRooms("kvor_bullet_create",
              {{"seat", 0}, {"gold", kStartGold}, {"bulletId", 1}, {"angle", -90}});
  EXPECT_EQ(own.itemCount(room.zone.raceBulletId), 9);
}

TEST_F(RoomGuns, ShotWithoutTotalCostsCoinsIfTheZoneUsesThem) {
  for (const int zone : {1, 9}) {
    Room& room = openRoomFromSeat(0, zone);
    // Without "gold" in the message, the room must work out the balance itself. In zone 1, the
    // shot costs 10, which leaves 99'990.
    sendToRooms("kvor_bullet_create", {{"seat", 0}, {"bulletId", 1}, {"angle", -90}});
    EXPECT_EQ(room.ownSeat()->purse().amount(), zone == 1 ? kStartGold - 10 : kStartGold) << zone;
    // The next zone's shot would otherwise go to this room as well.
    removeRooms();
  }
}

TEST_F(RoomGuns, TouchAimsAndFiresOwnGun) {
  Room& room = openRoomFromSeat(3);
  const FieldView& sight = room.fieldView;
  Gun& gun = *room.part<Guns>()->gun(3);
  std::vector<int> pulled;
  int frame = 0;
  room.part<Trigger>()->shotAttempted.connect(&room, [&] { pulled.push_back(frame); });
  // The event is a pointer to a method of Director, such as touchDown. Positions are given in the
  // field, so they are shifted by the field's offset and then converted to the frame's
  // coordinates.
  const auto touch = [&](Vec2 position, auto event) {
    (director().*event)(0,
                        director().designToFrame().apply(position + Vec2{0, sight.fieldNodeY()}));
  };
  // The frame number goes on from call to call, so the shots noted in different phases can be
  // compared.
  const auto frames = [&](int count) {
    for (const int end = frame + count; frame < end; ++frame) step(1, 1 / 60.);
  };

  touch({700, 500}, &Director::touchDown);
  EXPECT_NEAR(gun.degrees(), sight.gunAngle(3, {700, 500}), 0.1)
      << "The gun must turn immediately.";
  frames(1);
  EXPECT_EQ(pulled.size(), 1u) << "The gun must fire in the frame of the touch.";
  // This point is left of the gun and below its center, at about 190 degrees, so the angle must be
  // limited to 180.
  touch({100, 10}, &Director::touchMove);
  EXPECT_NEAR(gun.degrees(), 180, 0.1) << "The gun must never point down.";
  // Together with the first one, 120 frames have run. A shot every 12 frames, or 0.2 s, gives 10
  // shots, in frames 0 to 108.
  frames(119);
  ASSERT_EQ(pulled.size(), 10u);
  for (size_t i = 1; i < pulled.size(); ++i) EXPECT_EQ(pulled[i] - pulled[i - 1], 12);
  touch({100, 10}, &Director::touchUp);
  frames(60);
  EXPECT_EQ(pulled.size(), 10u);

  // An active prop makes the gun fire by itself, and faster. Afterwards everything is as before.
  room.ownSeat()->runningPropId = KelporaDef::ItemID::Prop_Violent;
  room.ownSeat()->propSecondsLeft = 2;
  // The fields were written directly, so the room has to be told about the change.
  room.seatChanged(*room.ownSeat());
  frames(240);
  // The prop runs for 2 of the 4 s and shortens the interval to 0.2 / 1.15 = 0.174 s, which adds
  // about 11.5 shots. Nothing touches the screen, so the gun must then fall silent.
  EXPECT_NEAR(double(pulled.size()), 10 + 2 / (0.2 / 1.15), 1);
  EXPECT_EQ(room.ownSeat()->runningPropId, 0);

  // A player who can't pay for a shot is offered relief, once.
  data().player.setGrow(Grow::RELIEF_CNT, 2);
  room.part<Guns>()->isAutoFireOn = true;
  // One coin less than the price of a shot.
  room.setGold(*room.ownSeat(), 9);
  frames(60);
  EXPECT_TRUE(findVisible("Button_relief"));
  EXPECT_FALSE(room.part<Guns>()->isAutoFireOn);
  const size_t previousShots = pulled.size();
  room.setGold(*room.ownSeat(), 500);  // won with a bullet that was still flying
  frames(60);
  EXPECT_FALSE(findVisible("Button_relief"));
  EXPECT_GT(pulled.size(), previousShots) << "The gun must continue to fire.";
}

// The server may send newer skins than this version has.
TEST_F(RoomGuns, UnknownSkinDoesNotChangeTheGun) {
  Room& room = openRoomFromSeat(0);
  // The last skin in the table is sent first, so that the unknown one has a known skin to leave in
  // place.
  const int worn = tables().skins.getRecords().back().growId;
  for (const int skin : {worn, 99'999'999})
    sendToRooms("fish_switch_cannon_type", {{"seat", 1}, {"cannonType", skin}});
  EXPECT_EQ(room.seat(1)->skinId, worn);
  sendToRooms(
      "kvor_player_info",
      {{"players",
        Value::list(
            {{{"seat", 0}, {"gold", 9}, {"cannonLevel", 10}, {"cannonType", 99'999'999}}})}});
  EXPECT_EQ(room.ownSeat()->skinId, 99'999'999)
      << "The server's value must be stored, although the first skin is drawn.";
}

class OwnRace : public RoomVisitFixture {};

// Normally, the hit of the last bullet requests the score.
TEST_F(OwnRace, EndsEvenIfItsLastBulletsAreLost) {
  enterZone(5);
  runFor(1);
  // Nothing in this test fires or hits, so no hit can request the score.
  serverInventory()[Grow::KVOR_MATCH_BULLET_ID] = 0;
  EXPECT_EQ(requestCount("fish_match_score"), 0);
  director().enterBackground();
  runFor(1);
  director().enterForeground();
  runFor(1);
  // Exactly one request: returning from the background must trigger it, and must not repeat it.
  EXPECT_EQ(requestCount("fish_match_score"), 1);
}

}  // namespace
