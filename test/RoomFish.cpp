// Fish in a room, as players in different seats see them.
#include "engine/walk/Visible.h"
#include "module/kelpora/script/data/FishPathConfig.h"
#include "module/kelpora/script/data/FishType.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "test/RoomFixture.h"

namespace {

// Builds the server's messages about fish and compares what rooms show for different seats. Times
// in messages are milliseconds and positions are hundredths of a unit, whereas the room's clock
// runs in seconds: a fish with `starts` 98'000 begins at 98 on the clock.
class RoomFish : public RoomFixture {
 protected:
  struct Row {
    int64_t id, kind, path, starts, swum = 0;
    bool freeze = false;
  };
  // The message has one list for each field and not one record for each fish, so entry n of all
  // lists together describes fish n. Each fish starts at x = 30 and y = 200 + id, which keeps them
  // one unit apart.
  static Value message(std::initializer_list<Row> fish) {
    Value lists = Value::record();
    for (const Row& row : fish)
      for (const auto& [field, value] :
           std::initializer_list<std::pair<const char*, Value>>{{"fishId", row.id},
                                                                {"kindId", row.kind},
                                                                {"aiId", row.path},
                                                                {"x", 100 * 30},
                                                                {"y", 100 * (200 + row.id)},
                                                                {"activedTime", row.starts},
                                                                {"aiTime", row.swum},
                                                                {"freeze", row.freeze}})
        lists.at(field).push(value);
    return lists;
  }
  static Value freeze(int64_t since, int64_t life) {
    return {{"propType", int(KelporaDef::Prop_Frozen)}, {"startTime", since}, {"lifeTime", life}};
  }
  void create(std::initializer_list<Row> fish) { sendToRooms("kvor_create_fish", message(fish)); }
  static FishField& field(Room& room) { return *room.part<FishField>(); }

