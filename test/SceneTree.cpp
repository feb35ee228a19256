/*
 * Checks the tree of nodes and the way it is drawn. The first tests add, move and remove nodes,
 * also from inside notifications, loops and input callbacks, and compare the event log with the
 * expected order. The others draw nodes that log their tint, or compare converted positions,
 * bounding boxes and clones with worked values. Taking the log empties it, so each comparison
 * covers just what happened since the one before.
 */
#include "engine/core/Scheduler.h"
#include "engine/core/Text.h"
#include "engine/draw/Canvas.h"
#include "test/SceneFixture.h"

namespace {

using Person = LoggingNode<Node>;

class SceneTree : public SceneFixture {
 protected:
  Ref<Person> person(std::string_view name) { return make<Person>(eventLog, name); }
};

TEST_F(SceneTree, NodesAreNotifiedWhenTheyEnterAndLeave) {
  auto parent = person("p"), child = person("c"), late = person("l");
  parent->addChild(child);
  EXPECT_EQ(takeEventLog(), "") << "Nothing may be called outside of the running scene.";
  scene->addChild(parent);
  // Parents enter before their children, and the ! events follow once the whole branch has
  // entered.
  EXPECT_EQ(takeEventLog(), "p+ c+ p! c! ");
  parent->addChild(late);
  EXPECT_EQ(takeEventLog(), "l+ l! ");
  parent->removeFromParent(false);
  // Leaving goes the other way, children before their parent, and false leaves out the cleanup, so
  // no x appears.
  EXPECT_EQ(takeEventLog(), "c- l- p- ");
  scene->addChild(parent);
  EXPECT_EQ(takeEventLog(), "p+ c+ l+ p! c! l! ");
  scene->removeAllChildren();
  EXPECT_EQ(takeEventLog(), "c- l- p- cx lx px ");
  parent->removeChild(*child);
  EXPECT_EQ(takeEventLog(), "") << "A node must be cleaned up only once.";
}

TEST_F(SceneTree, NotifiedNodesMayChangeTheTree) {
  auto parent = person("p"), child = person("c"), guest = person("g");
  parent->addChild(child);
  parent->onEntering = [&] { parent->addChild(guest); };
  child->onEntering = [&] { child->removeFromParent(); };
  scene->addChild(parent);
  // p adds g while it enters, so g enters before c has its turn. c removes itself while entering:
  // it leaves, is cleaned up and gets no ! event.
  EXPECT_EQ(takeEventLog(), "p+ g+ c+ c- cx p! g! ");
  // Here p is removed from inside the exit of g, and still both must leave and be cleaned up
  // exactly once.
  guest->onExiting = [&] { parent->removeFromParent(); };
  guest->removeFromParent();
  EXPECT_EQ(takeEventLog(), "g- p- gx px ");
  EXPECT_EQ(parent->getParent(), nullptr);
  EXPECT_TRUE(scene->getChildren().empty());
}

TEST_F(SceneTree, TreeMayChangeDuringIteration) {
  for (auto name : {"a", "b", "c"}) scene->addChild(make<Node>(), 0, name);
  // The loop must see the children as they were at its start: c is visited last although its z
  // order moves it to the front, and d, added on the way, isn't visited.
  for (auto& child : scene->getChildren()) {
    eventLog += child->getName();
    scene->findChild("c")->setLocalZOrder(-1);
    if (child->getName() == "b") scene->addChild(make<Node>(), 0, "d");
    child->removeFromParent();
    if (child->getName() == "a") scene->child("b").setLocalZOrder(1);
  }
  EXPECT_EQ(takeEventLog(), "abc");
  EXPECT_EQ(scene->getChildren().front()->getName(), "d");
  EXPECT_EQ(scene->getChildren().size(), 1u);
}

// A screen that closes itself still uses its members. The sanitizers report it if they are deleted.
TEST_F(SceneTree, NodeMayRemoveItselfInItsCallback) {
  class Screen : public Node {
   public:
    explicit Screen(std::string& log) : log_(log) {}
    void close() {
      // From here on the scene no longer holds the screen; whoever runs the callback must keep it
      // alive until close() returns.
      removeFromParent();
      text_ += "closed ";
      log_ += text_;
    }

   private:
    std::string text_ = "a text too long for the object itself, ", &log_;
  };
  // Gives out a plain pointer, since a Ref would keep the screen alive and hide a deletion that
  // comes too early.
  auto open = [&] { return &scene->addChild(make<Screen>(eventLog)); };
  auto closed = [&](const char* how) {
    EXPECT_EQ(takeEventLog(), "a text too long for the object itself, closed ") << how;
    EXPECT_TRUE(scene->getChildren().empty()) << how;
  };

  auto* screen = open();
  scheduler().every(screen, 0.1, [=] { screen->close(); });
  // More steps than one call needs: a timer that outlived its screen would run close() again.
  step(3);
  closed("timer");

  screen = open();
  screen->scheduleUpdate([=](double) { screen->close(); });
  step(3);
  closed("update");

  screen = open();
  auto& button = screen->addChild(make<Node>());
  button.setContentSize({50, 50});
  button.setTouchListener({.ended = [=](auto&) { screen->close(); }});
  // Touches count y from the top and nodes from the bottom. With a height of 720 this is the point
  // (10, 10), inside the button.
  director().touchDown(0, {10, 710});
  director().touchUp(0, {10, 710});
  closed("touch");

  screen = open();
  director().addKeyListener(*screen, [=](Key) { screen->close(); });
  director().handleKey(Key::Back);
  director().handleKey(Key::Back);
  closed("key");

  screen = open();
  director().onBackground.connect(screen, [=] { screen->close(); });
  director().enterBackground();
  director().enterForeground();
  director().enterBackground();
  closed("signal");
}

TEST_F(SceneTree, ExceptionsInCallbacksAreReported) {
  auto broken = [] { throw std::runtime_error("broken"); };
  auto node = person("n");
  node->onEntering = broken;
  scene->addChild(node);
  node->scheduleUpdate([&](double) { broken(); });
  node->setTouchListener(
      {.began = [&](auto&) -> TouchClaim { throw std::runtime_error("broken"); }});
  node->setContentSize({9, 9});
  step(2);
  director().touchDown(0, {1, 719});
  EXPECT_TRUE(node->isRunning());
  // Entering, two updates and the touch give four reports, and four separators split the text into
  // five parts.
  EXPECT_EQ(split(takeErrors(), "broken").size(), 5u);

  // Mistakes of the caller are thrown instead: a path that leads nowhere, a node that already has
  // a parent, an empty Ref, and a scene put below its own child.
  EXPECT_THROW(node->child("a/b"), ProgramError);
  EXPECT_THROW(scene->addChild(node), ProgramError);
  EXPECT_THROW(node->addChild(Ref<Node>()), ProgramError);
  EXPECT_THROW(node->addChild(scene), ProgramError);
}

TEST_F(SceneTree, FindsByPathNameAndTag) {
  auto& panel = scene->addChild(make<Node>(), 0, "panel");
  scene->addChild(make<Node>(), 0, "panel").addChild(make<Node>(), 0, "gold").setTag(7);
  EXPECT_EQ(&scene->child("panel"), &panel);
  EXPECT_EQ(scene->findChild("gold"), nullptr) << "direct children only";
  EXPECT_EQ(scene->child("panel/gold").getParent()->getChildByTag(7),
            scene->findChild("panel/gold"));
  EXPECT_EQ(scene->findChild("panel/"), nullptr);
}

// --- Appearance ---

// Logs when it is drawn, and with which tint.
class Painted : public Node {
 public:
  Painted(std::string& log, std::string_view name) : log_(log) { setName(name); }

