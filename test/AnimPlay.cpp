// Frame animations, skeletons and particles, with and without their resources.
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/layout/Skeleton.h"
#include "engine/node/Actions.h"
#include "engine/node/Animation.h"
#include "engine/node/MotionStreak.h"
#include "engine/node/Particles.h"
#include "engine/node/Sprite.h"
#include "test/SceneFixture.h"

namespace {

// Writes its own small resources, so that the tests know each duration and key. The tests count on
// steps of 0.1 seconds unless they pass another length.
class AnimPlay : public SceneFixture {
 protected:
  AnimPlay() {
    files().addSearchPath(files().writableFolder());
    // Durations for animations whose files are missing: "die" of the boss takes 0.3 seconds, its
    // other animations 0.5.
    files().write("art.manifest", "fx/boss/die 0.3\nfx/boss 0.5\n");
    // The numbers 02 and 04 are left out on purpose. The tests ask for .png names, and these
    // drawings are found in their place.
    for (auto name : {"swim_00", "swim_01", "swim_03", "closed", "open"})
      files().write(textf("%s.svg", name),
                    "<svg xmlns='http://www.w3.org/2000/svg' width='8' height='8'/>");
    // Keys are written as time:value. At 0.2 seconds of "open", the lid has turned by 20 degrees,
    // and the body is half way between 10,0 and 20,40, so its x is 15.
    files().write("fx/chest.skeleton", R"(# A chest
Node chest
  Image body closed.png
    Image lid @4,8 closed.png

Animation idle 1 loop
  chest scale 0:1 0.5:2 1:1
Animation open 0.4
  lid rotation 0:0 0.2:20 0.4:100 even
  lid picture 0.2:open.png
  body place 0.1:10,0 0.3:20,40
  event coins 0.2
  event done 0.4
)");
  }

