#include "engine/scene/Node.h"

#include <cmath>
#include <typeinfo>

#include "engine/action/Actions.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/draw/Canvas.h"

namespace {

// Runs the function of scheduleUpdate(). If it throws, it is called again in the next frame.
class EachFrame : public Action {
 public:
  explicit EachFrame(std::function<void(double)> update) : update_(std::move(update)) {}
  void start(Node&) override {}
  double advance(Node&, double seconds) override {
    guarded([&] { update_(seconds); });
    return kRunning;
  }

 private:
  std::function<void(double)> update_;
};

}  // namespace

// The actions and updates of a node. A stopped action becomes null, until move() removes it.
struct Node::Motion {
  struct Run {
    Ref<Action> action;
    uint64_t since = 0;  // the frame in which it was added; its time starts with the next one
    bool started = false;

    bool due() const { return action && (frame == 0 || since != frame); }
  };
  std::vector<Run> actions;
  size_t turn = 0;        // index of the action that is running now
  Run ownUpdate, update;  // called in every frame
  std::vector<std::shared_ptr<void>> kept;
};

std::shared_ptr<Children::List> Children::none() {
  static const auto list = std::make_shared<List>();
  return list;
}

Children::List& Children::writable() {
  if (list_.use_count() > 1) list_ = std::make_shared<List>(*list_);
  return *list_;
}

Node::Node() = default;

Node::Node(const Node& other)
    : Object(other),
      name_(other.name_),
      position_(other.position_),
      anchor_(other.anchor_),
      scale_(other.scale_),
      size_(other.size_),
      rotation_(other.rotation_),
      z_(other.z_),
      tag_(other.tag_),
      color_(other.color_),
      visible_(other.visible_),
      flippedX_(other.flippedX_),
      flippedY_(other.flippedY_),
      cascadeOpacity_(other.cascadeOpacity_),
      cascadeColor_(other.cascadeColor_),
      grey_(other.grey_),
      touchEnabled_(other.touchEnabled_ && !other.touch_) {}

Node::~Node() {
  for (auto& child : children_) child->parent_ = nullptr;
}

Ref<Node> Node::copySelf() const { return make<Node>(*this); }

Ref<Node> Node::clone() const {
  auto copy = copySelf();
  const Node& made = *copy;
  if (typeid(made) != typeid(*this))
    logError("%s can't be cloned without a copySelf() of its own", typeid(*this).name());
  for (auto& child : children_) copy->insertChild(child->clone(), child->z_, {});
  copy->onCloned(*this);
  return copy;
}

// --- The tree ---

Node& Node::insertChild(Ref<Node> child, int z, std::string_view name) {
  if (!child) throw ProgramError(textf("the child to add to \"%s\" is null", name_.c_str()));
  if (child->parent_ || child == this || isInside(*child))
    throw ProgramError(textf("\"%s\" is already in a tree", child->name_.c_str()));
  child->parent_ = this;
  child->z_ = z;
  child->cleaned_ = false;
  if (!name.empty()) child->name_ = name;
  placeByZ(child);
  if (running_) child->enter();
  if (finished_) child->enterFinished();
  return *child;
}

void Node::placeByZ(Ref<Node> child) {
  auto& list = children_.writable();
  auto above = std::ranges::upper_bound(list, child->z_, {}, [](auto& other) { return other->z_; });
  list.insert(above, std::move(child));
}

void Node::setLocalZOrder(int z) {
  if (z == std::exchange(z_, z) || !parent_) return;
  Ref<Node> self(this);
  std::erase(parent_->children_.writable(), self);
  parent_->placeByZ(self);
}

void Node::removeChild(Node& child, bool cleanup) {
  Ref<Node> self(this), leaving(&child);
  if (child.parent_ != this) return;
  child.exit();
  if (cleanup) child.cleanup();
  if (child.parent_ != this) return;  // a hook has already removed it
  child.parent_ = nullptr;
  std::erase(children_.writable(), leaving);
  CallbackScope::keep(leaving);
}

void Node::removeAllChildren() {
  for (auto& child : getChildren()) removeChild(*child);
}

void Node::removeFromParent(bool cleanup) {
  if (parent_) parent_->removeChild(*this, cleanup);
}

Node* Node::findChild(std::string_view path) const {
  auto slash = path.find('/');
  for (auto& child : children_) {
    if (child->name_ != path.substr(0, slash)) continue;
    if (slash == path.npos) return child.get();
    if (auto* found = child->findChild(path.substr(slash + 1))) return found;
  }
  return nullptr;
}

Node* Node::getChildByTag(int tag) const {
  for (auto& child : children_)
    if (child->tag_ == tag) return child.get();
  return nullptr;
}

ProgramError Node::missingChild(std::string_view path) const {
  return ProgramError(
      textf("\"%s\" has no such child: %.*s", name_.c_str(), int(path.size()), path.data()));
}

bool Node::isInside(const Node& ancestor) const {
  for (auto* node = parent_; node; node = node->parent_)
    if (node == &ancestor) return true;
  return false;
}