  // Returns the greatest distance between the positions of a fish in the two views. It is very
  // large if only one of them has the fish.
  static float maxDistance(Room& below, Room& above) {
    // The comparison of the sizes finds a fish that only the upper view has, since the loop visits
    // just those of the lower one.
    float distance = field(below).allFish().size() == field(above).allFish().size() ? 0 : 1e9f;
    for (const auto& [id, fish] : field(below).allFish()) {
      const Fish* otherFish = field(above).find(id);
      const Vec2 position = otherFish ? otherFish->getPosition() : Vec2{1e9f, 0};
      // The upper seats see the sea upside down: y becomes 720 - y, and x stays the same.
      distance = std::max(distance, fish->getPosition().distance({position.x, 720 - position.y}));
    }
    return distance;
  }
};

TEST_F(RoomFish, UpperSeatsSeeFishMirrored) {
  Room &below = openRoomFromSeat(0), &above = openRoomFromSeat(2);
  const auto expectAlike = [&](const char* when, size_t count) {
    EXPECT_EQ(field(below).allFish().size(), count) << when;
    EXPECT_LT(maxDistance(below, above), 0.01f) << when;
  };
  // The third fish starts at 101 s, after the room has opened, so two are there on entry and three
  // later.
  create({{1, 1, 1, 98'000, 2'000}, {2, 15, 4, 90'000, 9'950}, {3, 7, 5, 101'000}});
  expectAlike("on entry", 2);
  runFor(3);
  expectAlike("later", 3);
  // The freeze lasts from 102.8 to 105.8 s, so the next check falls into it and the one after that
  // comes when it is over.
  sendToRooms("kvor_user_prop", freeze(102'800, 3'000));
  runFor(1);
  expectAlike("frozen", 3);
  runFor(4);
  expectAlike("after the freeze", 3);

  sendToRooms("forground");  // ten minutes later
  sendToRooms("kvor_init_game", {{"curTime", 700'000}});
  // The third fish started five minutes before the return, so its path is over and it must not
  // appear.
  create({{4, 1, 1, 698'000, 2'000}, {5, 9, 6, 680'000, 9'000}, {6, 2, 1, 400'000, 60'000}});
  runFor(0.5);
  expectAlike("after the return, when the third fish has left", 2);
}

// This must not depend on the numbers that a server uses for its kinds.
TEST_F(RoomFish, BossIsDrawnOverCommonFish) {
  Room& room = openRoomFromSeat(0);
  // The common fish gets an id that is far above that of the boss. If the depth followed the
  // number, this fish would cover the boss.
  FishKind common = *tables().fish.getRecordByName("xiantun");
  const FishKind& boss = *tables().fish.getRecordByName("najia");
  common.id = 10'000;
  const auto depth = [&](const FishKind& kind) {
    field(room).add({.id = kind.id, .kind = &kind, .path = &tables().fishPaths.getPath(0)});
    return field(room).find(kind.id)->getLocalZOrder();
  };
  EXPECT_LT(depth(common), depth(boss));
  // The fish refers to the local `common`, so it must leave the room before the test ends.
  room.clearAndAwaitState();
}

// For the server, a fish stops when the freeze begins and continues when it ends.
TEST_F(RoomFish, FreezeStopsFishWithoutJumps) {
  Room& room = openRoomFromSeat(0);
  create({{1, 1, 1, 98'000}, {2, 1, 1, 98'000}, {3, 1, 1, 105'000}});
  runFor(1);
  // Fish start at x = 30, and path 1 leads along the x axis, so the rest is the distance swum.
  const auto swumDistance = [&](int64_t id) { return field(room).find(id)->getPositionX() - 30; };
  // Measured before the freeze, this speed predicts the later positions.
  const double speed = swumDistance(1) / (room.clock.now() - 98);
  const float previousDistance = swumDistance(1);
  // All fish stop from 100.8 to 104.8 s. Fish 2 is also hit by ice for 6 s, which ends later.
  sendToRooms("kvor_user_prop", freeze(100'800, 4'000));
  sendToRooms("kvor_ice_bullet_freeze_fish",
              {{"fishId", Value::list({2})}, {"freezeTime", Value::list({6'000})}});
  create({{4, 1, 1, 101'500, 0, true}});
  runFor(3);
  EXPECT_NEAR(swumDistance(1), previousDistance, 1);
  EXPECT_FALSE(field(room).find(4));
  runFor(2);
  const double now = room.clock.now();
  // About 106 s are on the clock. Fish 1 has been on its way since 98 s but stood still for 4, so
  // it has swum for about 4 s.
  EXPECT_NEAR(swumDistance(1), speed * (now - 98 - 4), 1);
  EXPECT_NEAR(swumDistance(2), previousDistance, 1) << "The longer freeze must be used.";
  EXPECT_NEAR(swumDistance(4), speed * (now - 104.8), 1)
      << "A fish that is sent during a freeze must start after it.";
  // Its start moves from 105 to 109 s, so it is absent now and present after another 3.5 s.
  EXPECT_FALSE(field(room).find(3)) << "This fish must appear 4 s later.";
  runFor(3.5);
  EXPECT_TRUE(field(room).find(3));
}

// Fish must be upright on their way and when they flee from a tide, for all seats.
TEST_F(RoomFish, FishAreNeverUpsideDown) {
  Room &below = openRoomFromSeat(0), &above = openRoomFromSeat(2);
  int64_t id = 0;
  // Values in braces are evaluated from left to right, so the path is chosen with the increased
  // id: path 2 for odd ids and path 5 for even ones.
  for (const FishKind& kind : tables().fish.records())
    create({{++id, kind.id, id % 2 ? 2 : 5, 97'000}});
  const auto expectUpright = [&](const char* when) {
    // This looks at the children and not at `allFish`, because fleeing fish have left that list
    // but are still visible.
    for (Room* room : {&below, &above})
      for (const Ref<Node>& fish : field(*room).getChildren())
        if (const auto* oneFish = dynamic_cast<const Fish*>(fish.get())) {
          // If d is positive, the fish's own upward axis points up on the screen.
          EXPECT_GT(oneFish->transformToParent().d, 0) << oneFish->kind.name << " " << when;
        }
  };
  for (int i = 0; i < 4; ++i) {
    runFor(3);
    expectUpright("on its way");
  }
  sendToRooms("kvor_scene_change");
  EXPECT_LE(field(below).allFish().size(), 2u) << "Only the phoenix may stay.";
  runFor(0.4);
  expectUpright("fleeing");
  runFor(2);
  EXPECT_TRUE(field(below).getChildren().size() <= 2);
}

TEST_F(RoomFish, BossSignIsNeverMirrored) {
  constexpr int kCornucopia = 74, kKun = 98, kNajia = 32;  // only the last one also shows an item
  constexpr int kToTheLeft = 2, kX = 100 * 1480, kY = 100 * 360;
  openRoomFromSeat(0);
  // The bosses start 10 s apart, so their signs appear one after another.
  Value fish = message({{1, kCornucopia, kToTheLeft, 100'000},
                        {2, kKun, kToTheLeft, 110'000},
                        {3, kNajia, kToTheLeft, 120'000}});
  // Replaces the usual start at the left edge by one beyond the right edge, which suits a path to
  // the left.
  fish.merge({{"x", Value::list({kX, kX, kX})}, {"y", Value::list({kY, kY, kY})}});
  sendToRooms("kvor_create_fish", fish);
  for (int boss = 1; boss <= 3; ++boss) {
    ASSERT_TRUE(waitUntil([] { return findVisible("word=首领"); }, 15)) << boss;
    // A negative a would mean that the characters are mirrored.
    EXPECT_GT(findVisible("word=首领")->transformToWorld().a, 0) << boss;
    // Without this wait, the next pass could find the sign of the previous boss.
    ASSERT_TRUE(waitUntil([] { return !findVisible("word=首领"); }, 15)) << boss;
  }
}

TEST_F(RoomFish, KunPlaysItsSpecialAnimation) {
  constexpr int kKun = 98;
  auto& kun =
      director().getRunningScene()->addChild(make<FishBody>(*tables().fish.getRecordById(kKun), 0));
  std::string played;
  // Collects the names of the movements in the order in which they start. The comparison covers
  // the beginning only, since the number of later repetitions doesn't matter.
  kun.on(Skeleton::Event::Start, [&](const std::string& movement) { played += movement + " "; });
  runFor(25);
  EXPECT_TRUE(played.starts_with("yourong special yourong ")) << played;
}

TEST_F(RoomFish, InvalidFishDoNotAffectOthers) {
  Room& room = openRoomFromSeat(0);
  Value fish = message({{1, 9999, 1, 99'000}, {2, 1, 9999, 99'000}, {3, 1, 1, 99'000}});
  // Two more defects: one list is missing, and another has one entry for three fish. Neither may
  // keep the valid fish from appearing.
  fish.erase("aiTime");
  fish.set("freeze", Value::list({false}));
  sendToRooms("kvor_create_fish", fish);
  EXPECT_EQ(takeErrors(), "fish.json has no fish 9999\nKvorPath.json has no path 9999\n");
  // Without a kind there is nothing to draw, so fish 1 is left out. Fish 2 has an unknown path but
  // must still appear.
  EXPECT_FALSE(field(room).find(1));
  EXPECT_TRUE(field(room).find(2) && field(room).find(3));

  // Removing the fish frees its id, while the reference keeps it alive for its last 0.2 s. Its end
  // must not take away the new fish with the same id.
  const Ref<Fish> dying = field(room).remove(3);
  dying->die(0.2);
  create({{3, 4, 1, 99'500}});
  runFor(2);
  ASSERT_TRUE(field(room).find(3)) << "The server may use an id again while the first fish dies.";
  EXPECT_EQ(field(room).find(3)->kind.id, 4);
}

// However the boss leaves: caught, fled, or missing in a new state.
TEST_F(RoomFish, BossMusicPlaysWhileABossIsExpectedOrThere) {
  Room& room = openRoomFromSeat(0);
  // Announces a boss. The music must start with this message, 3 s before the boss itself can be
  // seen.
  const auto boss = [&](int64_t starts) {
    Value fish = message({{7, 33, 0, starts}});
    fish.set("type", Value::list({int(FishType::EFT_Boss)}));
    sendToRooms("kvor_create_type_fish", fish);
    runFor(0.1);
  };
  const auto battle = [] { return sounds().getIsPlayBossSound(); };
  EXPECT_FALSE(battle());
  const std::function<void()> ends[] = {[&] { field(room).remove(7); },
                                        [&] { sendToRooms("kvor_scene_change"); },
                                        [&] {
                                          sendToRooms("forground");
                                          sendToRooms("kvor_init_game");
                                        }};
  for (const auto& end : ends) {
    boss(int64_t(room.clock.now() * 1000) + 3'000);
    EXPECT_TRUE(battle());
    runFor(4);
    EXPECT_TRUE(field(room).find(7) && battle());
    end();
    runFor(0.1);
    EXPECT_FALSE(battle());
  }
}

TEST_F(RoomFish, LocksPreferValuableFishAndShareThem) {
  Room& room = openRoomFromSeat(0);
  create({{1, 1, 0, 95'000}, {2, 15, 0, 95'000}, {3, 11, 0, 95'000}});
  sendToRooms("kvor_create_gold_fish", {{"fishId", 4},
                                        {"kindId", 28},
                                        {"aiId", 0},
                                        {"x", 30'000},
                                        {"y", 36'000},
                                        {"activedTime", 99'000},
                                        {"formationId", 1},
                                        {"childID", Value::list({5, 6, 7})},
                                        {"childKindId", Value::list({28, 28, 28})}});
  runFor(1);
  const auto ids = [&](size_t count, bool skipLocked = false) {
    std::vector<int64_t> all;
    for (const Fish* fish : field(room).bestLockTargets(count, skipLocked)) all.push_back(fish->id);
    return all;
  };
  // Six locks meet four fish. Each fish gets one, in descending order of value, and the locks left
  // over all go to the last fish, 1.
  EXPECT_EQ(ids(6), (std::vector<int64_t>{4, 2, 3, 1, 1, 1}));
  field(room).find(4)->isLockedOn = true;
  // Fish 4 is the best target but already locked, so the next best one is chosen.
  EXPECT_EQ(ids(1, true), std::vector<int64_t>{2});

  const Fish& formation = *field(room).find(4);
  // The formation is one fish with an area to hit for each of its three members.
  EXPECT_EQ(formation.hitShapes().size(), 3u);
  const Vec2 behind = formation.getPosition() + Vec2{-136, 82};
  EXPECT_EQ(field(room).fishAt(behind), &formation)
      << "A touch on one fish must find the whole formation.";
  // This point lies between the two followers, where there is only water.
  EXPECT_FALSE(field(room).fishAt(formation.getPosition() + Vec2{-136, 0}));
}

// In a formation, two fish follow the first one, one on each side. This must hold for each
// direction and each seat, both for fish that turn and for jellyfish, which don't.
TEST_F(RoomFish, FormationKeepsItsShape) {
  constexpr int kPath = 11;  // from the top downwards, then to the left
  Room &below = openRoomFromSeat(0), &above = openRoomFromSeat(2);
  for (const int kind : {28, 27})
    sendToRooms("kvor_create_gold_fish", {{"fishId", kind},
                                          {"kindId", kind},
                                          {"aiId", kPath},
                                          {"x", 104'000},
                                          {"y", 92'000},
                                          {"activedTime", 100'000},
                                          {"formationId", 1},
                                          {"childID", Value::list({5, 6, 7})},
                                          {"childKindId", Value::list({kind, kind, kind})}});
  for (int i = 0; i < 8; ++i) {
    runFor(2);
    for (Room* room : {&below, &above})
      for (const auto& [id, fish] : field(*room).allFish()) {
        // Averages the corners of a member's area after transforming them, which gives its middle
        // as it is seen in the room.
        const auto middle = [&fish = *fish](size_t member) {
          Vec2 sum;
          const auto corners = fish.hitShapes()[member].points;
          for (const Vec2 corner : corners) sum += fish.transformToParent().apply(corner);
          return sum / float(corners.size());
        };
        const PathPoint travel = tables().fishPaths.getPath(kPath).pointAt(room->clock.now() - 100);
        // The path describes the direction for the lower seats, so it has to be turned for a
        // player who sits above.
        const float heading = room->fieldView.flipAngleForOwnSeat(travel.heading);
        for (const size_t member : {1, 2}) {
          const Vec2 offset = middle(member) - middle(0);
          // Along the direction of travel, both followers are 136 behind the first fish. Across
          // it, one is 82 to one side and the other 82 to the opposite side, and they keep their
          // sides in both views.
          EXPECT_NEAR(offset.dot(Vec2::fromAngle(heading)), -136, 1) << id;
          EXPECT_NEAR(offset.dot(Vec2::fromAngle(heading + 90)), member == 1 ? 82 : -82, 1) << id;
        }
      }
  }
}

}  // namespace