 protected:
  void draw(Canvas& canvas) override {
    auto [r, g, b, a] = canvas.state.tint;
    log_ += textf("%s %d,%d,%d,%d%s  ", getName().c_str(), r, g, b, a,
                  canvas.state.isGrey ? " grey" : "");
  }

 private:
  std::string& log_;
};

class SceneLook : public SceneFixture {
 protected:
  Node& add(Node& parent, std::string_view name, int z = 0) {
    return parent.addChild(make<Painted>(eventLog, name), z);
  }
  std::string drawn() {
    scene->visit(*engine.canvas);
    return takeEventLog();
  }
  std::string order() {
    std::string names;
    // Entries end with two spaces, as they have single ones inside. The empty part after the last
    // entry adds nothing.
    for (auto& part : split(drawn(), "  ")) names += part.substr(0, part.find(' '));
    return names;
  }
};

TEST_F(SceneLook, DrawsByZThenByAge) {
  auto& p = add(*scene, "p");
  auto& a = add(p, "a", 1);
  add(p, "b"), add(p, "c", -1), add(p, "d", 1), add(p, "e", -2), add(p, "f");
  // Children below 0 come before their parent: e (-2), c (-1), p, then b and f at 0 by age, then a
  // and d at 1.
  EXPECT_EQ(order(), "ecpbfad");
  a.setLocalZOrder(0);
  EXPECT_EQ(order(), "ecpbfad") << "A node that gets another z order must be drawn last in it.";
  a.setLocalZOrder(-1);
  EXPECT_EQ(order(), "ecapbfd");
  p.child("b").setVisible(false);
  EXPECT_EQ(order(), "ecapfd");
}

TEST_F(SceneLook, ChildrenInheritColourAndOpacity) {
  auto& parent = add(*scene, "p");
  add(add(parent, "c"), "g");
  auto& child = parent.child("c");
  parent.setColor({255, 0, 255});
  parent.setOpacity(128);
  child.setOpacity(128);
  // 128 * 128 / 255 is about 64. g has full opacity of its own and so takes over that of c.
  EXPECT_EQ(drawn(), "p 255,0,255,128  c 255,0,255,64  g 255,0,255,64  ");
  parent.setCascadeColor(false);
  EXPECT_EQ(drawn(), "p 255,0,255,128  c 255,255,255,64  g 255,255,255,64  ");
  parent.setCascadeOpacity(false);
  child.setGrey(true);
  EXPECT_EQ(drawn(), "p 255,0,255,128  c 255,255,255,128 grey  g 255,255,255,128 grey  ");
  // Limited to 255, where a wrapped byte would give 44.
  parent.setOpacity(300);
  EXPECT_EQ(parent.getOpacity(), 255);
  EXPECT_EQ(parent.getColor(), (Color{255, 0, 255, 255}));
}

TEST_F(SceneLook, PositionsAreConvertedWithAllTransforms) {
  struct {
    const char* what;
    std::function<void(Node&)> set;
    Vec2 corner, top;  // where (0, 0) and (100, 50) of the content are in the world
  } cases[] = {
      {"as it is", [](Node&) {}, {200, 100}, {300, 150}},
      {"anchored", [](Node& n) { n.setAnchorPoint({0.5f, 1}); }, {150, 50}, {250, 100}},
      {"scaled", [](Node& n) { n.setScale(2, 3); }, {200, 100}, {400, 250}},
      {"turned clockwise", [](Node& n) { n.setRotation(90); }, {200, 100}, {250, 0}},
      {"flipped in its box", [](Node& n) { n.setFlippedX(true); }, {300, 100}, {200, 150}},
      {"flipped, anchored and turned",
       [](Node& n) { n.setAnchorPoint({1, 0}), n.setFlippedY(true), n.setRotation(450); },
       {250, 200},
       {200, 100}},
  };
  // In the last row, flipping moves (0, 0) to (0, 50), the anchor shifts it to (-100, 50), and 450
  // degrees, a quarter turn clockwise, takes it to (50, 100). Added to (200, 100) this is (250,
  // 200).
  for (auto& [what, set, corner, top] : cases) {
    auto& outer = scene->addChild(make<Node>());
    outer.setPosition(100, 0);
    outer.setScale(2);
    auto& inner = outer.addChild(make<Node>());
    inner.setContentSize({100, 50});
    inner.setPosition(50, 50);
    // Only these last values count: the origin of inner is at (150 + 50, 50 + 50) = (200, 100).
    outer.setScale(1);
    outer.setPosition(150, 50);
    set(inner);
    EXPECT_LT(inner.convertToWorldSpace({0, 0}).distance(corner), 0.01f) << what;
    EXPECT_LT(inner.convertToWorldSpace({100, 50}).distance(top), 0.01f) << what;
    EXPECT_LT(inner.convertToNodeSpace(top).distance({100, 50}), 0.01f) << what;
  }
}

TEST_F(SceneLook, BoundingBoxContainsVisibleChildren) {
  auto& group = scene->addChild(make<Node>());
  group.setPosition(10, 0);
  EXPECT_TRUE(group.getCascadeBoundingBox().empty());
  for (float x : {100, 300, 500}) {
    auto& child = group.addChild(make<Node>());
    child.setContentSize({20, 20});
    child.setPosition(x, 0);
    child.setVisible(x < 500);
  }
  // The visible children reach from 10 + 100 to 10 + 300 + 20, so the width is 220; the one at 500
  // is hidden.
  EXPECT_EQ(group.getCascadeBoundingBox(), (Rect{110, 0, 220, 20}));
  EXPECT_EQ(group.getBoundingBox().size(), Size());
}

TEST_F(SceneLook, CopyHasAppearanceButNoListeners) {
  class Holder : public Node {  // refers to one of its children
   public:
    explicit Holder(bool filled = true) {
      if (filled) part = Ref(&addChild(make<Node>(), 0, "part"));
    }
    Ref<Node> part;

   protected:
    // The copied part still refers to the child of the original until onCloned() replaces it with
    // the child of the copy.
    Ref<Node> copySelf() const override { return make<Holder>(*this); }
    void onCloned(const Node& original) override { part = copyOfChild(part, original); }
  };
  auto row = make<Node>();
  row->setContentSize({300, 40});
  row->setTouchListener({});
  row->setOpacity(99);
  auto& holder = row->addChild(make<Holder>(), 3, "holder");
  holder.setPosition(5, 6);
  holder.scheduleUpdate([](double) { ADD_FAILURE() << "a copy has no updates"; });

  auto copy = row->clone();
  auto& holderCopy = copy->child<Holder>("holder");
  EXPECT_EQ(copy->getContentSize(), row->getContentSize());
  EXPECT_EQ(copy->getOpacity(), 99);
  EXPECT_FALSE(copy->isTouchEnabled()) << "Only the listener had enabled touches.";
  EXPECT_EQ(holderCopy.getPosition(), Vec2(5, 6));
  EXPECT_EQ(holderCopy.getLocalZOrder(), 3);
  EXPECT_EQ(holderCopy.part.get(), &holderCopy.child("part"));
  EXPECT_NE(holderCopy.part, holder.part);
  scene->addChild(copy);
  step();

  scene->addChild(make<Painted>(eventLog, "p")).clone();
  EXPECT_NE(takeErrors().find("can't be cloned"), std::string::npos);
}

}  // namespace