  // Adds a skeleton to the scene, which then owns it, and logs its events as name, sign and space,
  // such as "open+ coins! ". The listeners are set before the animation starts, so that the log is
  // complete.
  Skeleton& play(std::string_view name, std::string_view movement, Skeleton::Play mode) {
    auto& skeleton = scene->addChild(make<Skeleton>(name));
    for (auto [event, sign] : {std::pair(Skeleton::Event::Start, '+'),
                               {Skeleton::Event::Complete, '.'},
                               {Skeleton::Event::End, '-'},
                               {Skeleton::Event::Custom, '!'}})
      skeleton.on(event, [this, sign](auto& name) { eventLog += name + sign + ' '; });
    skeleton.play(movement, mode);
    return skeleton;
  }
};

TEST_F(AnimPlay, FrameAnimationShowsItsPictures) {
  // Asks for the numbers 0 to 4, of which 0, 1 and 3 exist.
  auto swim = make<Animation>("swim_%02d.png", 0, 5, 0.1);
  ASSERT_EQ(swim->frames.size(), 3u) << "Missing pictures must be skipped.";
  auto& fish = scene->addChild(make<Sprite>("closed.png"));
  auto pictureName = [&] { return fish.getPicture()->name; };
  fish.runAction(animate(swim, 2));
  // Half a frame ahead, so that each check falls in the middle of a picture (0.05, 0.15, 0.25,
  // 0.35) and not on a change. The fourth check is already in the second round.
  step(1, 0.05);
  for (auto frame : {"swim_00.png", "swim_01.png", "swim_03.png", "swim_00.png"}) {
    EXPECT_EQ(pictureName(), frame);
    step();
  }
  // Reaches 0.65 seconds, past the two rounds of 0.3 each. The picture from before the animation
  // must be back.
  step(2);
  EXPECT_EQ(pictureName(), "closed.png");
  // With false, the last picture stays instead.
  fish.runAction(animate(swim, 1, false));
  step(4);
  EXPECT_EQ(pictureName(), "swim_03.png");

  // If no picture exists at all, the animation keeps its full time, 20 * 0.05 = 1 second, and the
  // given size. Actions that follow in a sequence are then not early.
  auto missing = make<Animation>("fx/none_%d.png", 1, 20, 0.05, Size{30, 40});
  EXPECT_EQ(missing->durationSeconds(), 1);
  fish.runAction(sequence(animate(missing), call([&] { eventLog += "over"; })));
  step(9);
  EXPECT_EQ(fish.getContentSize(), Size(30, 40));
  EXPECT_EQ(takeEventLog(), "");
  step();
  EXPECT_EQ(takeEventLog(), "over");
}

TEST_F(AnimPlay, MissingSkeletonStillSendsEvents) {
  // All these forms of the name must find the durations of fx/boss, even the one without a folder.
  for (auto name :
       {"fx/boss.json", "fx/boss.atlas", "fx/boss.ExportJson", "fx/boss.skel", "boss"}) {
    auto keep = SkeletonData::get("fx/boss.json");
    play(name, "die", Skeleton::Play::Once);
    step(2);
    EXPECT_EQ(takeEventLog(), "die+ ") << name;
    step(8);
    EXPECT_EQ(takeEventLog(), "die. die- ") << name;
    play(name, "swim", Skeleton::Play::Loop);
    // One second holds two rounds of 0.5. A loop completes each round but never ends, so no
    // "swim-" appears.
    step(10);
    EXPECT_EQ(takeEventLog(), "swim+ swim. swim. ") << name;
    // Otherwise the looping skeleton would write into the log of the next name.
    scene->removeAllChildren();
  }
  // The manifest does not know this name, so the animation takes one second.
  play("fx/unknown", "x", Skeleton::Play::Once);
  step(9);
  EXPECT_EQ(takeEventLog(), "x+ ");
  step();
  EXPECT_EQ(takeEventLog(), "x. x- ");
}

TEST_F(AnimPlay, SkeletonPlaysItsAnimations) {
  // The file marks "idle" as a loop but not "open", so this one plays once.
  auto& chest = play("fx/chest.json", "open", Skeleton::Play::AsInFile);
  auto& lid = chest.part("lid");
  auto& hat = lid.addChild(make<Node>());
  step();
  EXPECT_NEAR(lid.getRotation(), 10, 0.01);
  step();
  EXPECT_EQ(takeEventLog(), "open+ coins! ");
  EXPECT_EQ(static_cast<Sprite&>(lid).getPicture()->name, "open.png");
  EXPECT_NEAR(chest.part("body").getPositionX(), 15, 0.01);
  // A node added to a part must move along with it.
  EXPECT_NE(hat.convertToWorldSpace({}), Vec2());
  chest.setPaused(true);
  // These 0.9 seconds would finish the animation if the pause did not hold it at 0.2.
  step(9);
  chest.setPaused(false);
  chest.setSpeed(2);
  // At double speed, one step leads from 0.2 to 0.4, which is the end.
  step();
  EXPECT_EQ(takeEventLog(), "done! open. open- ");
  step(5);
  EXPECT_NEAR(lid.getRotation(), 100, 0.01) << "The last pose must stay.";

  chest.setSpeed(1);
  // "idle" has no keys for the lid, so it blends from 100 back to 0 degrees. After 0.1 of 0.2
  // seconds it is at 50.
  chest.setBlendSeconds(0.2);
  chest.play();  // the first animation, which repeats
  step();
  EXPECT_NEAR(lid.getRotation(), 50, 0.01) << "The lid must be half way back.";
  step(4);
  EXPECT_EQ(lid.getRotation(), 0);
  EXPECT_NEAR(chest.part("chest").getScale(), 2, 0.01);
  EXPECT_EQ(takeEventLog(), "idle+ ");
  auto copy = chest.clone();
  scene->addChild(copy);
  // The original goes from 0.5 to 3 seconds and completes three rounds. If the copy had the
  // listeners too, there would be six entries.
  step(25);
  EXPECT_EQ(takeEventLog(), "idle. idle. idle. ")
      << "A copy must continue the animation, but send no events.";
  EXPECT_EQ(copy->findChild("chest")->getScale(), chest.part("chest").getScale());
}

TEST_F(AnimPlay, ListenersMayReplaceAnimationAndRemoveNode) {
  auto& chest = play("fx/chest", "open", Skeleton::Play::Once);
  // A second on() for the same event replaces the listener that play() set, so neither "coins!"
  // nor "idle." is logged here.
  chest.on(Skeleton::Event::Custom, [&](auto&) { chest.play("idle"); });
  chest.on(Skeleton::Event::Complete, [&](auto& name) {
    eventLog += name;
    // The scene owned the skeleton, so the reference must not be used after this.
    chest.removeFromParent();
  });
  // One long step passes both "coins" and "done". The listener of "coins" switches to "idle", so
  // "done" and the end of "open" must be dropped. The start of "idle" is logged in the next step.
  step(1, 5);
  EXPECT_EQ(takeEventLog(), "open+ ") << "A replaced animation must send no more events.";
  step(1, 5);
  EXPECT_EQ(takeEventLog(), "idle+ idle");
  EXPECT_EQ(scene->getChildren().size(), 0u);

  files().write("fx/torn.skeleton", "Animation a 1\n  nobody scale 0:1\n  event x\n");
  play("fx/torn", "a", Skeleton::Play::Once);
  const auto errors = takeErrors();
  EXPECT_NE(errors.find("fx/torn.skeleton:2"), std::string::npos) << errors;
  EXPECT_NE(errors.find("fx/torn.skeleton:3"), std::string::npos) << errors;
}

TEST_F(AnimPlay, SkeletonMayContainOthersButNotItself) {
  files().write("fx/ring.skeleton",
                "Node ring\n  Skeleton gem fx/chest\n  Skeleton again fx/ring\n");
  auto& ring = play("fx/ring", "a", Skeleton::Play::Once);
  EXPECT_EQ(takeErrors(), "fx/ring.skeleton:3: the skeleton contains itself: fx/ring\n");
  // Only the inner reference to itself is refused; the other parts are still built.
  EXPECT_TRUE(ring.part("gem").findChild("chest"));
}

TEST_F(AnimPlay, ParticlesAreRemovedWhenDone) {
  files().write("fx/smoke.particles", "seconds forever\nlife 0.1..0.3\nsparkle 3\n");
  auto& smoke = scene->addChild(make<Particles>("fx/smoke.plist"));
  EXPECT_NE(takeErrors().find("fx/smoke.particles:3"), std::string::npos);
  smoke.setRemovedWhenDone(true);
  smoke.scheduleUpdate([](double) {});  // must not replace the update of the particles
  // Particles without a file must also finish, or nodes that wait for their removal would stay for
  // good.
  scene->addChild(make<Particles>("fx/unknown.plist")).setRemovedWhenDone(true);
  auto& streak = scene->addChild(make<MotionStreak>("fx/light.png", 20.f, 0.5));
  streak.runAction(moveBy(1, {400, 300}));
  step(5);
  EXPECT_EQ(scene->getChildren().size(), 3u);
  director().saveScreenshot("particles.png");
  step(10);
  // The unknown particles are gone. The smoke stays, as it emits forever.
  EXPECT_EQ(scene->getChildren().size(), 2u);
  // Ends the emission. The last particles live 0.3 seconds at most, so one second is enough for
  // the removal.
  smoke.setEmissionSeconds(0);
  step(10);
  EXPECT_EQ(scene->getChildren().size(), 1u);
}

}  // namespace