// --- Lifecycle. The hooks may change the tree, even in loops over getChildren(). ---

void Node::enter() {
  if (running_) return;
  Ref<Node> self(this);
  running_ = true;
  cleaned_ = false;
  if (motion_) {
    motion_->ownUpdate.since = motion_->update.since = frame;
    for (auto& run : motion_->actions) run.since = frame;
  }
  guarded([&] { onEnter(); });
  for (auto& child : getChildren())
    if (running_ && child->parent_ == this) child->enter();
}

void Node::enterFinished() {
  if (!running_ || finished_) return;
  Ref<Node> self(this);
  finished_ = true;
  guarded([&] { onEnterTransitionFinish(); });
  for (auto& child : getChildren())
    if (finished_ && child->parent_ == this) child->enterFinished();
}

void Node::exit() {
  if (!running_) return;
  Ref<Node> self(this);
  running_ = finished_ = false;
  for (auto& child : getChildren()) child->exit();
  guarded([&] { onExit(); });
}

void Node::cleanup() {
  if (cleaned_) return;
  Ref<Node> self(this);
  cleaned_ = true;
  stopAllActions();
  unscheduleUpdate();
  if (motion_) motion_->ownUpdate.action = nullptr;
  for (auto& child : getChildren()) child->cleanup();
  if (motion_) std::exchange(motion_->kept, {});
  guarded([&] { onCleanup(); });
}

// --- Place and shape ---

void Node::setPosition(Vec2 position) {
  position_ = position;
  moved_ = true;
}
void Node::setAnchorPoint(Vec2 anchor) {
  anchor_ = anchor;
  moved_ = true;
}
void Node::setContentSize(Size size) {
  size_ = size;
  moved_ = true;
}
void Node::setScale(float x, float y) {
  scale_ = {x, y};
  moved_ = true;
}
void Node::setRotation(float degrees) {
  rotation_ = degrees;
  moved_ = true;
}
void Node::setFlippedX(bool flipped) {
  flippedX_ = flipped;
  moved_ = true;
}
void Node::setFlippedY(bool flipped) {
  flippedY_ = flipped;
  moved_ = true;
}

const Affine& Node::toParent() const {
  if (!std::exchange(moved_, false)) return toParent_;
  float x = scale_.x, y = scale_.y;
  Vec2 pivot{anchor_.x * size_.width, anchor_.y * size_.height};
  if (flippedX_ && flipsAll()) x = -x, pivot.x = size_.width - pivot.x;
  if (flippedY_ && flipsAll()) y = -y, pivot.y = size_.height - pivot.y;
  Affine map{x, 0, 0, y};
  if (rotation_ != 0) {
    const auto [cosine, sine] = Vec2::fromAngle(rotation_);
    map = {x * cosine, -x * sine, y * sine, y * cosine};
  }
  auto corner = position_ - map.apply(pivot);
  map.tx = corner.x;
  map.ty = corner.y;
  return toParent_ = map;
}

Affine Node::toWorld() const {
  auto map = toParent();
  for (auto* node = parent_; node; node = node->parent_) map = node->toParent() * map;
  return map;
}

Rect Node::getBoundingBox() const { return toParent().apply(boxOf(*this)); }

Rect Node::getCascadeBoundingBox() const {
  Rect box;
  growBox(box, parent_ ? parent_->toWorld() : Affine{});
  return box;
}

void Node::growBox(Rect& box, const Affine& parentToWorld) const {
  auto map = parentToWorld * toParent();
  if (!size_.empty()) box = box.united(map.apply(boxOf(*this)));
  if (isClipping()) return;
  for (auto& child : children_)
    if (child->visible_) child->growBox(box, map);
}

// --- Look ---

bool Node::isShown() const {
  for (auto* node = this; node; node = node->parent_)
    if (!node->visible_) return false;
  return true;
}

void Node::setOpacity(int opacity) { color_.a = uint8_t(std::clamp(opacity, 0, 255)); }

void Node::setColor(Color color) { color_ = {color.r, color.g, color.b, color_.a}; }

void Node::visit(Canvas& canvas) {
  if (!visible_) return;
  auto before = canvas.state;
  canvas.state.transform = before.transform * toParent();
  canvas.state.tint = before.tint * color_;
  canvas.state.grey = before.grey || grey_;
  if (canvas.state.tint.a > 0 || !cascadeOpacity_) {
    const bool clips = isClipping();
    if (clips) canvas.pushClip(boxOf(*this));
    drawTree(canvas);
    if (clips) canvas.popClip();
  }
  canvas.state = before;
}

void Node::drawTree(Canvas& canvas) {
  const Color tint = canvas.state.tint;
  Color childTint = tint;
  if (!cascadeOpacity_) childTint.a = 255;
  if (!cascadeColor_) childTint = {255, 255, 255, childTint.a};

  const auto show = [&](Node& child) {
    if (showsChild(child)) child.visit(canvas);
  };
  auto child = children_.begin();
  canvas.state.tint = childTint;
  for (; child != children_.end() && (*child)->z_ < 0; ++child) show(**child);
  canvas.state.tint = tint;
  draw(canvas);
  canvas.state.tint = childTint;
  for (; child != children_.end(); ++child) show(**child);
  canvas.state.tint = tint;
}

