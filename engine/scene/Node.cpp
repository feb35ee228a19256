/*
 * Keeps a tree of nodes and carries lifecycle, drawing, actions and touches through it. Parents
 * hold references to their children, which point back with a plain pointer, so insertChild() and
 * removeChild() keep both sides in step. To advance a frame, updateTree() collects the nodes with
 * work and runActions() runs them, while visit() draws the tree and passes transform, tint and
 * grey down in the canvas state. Child lists are copied on write and stopped actions are nulled
 * before they are erased, so callbacks may change both during a loop.
 */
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
    uint64_t startFrame = 0;  // the frame in which it was added; its time starts with the next one
    bool hasStarted = false;

    // An action added in frame 7 is first due in frame 8, so it isn't charged for time before it
    // existed. Outside a frame, when the counter is 0, nothing is held back.
    bool isDue() const { return action && (frame == 0 || startFrame != frame); }
  };
  std::vector<Run> actions;
  size_t currentIndex = 0;  // index of the action that is running now
  Run ownUpdate, update;    // called in every frame
  std::vector<std::shared_ptr<void>> keptObjects;
};

std::shared_ptr<Children::List> Children::emptyList() {
  // The static pointer counts as one user, so writable() sees at least two and copies this list
  // before a node changes it.
  static const auto list = std::make_shared<List>();
  return list;
}

