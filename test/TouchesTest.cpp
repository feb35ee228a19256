/*
 * Sends raw touches, keys and typed text to the director and compares the log of the nodes with
 * the expected order. A touch is offered from front to back until a node claims it, and its later
 * events go to the nodes that took it. Keys go to one listener and text to one focused node. Most
 * tests change the scene between events, as removed, hidden or covered nodes are where delivery is
 * hard to get right.
 */
#include "engine/core/Text.h"
#include "test/SceneFixture.h"

namespace {

// A log entry is the node's name, a sign for the event and the number of the finger: "a+0 " means
// that "a" was offered finger 0. The signs are + for began, ~ for moved, - for ended and x for
// cancelled.
class Touching : public SceneFixture {
 protected:
  // Adds a square that logs its touches and returns this claim.
  Node& square(Node& parent, const char* name, TouchClaim claim = TouchClaim::Yes,
               float side = 100) {
    auto& node = parent.addChild(make<Node>(), 0, name);
    node.setContentSize({side, side});
    auto logTouch = [this, name](const char* event) {
      // The lambda keeps the pointers to the name and the sign, so both must be string literals or
      // live as long as the node.
      return [=, this](const Touch& touch) { eventLog += textf("%s%s%d ", name, event, touch.id); };
    };
    // Yes takes the touch and ends the search, Shared takes it and lets the search go on, No
    // refuses it.
    node.setTouchListener({.began =
                               [=](const Touch& touch) {
                                 logTouch("+")(touch);
                                 return claim;
                               },
                           .moved = logTouch("~"),
                           .ended = logTouch("-"),
                           .cancelled = logTouch("x")});
    return node;
  }
  // The tests count y from the bottom, but the director expects it from the top of a screen 720
  // high: (10, 10) becomes (10, 710).
  static Vec2 pixel(float x, float y) { return {x, 720 - y}; }
  // No time passes between the two events or between calls, so tests about quick taps must advance
  // the clocks themselves.
  std::string tap(float x, float y, int finger = 0) {
    director().touchDown(finger, pixel(x, y));
    director().touchUp(finger, pixel(x, y));
    return takeEventLog();
  }
};

TEST_F(Touching, ReachNodesFromFrontToBack) {
  auto& parent = square(*scene, "a");
  auto& child = square(parent, "b", TouchClaim::No);
  square(parent, "c", TouchClaim::Shared, 50);
  square(parent, "d").setLocalZOrder(-1);
  // With equal z order, the node added last is in front. "b" refuses, "c" shares and "a" ends the
  // search, so "d" isn't asked and two nodes get the end.
  EXPECT_EQ(tap(10, 10), "c+0 b+0 a+0 c-0 a-0 ");
  EXPECT_EQ(tap(80, 80), "b+0 a+0 a-0 ");
  EXPECT_EQ(tap(101, 50), "");
  // This turns off the parent alone. Its children are still asked, unlike below, where the whole
  // parent is hidden.
  parent.setTouchEnabled(false);
  EXPECT_EQ(tap(80, 80), "b+0 d+0 d-0 ") << "A node behind its parent must be asked after it.";
  child.setOpacity(0);
  EXPECT_EQ(tap(80, 80), "b+0 d+0 d-0 ") << "A transparent node must still get touches.";
  parent.setVisible(false);
  EXPECT_EQ(tap(80, 80), "");
}

TEST_F(Touching, HitRotatedNodesAndWholeGroups) {
  auto& turned = square(*scene, "t");
  turned.setPosition(500, 500);
  // The square turns clockwise about its lower left corner at (500, 500). Its center moves from
  // (550, 550) to about (571, 500), which the second tap hits.
  turned.setRotation(45);
  EXPECT_EQ(tap(500, 565), "") << "This point is in the unrotated box, but not in the square.";
  EXPECT_EQ(tap(570, 500), "t+0 t-0 ");

  // A node without a size is hit within the box around its visible children. Here that spans x =
  // 100 to 310, so 200 hits the gap between them. Without the second child it ends at 110.
  auto& group = square(*scene, "g", TouchClaim::Yes, 0);
  EXPECT_EQ(tap(0, 0), "") << "An empty group must get no touches.";
  for (float x : {100, 300}) {
    auto& child = group.addChild(make<Node>());
    child.setPosition(x, 0);
    child.setContentSize({10, 10});
  }
  EXPECT_EQ(tap(200, 5), "g+0 g-0 ");
  group.getChildren()[1]->setVisible(false);
  EXPECT_EQ(tap(200, 5), "");
}

TEST_F(Touching, DoNotReachClippedNodes) {
  class Window : public Node {
   public:
    bool isClipping() const override { return true; }
  };
  auto& window = scene->addChild(make<Window>());
  window.setContentSize({100, 100});
  // The row reaches from y = 60 to 160, but the window ends at 100, so a tap at 110 is inside the
  // row and still misses.
  square(window, "row").setPosition(0, 60);
  EXPECT_EQ(tap(50, 90), "row+0 row-0 ");
  EXPECT_EQ(tap(50, 110), "");
}

TEST_F(Touching, OfSeveralFingersAreIndependent) {
  square(*scene, "a");
  square(*scene, "b").setPosition(200, 0);
  director().touchDown(0, pixel(10, 10));
  director().touchDown(1, pixel(210, 10));
  director().touchMove(0, pixel(220, 10));
  director().touchMove(1, pixel(220, 10));
  // Finger 2 was never put down, so its movement must be ignored.
  director().touchMove(2, pixel(220, 10));
  director().touchUp(0, pixel(220, 10));
  EXPECT_EQ(takeEventLog(), "a+0 b+1 a~0 b~1 a-0 ")
      << "The first node must keep the touch, wherever the finger goes.";
  // Going to the background cancels the open touch of finger 1. After that, neither its end nor a
  // new touch may reach a node.
  director().enterBackground();
  director().touchUp(1, pixel(220, 10));
  director().touchDown(0, pixel(10, 10));
  EXPECT_EQ(takeEventLog(), "bx1 ");
}

TEST_F(Touching, HaveTheirPreviousPoint) {
  auto& node = square(*scene, "a");
  // A listener without .began still gets the moves, so leaving it out doesn't refuse the touch.
  node.setTouchListener({.moved = [&](const Touch& touch) {
    eventLog +=
        textf("%g,%g from %g,%g by %g,%g", touch.point.x, touch.point.y, touch.previousPoint.x,
              touch.previousPoint.y, touch.movementSinceStart().x, touch.movementSinceStart().y);
  }});
  director().touchDown(0, pixel(10, 10));
  director().touchMove(0, pixel(20, 10));
  // Drops the entry of the first move. The next one has that move's point as its previous point,
  // but counts its distance from the start: 30 - 10 = 20 and 50 - 10 = 40.
  takeEventLog();
  director().touchMove(0, pixel(30, 50));
  EXPECT_EQ(takeEventLog(), "30,50 from 20,10 by 20,40")
      << "The new listener must have replaced the old one.";
}

TEST_F(Touching, ContinueBehindNodeThatRemovesItself) {
  // Holds a reference because the node is used again after it has left the scene.
  Ref<Node> below(&square(*scene, "below"));
  auto& popup = scene->addChild(make<Node>());
  square(popup, "inner");
  auto& mask = square(popup, "mask");
  // Removes its own parent while the director is still looking for a taker. Returning No makes the
  // search go on, past "inner", to the node behind the popup.
  mask.setTouchListener({.began = [&](auto&) {
    popup.removeFromParent();
    return TouchClaim::No;
  }});
  EXPECT_EQ(tap(10, 10), "below+0 below-0 ")
      << "Nodes that were removed with the popup must not be asked.";

  director().touchDown(0, pixel(10, 10));
  below->removeFromParent(false);
  // The first move brings the cancel, and the second must bring nothing more.
  director().touchMove(0, pixel(20, 10));
  director().touchMove(0, pixel(30, 10));
  EXPECT_EQ(takeEventLog(), "below+0 belowx0 ")
      << "A node that leaves the scene must lose its touch.";
}

TEST_F(Touching, KeysGoToFrontmostListener) {
  auto listen = [&](const char* name) {
    auto& node = scene->addChild(make<Node>());
    director().addKeyListener(node, [=, this](Key) { eventLog += name; });
    return &node;
  };
  auto press = [&] {
    director().handleKey(Key::Back);
    return takeEventLog();
  };
  listen("a");
  auto* b = listen("b");
  Ref<Node> c(listen("c"));
  EXPECT_EQ(press(), "c");
  // Passing false keeps the key listener, so "c" gets keys again as soon as it is back in the
  // scene.
  c->removeFromParent(false);
  EXPECT_EQ(press(), "b");
  scene->addChild(c);
  EXPECT_EQ(press(), "c");
  // The z order counts before the order of adding: "b" passes "c", which was added later.
  b->setLocalZOrder(1);
  EXPECT_EQ(press(), "b");
  c->removeFromParent();
  b->removeFromParent();
  EXPECT_EQ(press(), "a");

  auto& mask = square(*scene, "mask", TouchClaim::Yes, 1280);
  EXPECT_EQ(press(), "") << "A listener that is covered must get no keys.";
  director().addKeyListener(mask, [this](Key) { eventLog += "mask"; });
  EXPECT_EQ(press(), "mask");
  // A hidden node neither gets keys nor covers the listeners behind it.
  mask.setVisible(false);
  EXPECT_EQ(press(), "a");
}

// If a node is removed during a touch, another view of the same thing can take over the touch.
TEST_F(Touching, CanBeTakenOver) {
  Ref<Node> holder(&square(*scene, "a"));
  auto& successor = square(*scene, "b");
  successor.setPosition(500, 500);
  EXPECT_FALSE(director().takeOverTouch(0, successor)) << "There is no touch.";
  director().touchDown(0, pixel(10, 10));
  EXPECT_FALSE(director().takeOverTouch(0, successor)) << "Another node has this touch.";
  holder->removeFromParent();
  EXPECT_TRUE(director().takeOverTouch(0, successor));
  // The successor is far from the finger and gets no began, just the rest of the touch. The log
  // has no cancel for "a" either.
  director().touchMove(0, pixel(20, 10));
  director().touchUp(0, pixel(20, 10));
  EXPECT_EQ(takeEventLog(), "a+0 b~0 b-0 ");
}

// A double or triple tap on the button that closes a window must not press what is behind the
// window, nor what the first tap has opened.
TEST_F(Touching, QuickTapsReachOnlyFirstNode) {
  square(*scene, "behind");
  auto& window = square(*scene, "");
  window.setTouchListener({.ended = [&](auto&) { window.removeFromParent(); }});
  EXPECT_EQ(tap(50, 50), "");
  advanceClocks(0.15);
  EXPECT_EQ(tap(50, 55), "");
  advanceClocks(0.15);
  EXPECT_EQ(tap(50, 50), "") << "It may be a triple tap.";
  // Taps that were held back don't start the wait again. This one comes 0.15 after the last of
  // them, but 0.45 after the tap that closed the window, and is let through.
  advanceClocks(0.15);
  EXPECT_EQ(tap(50, 50), "behind+0 behind-0 ");

  // Quick taps on the same node are delivered. What must be stopped is a tap that would reach
  // another one.
  EXPECT_EQ(tap(50, 50), "behind+0 behind-0 ");
  auto& opened = square(*scene, "opened");
  EXPECT_EQ(tap(50, 50), "");
  EXPECT_EQ(tap(90, 50), "opened+0 opened-0 ") << "This is another place.";
  director().touchDown(0, pixel(90, 50));
  opened.removeFromParent();
  director().touchUp(0, pixel(90, 50));
  takeEventLog();
  advanceClocks(0.3);
  director().touchDown(0, pixel(90, 50));
  director().step(0.1);
  EXPECT_EQ(takeEventLog(), "") << "It may still be a tap.";
  // The touch was held back, not dropped: once it has lasted long enough, its start is delivered
  // late, followed by a move.
  director().step(0.3);
  EXPECT_EQ(takeEventLog(), "behind+0 behind~0 ") << "A touch that lasts longer is no double tap.";
  director().touchUp(0, pixel(90, 50));
  takeEventLog();
  auto& list = square(*scene, "list");
  director().touchDown(0, pixel(90, 50));
  director().touchMove(0, pixel(150, 50));
  director().step(0.1);
  EXPECT_EQ(takeEventLog(), "list+0 list~0 ") << "Nor is a swipe. It belongs to its first node.";
  director().touchUp(0, pixel(150, 50));
  list.removeFromParent();
  takeEventLog();

  EXPECT_EQ(tap(50, 50), "behind+0 behind-0 ");
  director().replaceScene(make<Scene>());
  // The new scene is running after this step, so "next" must be added after it.
  director().step(0.1);
  square(*director().getRunningScene(), "next");
  EXPECT_EQ(tap(50, 50), "") << "The double tap began in the previous scene.";
  advanceClocks(0.35);
  EXPECT_EQ(tap(50, 50), "next+0 next-0 ");
}

TEST_F(Touching, TextGoesToTheFieldWithTheFocus) {
  // The signs in this log are : for typed text, < for an edit, / for enter and ! for a lost focus.
  auto focus = [&](Node& node, const char* name) {
    director().giveTextFocus(
        node,
        {.typed =
             [=, this](auto text) { eventLog += textf("%s:%s ", name, std::string(text).c_str()); },
         .editRequested = [=, this](TextEdit) { eventLog += textf("%s< ", name); },
         .enterPressed = [=, this] { eventLog += textf("%s/ ", name); },
         .focusLost = [=, this] { eventLog += textf("%s! ", name); }});
  };
  auto& a = square(*scene, "a");
  auto& b = scene->addChild(make<Node>());
  director().typeText("nobody");
  focus(a, "a");
  director().typeText("x");
  director().editText(TextEdit::Backspace);
  director().handleKey(Key::Enter);
  EXPECT_EQ(takeEventLog(), "a:x a< a/ ");
  // A touch on the focused node itself leaves the focus where it is.
  EXPECT_EQ(tap(10, 10), "a+0 a-0 ");
  EXPECT_EQ(tap(500, 500), "a! ") << "A touch elsewhere must take the focus away.";
  focus(a, "a");
  focus(b, "b");
  EXPECT_EQ(takeEventLog(), "a! ");
  // Removal takes the focus away without a call to focusLost, so no "b! " is logged.
  b.removeFromParent();
  director().typeText("gone");
  EXPECT_EQ(director().focusedField(), nullptr);
  EXPECT_EQ(takeEventLog(), "");
}

}  // namespace