std::string Node::describeSelf() const { return {}; }

// --- Actions ---

Node::Motion& Node::motion() {
  if (!motion_) motion_ = std::make_unique<Motion>();
  return *motion_;
}

void Node::keepShared(std::shared_ptr<void> thing) { motion().kept.push_back(std::move(thing)); }

Ref<Action> Node::runAction(Ref<Action> action, int tag) {
  if (const Node* other = action->runner.get(); other && other != this && other->runs(*action))
    throw ProgramError(textf("\"%s\" can't run an action that is still running on \"%s\"",
                             name_.c_str(), other->name_.c_str()));
  if (tag) action->tag = tag;
  stopAction(*action);
  action->runner = this;
  motion().actions.push_back({action, frame});
  return action;
}

void Node::stopAction(const Action& action) {
  if (!motion_) return;
  for (auto& run : motion_->actions)
    if (run.action == &action) run.action = nullptr;
}

bool Node::runs(const Action& action) const {
  return motion_ &&
         std::ranges::any_of(motion_->actions, [&](auto& run) { return run.action == &action; });
}

void Node::stopActionByTag(int tag) {
  while (auto* action = getActionByTag(tag)) stopAction(*action);
}

Action* Node::getActionByTag(int tag) const {
  if (motion_)
    for (auto& run : motion_->actions)
      if (run.action && run.action->tag == tag) return run.action.get();
  return nullptr;
}

void Node::stopAllActions() {
  if (motion_)
    for (auto& run : motion_->actions) run.action = nullptr;
}

size_t Node::actionCount() const {
  if (!motion_) return 0;
  return std::ranges::count_if(motion_->actions, [](auto& run) { return bool(run.action); });
}

bool Node::isActing() const { return running_ && motion_->actions[motion_->turn].action; }

Ref<Action> Node::schedule(std::function<void()> callback, double interval) {
  return runAction(repeatForever(sequence(wait(interval), call(std::move(callback)))));
}

Ref<Action> Node::performWithDelay(std::function<void()> callback, double delay) {
  return runAction(sequence(wait(delay), call(std::move(callback))));
}

void Node::scheduleUpdate(std::function<void(double)> update) {
  motion().update = {make<EachFrame>(std::move(update)), frame};
}

void Node::scheduleOwnUpdate(std::function<void(double)> update) {
  motion().ownUpdate = {make<EachFrame>(std::move(update)), frame};
}

void Node::unscheduleUpdate() {
  if (motion_) motion_->update.action = nullptr;
}

// First lists the nodes that have something to do, then runs them. So each of them runs once,
// whatever the others change in the tree. A node that has left the scene is skipped.
void Node::updateTree(double seconds) {
  std::vector<Weak<Node>> moving;
  listMoving(moving);
  for (auto& node : moving)
    if (node && node->running_) node->move(seconds);
}

void Node::listMoving(std::vector<Weak<Node>>& moving) {
  if (motion_ && (motion_->ownUpdate.action || motion_->update.action || !motion_->actions.empty()))
    moving.push_back(this);
  for (auto& child : children_) child->listMoving(moving);
}

void Node::move(double seconds) {
  Ref<Node> self(this);
  auto& actions = motion_->actions;
  auto& i = motion_->turn = 0;
  for (size_t count = actions.size(); i < count && running_; ++i) {
    auto action = actions[i].action;
    if (!actions[i].due()) continue;
    double left = 0;
    guarded([&] {
      if (!std::exchange(actions[i].started, true)) action->start(*this);
      left = action->advance(*this, seconds);
    });
    if (left >= 0) actions[i].action = nullptr;
  }
  std::erase_if(actions, [](auto& run) { return !run.action; });
  for (const auto* run : {&motion_->ownUpdate, &motion_->update})
    if (const auto now = *run; now.due() && running_) now.action->advance(*this, seconds);
}

// --- Touches. A listener may replace itself, so a copy of it is called. ---

void Node::setTouchListener(TouchListener listener) {
  touch_ = std::make_unique<TouchListener>(std::move(listener));
  touchEnabled_ = true;
}

bool Node::isTouchInside(Vec2 world) const {
  if (!size_.empty()) return boxOf(*this).contains(convertToNodeSpace(world));
  auto around = getCascadeBoundingBox();
  return !around.empty() && around.contains(world);
}

TouchClaim Node::touchBegan(const Touch& touch) {
  auto began = touch_ ? touch_->began : nullptr;
  return began ? began(touch) : TouchClaim::Yes;
}
void Node::touchMoved(const Touch& touch) {
  if (auto moved = touch_ ? touch_->moved : nullptr) moved(touch);
}
void Node::touchEnded(const Touch& touch) {
  if (auto ended = touch_ ? touch_->ended : nullptr) ended(touch);
}
void Node::touchCancelled(const Touch& touch) {
  if (auto cancelled = touch_ ? touch_->cancelled : nullptr) cancelled(touch);
}