Children::List& Children::writable() {
  // A Children object returned by getChildren() shares the list. Copying it here leaves such a
  // snapshot unchanged while somebody walks over it.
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
      isVisible_(other.isVisible_),
      isFlippedX_(other.isFlippedX_),
      isFlippedY_(other.isFlippedY_),
      cascadesOpacity_(other.cascadesOpacity_),
      cascadesColor_(other.cascadesColor_),
      isGrey_(other.isGrey_),
      isTouchEnabled_(other.isTouchEnabled_ && !other.touchListener_) {}

Node::~Node() {
  // Somebody else may still hold a reference to a child, whose parent pointer would otherwise
  // dangle.
  for (auto& child : children_) child->parent_ = nullptr;
}

Ref<Node> Node::copySelf() const { return make<Node>(*this); }

Ref<Node> Node::clone() const {
  auto copy = copySelf();
  const Node& copiedNode = *copy;
  // A derived class that inherits copySelf() yields a copy of a base type. This is logged, and
  // cloning goes on with that copy.
  if (typeid(copiedNode) != typeid(*this))
    logError("%s can't be cloned without a copySelf() of its own", typeid(*this).name());
  for (auto& child : children_) copy->insertChild(child->clone(), child->z_, {});
  copy->onCloned(*this);
  return copy;
}

// --- The tree ---

Node& Node::insertChild(Ref<Node> child, int z, std::string_view name) {
  if (!child) throw ProgramError(textf("the child to add to \"%s\" is null", name_.c_str()));
  // The last two tests prevent cycles: a node can't be added to itself or to one of its own
  // descendants.
  if (child->parent_ || child == this || isInside(*child))
    throw ProgramError(textf("\"%s\" is already in a tree", child->name_.c_str()));
  child->parent_ = this;
  child->z_ = z;
  child->isCleanedUp_ = false;
  if (!name.empty()) child->name_ = name;
  insertByZ(child);
  // A child added to a running tree catches up on the lifecycle steps its parent has already been
  // through. It is in the list by then, so its hooks find it in place.
  if (isRunning_) child->enter();
  if (isEnterFinished_) child->enterFinished();
  return *child;
}

void Node::insertByZ(Ref<Node> child) {
  auto& siblings = children_.writable();
  auto position =
      std::ranges::upper_bound(siblings, child->z_, {}, [](auto& other) { return other->z_; });
  siblings.insert(position, std::move(child));
}

void Node::setLocalZOrder(int z) {
  if (z == std::exchange(z_, z) || !parent_) return;
  // The parent's list may hold the last reference, so this one keeps the node alive between
  // erasing and inserting.
  Ref<Node> self(this);
  std::erase(parent_->children_.writable(), self);
  parent_->insertByZ(self);
}

void Node::removeChild(Node& child, bool cleanup) {
  Ref<Node> self(this), childRef(&child);
  if (child.parent_ != this) return;
  // The hooks run while the child is still linked, so they can reach its parent. They may also
  // remove it, hence the second parent check below.
  child.exit();
  if (cleanup) child.cleanup();
  if (child.parent_ != this) return;  // a hook has already removed it
  child.parent_ = nullptr;
  std::erase(children_.writable(), childRef);
  CallbackScope::keep(childRef);
}

void Node::removeAllChildren() {
  // Walks over a snapshot, because removeChild() changes the real list.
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
    // If this branch lacks the rest of the path, the search goes on with the next sibling of the
    // same name.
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
  if (isRunning_) return;
  Ref<Node> self(this);
  isRunning_ = true;
  isCleanedUp_ = false;
  if (motion_) {
    // Time spent outside the running tree doesn't count: actions and updates resume in the frame
    // after this one.
    motion_->ownUpdate.startFrame = motion_->update.startFrame = frame;
    for (auto& run : motion_->actions) run.startFrame = frame;
  }
  guarded([&] { onEnter(); });
  // The snapshot may hold children that a hook has removed meanwhile, and a hook may even have
  // taken this node out. Both are checked before each child.
  for (auto& child : getChildren())
    if (isRunning_ && child->parent_ == this) child->enter();
}

void Node::enterFinished() {
  if (!isRunning_ || isEnterFinished_) return;
  Ref<Node> self(this);
  isEnterFinished_ = true;
  guarded([&] { onEnterTransitionFinish(); });
  for (auto& child : getChildren())
    if (isEnterFinished_ && child->parent_ == this) child->enterFinished();
}

void Node::exit() {
  if (!isRunning_) return;
  Ref<Node> self(this);
  isRunning_ = isEnterFinished_ = false;
  for (auto& child : getChildren()) child->exit();
  guarded([&] { onExit(); });
}

void Node::cleanup() {
  if (isCleanedUp_) return;
  Ref<Node> self(this);
  // Set before anything else, so that a hook that calls cleanup() again returns at once.
  isCleanedUp_ = true;
  stopAllActions();
  unscheduleUpdate();
  if (motion_) motion_->ownUpdate.action = nullptr;
  for (auto& child : getChildren()) child->cleanup();
  // The list is emptied before the objects are destroyed, so their destructors find no
  // half-cleared list in the node.
  if (motion_) std::exchange(motion_->keptObjects, {});
  guarded([&] { onCleanup(); });
}

// --- Place and shape ---

void Node::setPosition(Vec2 position) {
  position_ = position;
  isTransformOutdated_ = true;
}
void Node::setAnchorPoint(Vec2 anchor) {
  anchor_ = anchor;
  isTransformOutdated_ = true;
}
void Node::setContentSize(Size size) {
  size_ = size;
  isTransformOutdated_ = true;
}
void Node::setScale(float x, float y) {
  scale_ = {x, y};
  isTransformOutdated_ = true;
}
void Node::setRotation(float degrees) {
  rotation_ = degrees;
  isTransformOutdated_ = true;
}
void Node::setFlippedX(bool flipped) {
  isFlippedX_ = flipped;
  isTransformOutdated_ = true;
}
void Node::setFlippedY(bool flipped) {
  isFlippedY_ = flipped;
  isTransformOutdated_ = true;
}

const Affine& Node::toParent() const {
  // The setters only raise the flag. The matrix is computed at the next request and then reused
  // until another setter runs.
  if (!std::exchange(isTransformOutdated_, false)) return toParent_;
  float x = scale_.x, y = scale_.y;
  Vec2 pivot{anchor_.x * size_.width, anchor_.y * size_.height};
  // Mirroring the pivot too keeps the box in place. With width 100, scale 2, anchor 0 and position
  // 200, the pivot becomes 100 and the corner 400, so the content still spans 200 to 400, but
  // reversed.
  if (isFlippedX_ && flipsAll()) x = -x, pivot.x = size_.width - pivot.x;
  if (isFlippedY_ && flipsAll()) y = -y, pivot.y = size_.height - pivot.y;
  Affine transform{x, 0, 0, y};
  if (rotation_ != 0) {
    const auto [cosine, sine] = Vec2::fromAngle(rotation_);
    transform = {x * cosine, -x * sine, y * sine, y * cosine};
  }
  // Chosen so that the pivot lands exactly on position_, whatever the scale and rotation.
  auto corner = position_ - transform.apply(pivot);
  transform.tx = corner.x;
  transform.ty = corner.y;
  return toParent_ = transform;
}

Affine Node::toWorld() const {
  auto transform = toParent();
  for (auto* node = parent_; node; node = node->parent_) transform = node->toParent() * transform;
  return transform;
}

Rect Node::getBoundingBox() const { return toParent().apply(boxOf(*this)); }

Rect Node::getCascadeBoundingBox() const {
  Rect box;
  growBox(box, parent_ ? parent_->toWorld() : Affine{});
  return box;
}

void Node::growBox(Rect& box, const Affine& parentToWorld) const {
  auto nodeToWorld = parentToWorld * toParent();
  if (!size_.empty()) box = box.united(nodeToWorld.apply(boxOf(*this)));
  // Children of a clipping node can't show outside its box, so they don't enlarge the result.
  if (isClipping()) return;
  for (auto& child : children_)
    if (child->isVisible_) child->growBox(box, nodeToWorld);
}

// --- Look ---

bool Node::isShown() const {
  for (auto* node = this; node; node = node->parent_)
    if (!node->isVisible_) return false;
  return true;
}

void Node::setOpacity(int opacity) { color_.a = uint8_t(std::clamp(opacity, 0, 255)); }

void Node::setColor(Color color) { color_ = {color.r, color.g, color.b, color_.a}; }

void Node::visit(Canvas& canvas) {
  if (!isVisible_) return;
  auto previousState = canvas.state;
  canvas.state.transform = previousState.transform * toParent();
  canvas.state.tint = previousState.tint * color_;
  canvas.state.grey = previousState.grey || isGrey_;
  // At zero alpha the whole branch is skipped, unless the children don't inherit opacity and may
  // still be visible.
  if (canvas.state.tint.a > 0 || !cascadesOpacity_) {
    const bool isClipped = isClipping();
    if (isClipped) canvas.pushClip(boxOf(*this));
    drawTree(canvas);
    if (isClipped) canvas.popClip();
  }
  canvas.state = previousState;
}

void Node::drawTree(Canvas& canvas) {
  const Color tint = canvas.state.tint;
  Color childTint = tint;
  // The tint already contains the ancestors' opacity, so switching off the cascade drops theirs
  // for the children as well.
  if (!cascadesOpacity_) childTint.a = 255;
  if (!cascadesColor_) childTint = {255, 255, 255, childTint.a};

  const auto visitChild = [&](Node& child) {
    if (showsChild(child)) child.visit(canvas);
  };
  // One iterator serves both loops because the list is sorted by z: children at -1, 0 and 3 are
  // drawn as -1, own content, 0, 3. There is no snapshot here, so drawing code must not add or
  // remove children.
  auto child = children_.begin();
  canvas.state.tint = childTint;
  for (; child != children_.end() && (*child)->z_ < 0; ++child) visitChild(**child);
  canvas.state.tint = tint;
  draw(canvas);
  canvas.state.tint = childTint;
  for (; child != children_.end(); ++child) visitChild(**child);
  canvas.state.tint = tint;
}

std::string Node::describeSelf() const { return {}; }

// --- Actions ---

Node::Motion& Node::motion() {
  if (!motion_) motion_ = std::make_unique<Motion>();
  return *motion_;
}

void Node::keepShared(std::shared_ptr<void> object) {
  motion().keptObjects.push_back(std::move(object));
}

Ref<Action> Node::runAction(Ref<Action> action, int tag) {
  if (const Node* other = action->runner.get();
      other && other != this && other->isRunningAction(*action))
    throw ProgramError(textf("\"%s\" can't run an action that is still running on \"%s\"",
                             name_.c_str(), other->name_.c_str()));
  if (tag) action->tag = tag;
  // Running an action again on the same node restarts it: the old entry is nulled and the new one
  // calls start() again. A tag of 0 keeps the action's own tag.
  stopAction(*action);
  action->runner = this;
  motion().actions.push_back({action, frame});
  return action;
}

void Node::stopAction(const Action& action) {
  if (!motion_) return;
  // Entries are only nulled, since runActions() may be in the middle of this vector and relies on
  // its indexes.
  for (auto& run : motion_->actions)
    if (run.action == &action) run.action = nullptr;
}

bool Node::isRunningAction(const Action& action) const {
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

// Meant to be called from within an action that runActions() is advancing. An action restarted
// meanwhile has a new entry at the end, so its old one is null and the answer is false.
bool Node::isActing() const { return isRunning_ && motion_->actions[motion_->currentIndex].action; }

Ref<Action> Node::schedule(std::function<void()> callback, double interval) {
  // The wait comes first, so the first call happens after one interval, not at once.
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
  std::vector<Weak<Node>> activeNodes;
  listActive(activeNodes);
  // The weak references turn null for nodes that were destroyed by an earlier node's callbacks.
  for (auto& node : activeNodes)
    if (node && node->isRunning_) node->runActions(seconds);
}

void Node::listActive(std::vector<Weak<Node>>& activeNodes) {
  if (motion_ && (motion_->ownUpdate.action || motion_->update.action || !motion_->actions.empty()))
    activeNodes.push_back(this);
  for (auto& child : children_) child->listActive(activeNodes);
}

void Node::runActions(double seconds) {
  Ref<Node> self(this);
  auto& actions = motion_->actions;
  // A reference to the member, so isActing() sees the loop's current index.
  auto& i = motion_->currentIndex = 0;
  // The count is fixed beforehand, so actions added by callbacks wait for a later pass.
  for (size_t count = actions.size(); i < count && isRunning_; ++i) {
    // This reference keeps the action alive if it stops itself while it runs.
    auto action = actions[i].action;
    if (!actions[i].isDue()) continue;
    double remaining = 0;
    guarded([&] {
      if (!std::exchange(actions[i].hasStarted, true)) action->start(*this);
      remaining = action->advance(*this, seconds);
    });
    // A negative result means the action goes on. If start() or advance() throws, the value is
    // still 0 and the action ends.
    if (remaining >= 0) actions[i].action = nullptr;
  }
  std::erase_if(actions, [](auto& run) { return !run.action; });
  for (const auto* run : {&motion_->ownUpdate, &motion_->update})
    if (const auto runCopy = *run; runCopy.isDue() && isRunning_)
      runCopy.action->advance(*this, seconds);
}

// --- Touches. A listener may replace itself, so a copy of it is called. ---

void Node::setTouchListener(TouchListener listener) {
  touchListener_ = std::make_unique<TouchListener>(std::move(listener));
  isTouchEnabled_ = true;
}

bool Node::isTouchInside(Vec2 world) const {
  // The point is taken into the node's own space, so a rotated box is tested exactly. A node
  // without a size uses an upright box in world coordinates instead.
  if (!size_.empty()) return boxOf(*this).contains(convertToNodeSpace(world));
  auto box = getCascadeBoundingBox();
  return !box.empty() && box.contains(world);
}

TouchClaim Node::touchBegan(const Touch& touch) {
  auto began = touchListener_ ? touchListener_->began : nullptr;
  // Without a function for the start of a touch, the node claims it.
  return began ? began(touch) : TouchClaim::Yes;
}
void Node::touchMoved(const Touch& touch) {
  if (auto moved = touchListener_ ? touchListener_->moved : nullptr) moved(touch);
}
void Node::touchEnded(const Touch& touch) {
  if (auto ended = touchListener_ ? touchListener_->ended : nullptr) ended(touch);
}
void Node::touchCancelled(const Touch& touch) {
  if (auto cancelled = touchListener_ ? touchListener_->cancelled : nullptr) cancelled(touch);
}
