/*
 * Keeps the node tree, places and draws it, and runs each node's actions. A child is entered,
 * exited and cleaned up along with its parent, and hooks may change the tree meanwhile, so the
 * lifecycle methods hold references and walk copies of the child list. Each frame updateTree()
 * gathers the nodes with actions or updates and calls runActions() on them; stopped actions only
 * become null until that pass erases them. visit() multiplies transform and tint down the tree and
 * hands over to drawTree(), which relies on the children being sorted by z.
 */
#include "engine/node/Node.h"

#include <cmath>
#include <typeinfo>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/draw/Canvas.h"
#include "engine/node/Actions.h"

namespace {

// Runs the function of scheduleUpdate(). If it throws, it is called again in the next frame.
class UpdateAction : public Action {
 public:
  explicit UpdateAction(std::function<void(double)> update) : update_(std::move(update)) {}
  void start(Node&) override {}
  double advance(Node&, double seconds) override {
    // runActions() calls updates outside its own error handling, so an exception has to be caught
    // here or it would leave the frame loop.
    runAndReportErrors([&] { update_(seconds); });
    return kNotFinished;
  }

 private:
  std::function<void(double)> update_;
};

}  // namespace

// The actions and updates of a node. A stopped action becomes null, until runActions()
// removes it.
struct Node::ActionData {
  struct RunningAction {
    Ref<Action> action;
    uint64_t addedInFrame = 0;  // its time starts with the next frame
    bool hasStarted = false;

    // An action added in frame 7 is not due in frame 7 but is in frame 8. One added between frames
    // has addedInFrame 0 and is due in the next frame. With frameNumber 0, every action that isn't
    // null is due.
    bool isDue() const { return action && (frameNumber == 0 || addedInFrame != frameNumber); }
  };
  std::vector<RunningAction> actions;
  // Set by runActions() and read by isCurrentActionRunning(), so it means something only while an
  // action runs.
  size_t currentIndex = 0;               // index of the action that is running now
  RunningAction internalUpdate, update;  // called in every frame
  std::vector<std::shared_ptr<void>> keptObjects;
};

// The static pointer holds a reference itself, so a Children that uses this list sees a use count
// above 1, and writableList() copies it instead of changing it for everyone.
std::shared_ptr<Children::List> Children::emptyList() {
  static const auto list = std::make_shared<List>();
  return list;
}

// Copies the list before a change if anyone else holds it. A loop over getChildren() therefore
// goes on with the old list. Call this for each change and don't keep the result, since a later
// call may switch to another list.
Children::List& Children::writableList() {
  if (list_.use_count() > 1) list_ = std::make_shared<List>(*list_);
  return *list_;
}

Node::Node() = default;

// Parent, children, actions and touch listener are left out, and the running state starts as
// false. The transform is calculated anew because isTransformOutdated_ starts as true.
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

// Someone else may still hold a child, whose parent pointer would otherwise dangle.
Node::~Node() {
  for (auto& child : children_) child->parent_ = nullptr;
}

Ref<Node> Node::copySelf() const { return make<Node>(*this); }

// Copies depth first: the node itself, then its children with their z, and only then onCloned(),
// which can thus look up the copied children. A class that inherits copySelf() gets a copy of the
// base type; this is logged, but the copy is still returned.
Ref<Node> Node::clone() const {
  auto copy = copySelf();
  const Node& copyObject = *copy;
  if (typeid(copyObject) != typeid(*this))
    logError("%s can't be cloned without a copySelf() of its own", typeid(*this).name());
  // The children come in drawing order, so those with equal z keep their order. The empty name
  // leaves the copied name as it is.
  for (auto& child : children_) copy->insertChild(child->clone(), child->z_, {});
  copy->onCloned(*this);
  return copy;
}

// --- The tree ---

Node& Node::insertChild(Ref<Node> child, int z, std::string_view name) {
  if (!child) throw ProgramError(textf("the child to add to \"%s\" is null", name_.c_str()));
  // The last two tests prevent a cycle, which would make the walks along parent_ endless.
  // isDescendantOf() doesn't count the node itself, hence the separate comparison.
  if (child->parent_ || child == this || isDescendantOf(*child))
    throw ProgramError(textf("\"%s\" is already in a tree", child->name_.c_str()));
  child->parent_ = this;
  child->z_ = z;
  child->isCleanedUp_ = false;
  if (!name.empty()) child->name_ = name;
  insertByZ(child);
  // A child catches up with the state of its parent. If the parent has entered but not finished
  // entering, its own finishEnter() reaches the child later.
  if (isRunning_) child->enter();
  if (isEnterFinished_) child->finishEnter();
  return *child;
}

void Node::insertByZ(Ref<Node> child) {
  auto& siblings = children_.writableList();
  // Finds the place behind the last sibling with the same z. With z values 0, 0, 5, a new 0 goes
  // to index 2.
  auto position =
      std::ranges::upper_bound(siblings, child->z_, {}, [](auto& sibling) { return sibling->z_; });
  siblings.insert(position, std::move(child));
}

void Node::setLocalZOrder(int z) {
  // Setting the same z again returns early, so the node keeps its place among siblings of equal z.
  if (z == std::exchange(z_, z) || !parent_) return;
  // The list may hold the last reference, so the node needs another one between erasing and
  // inserting. It has to be erased first, because its new z may break the sorting that insertByZ()
  // searches by.
  Ref<Node> self(this);
  std::erase(parent_->children_.writableList(), self);
  parent_->insertByZ(self);
}

// Does nothing if the node isn't a child of this one. The hooks run while the child is still in
// the list and knows its parent. Both nodes are held, as a hook may drop the last other reference
// to either.
void Node::removeChild(Node& child, bool withCleanup) {
  Ref<Node> self(this), childRef(&child);
  if (child.parent_ != this) return;
  child.exit();
  if (withCleanup) child.cleanup();
  if (child.parent_ != this) return;  // a hook has already removed it
  child.parent_ = nullptr;
  std::erase(children_.writableList(), childRef);
  CallbackScope::keepUntilReturn(childRef);
}

void Node::removeAllChildren() {
  // Walks the list as it was at the start. A child that a hook adds meanwhile isn't in it and
  // stays.
  for (auto& child : getChildren()) removeChild(*child);
}

void Node::removeFromParent(bool withCleanup) {
  if (parent_) parent_->removeChild(*this, withCleanup);
}

// Compares the part before the first slash and passes the rest on: "a/b" looks for "b" within the
// child "a". If several children are called "a", the next one is tried when the first has no "b".
Node* Node::findChild(std::string_view path) const {
  auto slash = path.find('/');
  for (auto& child : children_) {
    if (child->name_ != path.substr(0, slash)) continue;
    if (slash == path.npos) return child.get();
    if (auto* found = child->findChild(path.substr(slash + 1))) return found;
  }
  return nullptr;
}

// Searches direct children only and returns the first in drawing order. Untagged nodes have tag
// -1, so searching for -1 finds one of those.
Node* Node::getChildByTag(int tag) const {
  for (auto& child : children_)
    if (child->tag_ == tag) return child.get();
  return nullptr;
}

ProgramError Node::missingChildError(std::string_view path) const {
  // A string_view needn't end with a null character, so its length is passed along.
  return ProgramError(
      textf("\"%s\" has no such child: %.*s", name_.c_str(), int(path.size()), path.data()));
}

bool Node::isDescendantOf(const Node& ancestor) const {
  for (auto* node = parent_; node; node = node->parent_)
    if (node == &ancestor) return true;
  return false;
}

// --- Lifecycle. The hooks may change the tree, even in loops over getChildren(). ---

void Node::enter() {
  if (isRunning_) return;
  Ref<Node> self(this);
  // Set before onEnter(), so a child added in that hook is entered by insertChild() at once; the
  // loop below then finds it running and skips it.
  isRunning_ = true;
  isCleanedUp_ = false;
  if (actionData_) {
    // Actions kept from an earlier stay in the scene also wait for the next frame, like new ones.
    actionData_->internalUpdate.addedInFrame = actionData_->update.addedInFrame = frameNumber;
    for (auto& runningAction : actionData_->actions) runningAction.addedInFrame = frameNumber;
  }
  runAndReportErrors([&] { onEnter(); });
  // A hook may have removed this node or the child since the list was taken, so both are checked
  // before each step.
  for (auto& child : getChildren())
    if (isRunning_ && child->parent_ == this) child->enter();
}

void Node::finishEnter() {
  if (!isRunning_ || isEnterFinished_) return;
  Ref<Node> self(this);
  isEnterFinished_ = true;
  runAndReportErrors([&] { onEnterTransitionFinish(); });
  for (auto& child : getChildren())
    if (isEnterFinished_ && child->parent_ == this) child->finishEnter();
}

// The reverse of enter(): children leave first, then the node's own hook runs. The flags are
// cleared beforehand, so a nested call from a hook returns at once.
void Node::exit() {
  if (!isRunning_) return;
  Ref<Node> self(this);
  isRunning_ = isEnterFinished_ = false;
  for (auto& child : getChildren()) child->exit();
  runAndReportErrors([&] { onExit(); });
}

void Node::cleanup() {
  if (isCleanedUp_) return;
  Ref<Node> self(this);
  isCleanedUp_ = true;
  stopAllActions();
  unscheduleUpdate();
  if (actionData_) actionData_->internalUpdate.action = nullptr;
  for (auto& child : getChildren()) child->cleanup();
  // The member is already empty when the old objects are destroyed, so a destructor that comes
  // back to this node doesn't meet a half-destroyed vector.
  if (actionData_) std::exchange(actionData_->keptObjects, {});
  runAndReportErrors([&] { onCleanup(); });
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

// Recalculates only after a setter has marked the transform as outdated. The anchor point of the
// box lands on position_: with size 100 x 50, anchor (0.5, 0.5), scale 2 and position (200, 100),
// the pivot (50, 25) becomes (100, 50), so the lower left corner is at (100, 50).
const Affine& Node::transformToParent() const {
  if (!std::exchange(isTransformOutdated_, false)) return transformToParent_;
  float scaleX = scale_.x, scaleY = scale_.y;
  Vec2 pivot{anchor_.x * size_.width, anchor_.y * size_.height};
  // Mirroring the pivot too keeps the box in place. With width 100, anchor 0 and x 200, the pivot
  // moves to 100 and x 0 maps to 300, x 100 to 200, so the box still spans 200 to 300.
  if (isFlippedX_ && flipsChildren()) scaleX = -scaleX, pivot.x = size_.width - pivot.x;
  if (isFlippedY_ && flipsChildren()) scaleY = -scaleY, pivot.y = size_.height - pivot.y;
  Affine transform{scaleX, 0, 0, scaleY};
  if (rotation_ != 0) {
    const auto [cosine, sine] = Vec2::fromAngle(rotation_);
    // At 90 degrees the x axis becomes (0, -scaleX) and points down, which is a clockwise turn.
    transform = {scaleX * cosine, -scaleX * sine, scaleY * sine, scaleY * cosine};
  }
  auto lowerLeft = position_ - transform.apply(pivot);
  transform.tx = lowerLeft.x;
  transform.ty = lowerLeft.y;
  return transformToParent_ = transform;
}

// Ancestors are multiplied on the left, so the node's own transform applies first. Nothing is
// cached here: each call walks up to the root.
Affine Node::transformToWorld() const {
  auto transform = transformToParent();
  for (auto* node = parent_; node; node = node->parent_)
    transform = node->transformToParent() * transform;
  return transform;
}

Rect Node::getBoundingBox() const { return transformToParent().apply(boxOf(*this)); }

Rect Node::getCascadeBoundingBox() const {
  Rect box;
  extendBoundingBox(box, parent_ ? parent_->transformToWorld() : Affine{});
  return box;
}

// A node without a size adds no box of its own. Below a clipping node the walk ends, as its
// children can't show outside its box. The visibility of the starting node isn't checked.
void Node::extendBoundingBox(Rect& box, const Affine& parentToWorld) const {
  auto nodeToWorld = parentToWorld * transformToParent();
  if (!size_.empty()) box = box.united(nodeToWorld.apply(boxOf(*this)));
  if (isClipping()) return;
  for (auto& child : children_)
    if (child->isVisible_) child->extendBoundingBox(box, nodeToWorld);
}

// --- Look ---

bool Node::isVisibleWithParents() const {
  for (auto* node = this; node; node = node->parent_)
    if (!node->isVisible_) return false;
  return true;
}

// Without the clamp, 300 would wrap around to 44 in the 8 bits.
void Node::setOpacity(int opacity) { color_.a = uint8_t(std::clamp(opacity, 0, 255)); }

void Node::setColor(Color color) { color_ = {color.r, color.g, color.b, color_.a}; }

void Node::visit(Canvas& canvas) {
  if (!isVisible_) return;
  auto previousState = canvas.state;
  canvas.state.transform = previousState.transform * transformToParent();
  canvas.state.tint = previousState.tint * color_;
  canvas.state.isGrey = previousState.isGrey || isGrey_;
  // A fully transparent node can be skipped with its whole subtree only if the children inherit
  // its opacity. Otherwise they may still be visible.
  if (canvas.state.tint.a > 0 || !cascadesOpacity_) {
    const bool isClipped = isClipping();
    // The box is in the node's own coordinates, so the transform must already be set.
    if (isClipped) canvas.pushClip(boxOf(*this));
    drawTree(canvas);
    if (isClipped) canvas.popClip();
  }
  canvas.state = previousState;
}

void Node::drawTree(Canvas& canvas) {
  const Color tint = canvas.state.tint;
  Color childTint = tint;
  // The tint already includes the ancestors, so this drops their opacity for the children as well
  // as the node's own.
  if (!cascadesOpacity_) childTint.a = 255;
  if (!cascadesColor_) childTint = {255, 255, 255, childTint.a};

  const auto visitChild = [&](Node& child) {
    if (showsChild(child)) child.visit(canvas);
  };
  auto child = children_.begin();
  canvas.state.tint = childTint;
  // The children are sorted by z, so one iterator serves both loops: negative z before draw(), the
  // rest after it.
  for (; child != children_.end() && (*child)->z_ < 0; ++child) visitChild(**child);
  canvas.state.tint = tint;
  draw(canvas);
  canvas.state.tint = childTint;
  for (; child != children_.end(); ++child) visitChild(**child);
  canvas.state.tint = tint;
}

std::string Node::describeSelf() const { return {}; }

// --- Actions ---

Node::ActionData& Node::getOrCreateActionData() {
  if (!actionData_) actionData_ = std::make_unique<ActionData>();
  return *actionData_;
}

void Node::keepShared(std::shared_ptr<void> object) {
  getOrCreateActionData().keptObjects.push_back(std::move(object));
}

// An action already on this node restarts: its old entry becomes null and a new one, not yet
// started, goes to the end. Tag 0 leaves the action's own tag unchanged.
Ref<Action> Node::runAction(Ref<Action> action, int tag) {
  if (const Node* previousNode = action->lastNode.get();
      previousNode && previousNode != this && previousNode->isRunningAction(*action))
    throw ProgramError(textf("\"%s\" can't run an action that is still running on \"%s\"",
                             name_.c_str(), previousNode->name_.c_str()));
  if (tag) action->tag = tag;
  stopAction(*action);
  action->lastNode = this;
  getOrCreateActionData().actions.push_back({action, frameNumber});
  return action;
}

// Only clears the entry, because runActions() may be going through the vector by index.
void Node::stopAction(const Action& action) {
  if (!actionData_) return;
  for (auto& runningAction : actionData_->actions)
    if (runningAction.action == &action) runningAction.action = nullptr;
}

bool Node::isRunningAction(const Action& action) const {
  return actionData_ && std::ranges::any_of(actionData_->actions, [&](auto& runningAction) {
           return runningAction.action == &action;
         });
}

void Node::stopActionByTag(int tag) {
  while (auto* action = getActionByTag(tag)) stopAction(*action);
}

Action* Node::getActionByTag(int tag) const {
  if (actionData_)
    for (auto& runningAction : actionData_->actions)
      if (runningAction.action && runningAction.action->tag == tag)
        return runningAction.action.get();
  return nullptr;
}

void Node::stopAllActions() {
  if (actionData_)
    for (auto& runningAction : actionData_->actions) runningAction.action = nullptr;
}

size_t Node::actionCount() const {
  if (!actionData_) return 0;
  return std::ranges::count_if(actionData_->actions,
                               [](auto& runningAction) { return bool(runningAction.action); });
}

// Call it only from within an action that runActions() is running. Restarting an action also gives
// false, since its new entry has another index.
bool Node::isCurrentActionRunning() const {
  return isRunning_ && actionData_->actions[actionData_->currentIndex].action;
}

// The wait comes first, so the first call happens after one interval, not at once.
Ref<Action> Node::schedule(std::function<void()> callback, double intervalSeconds) {
  return runAction(repeatForever(sequence(wait(intervalSeconds), call(std::move(callback)))));
}

Ref<Action> Node::performWithDelay(std::function<void()> callback, double delay) {
  return runAction(sequence(wait(delay), call(std::move(callback))));
}

void Node::scheduleUpdate(std::function<void(double)> update) {
  getOrCreateActionData().update = {make<UpdateAction>(std::move(update)), frameNumber};
}

void Node::scheduleInternalUpdate(std::function<void(double)> update) {
  getOrCreateActionData().internalUpdate = {make<UpdateAction>(std::move(update)), frameNumber};
}

void Node::unscheduleUpdate() {
  if (actionData_) actionData_->update.action = nullptr;
}

// First lists the nodes that have something to do, then runs them. So each of them runs once,
// whatever the others change in the tree. A node that has left the scene is skipped.
void Node::updateTree(double seconds) {
  std::vector<Weak<Node>> activeNodes;
  collectActiveNodes(activeNodes);
  for (auto& node : activeNodes)
    if (node && node->isRunning_) node->runActions(seconds);
}

// Runs no callbacks, so it can walk children_ directly. A node with only stopped entries is listed
// too, so that runActions() erases them.
void Node::collectActiveNodes(std::vector<Weak<Node>>& activeNodes) {
  if (actionData_ && (actionData_->internalUpdate.action || actionData_->update.action ||
                      !actionData_->actions.empty()))
    activeNodes.push_back(this);
  for (auto& child : children_) child->collectActiveNodes(activeNodes);
}

void Node::runActions(double seconds) {
  Ref<Node> self(this);
  auto& actions = actionData_->actions;
  auto& actionIndex = actionData_->currentIndex = 0;
  // The count is fixed, so actions added by a callback wait for a later pass. They may move the
  // vector's elements, so entries are accessed by index, and the copied Ref keeps a stopped action
  // alive until it returns.
  for (size_t count = actions.size(); actionIndex < count && isRunning_; ++actionIndex) {
    auto action = actions[actionIndex].action;
    if (!actions[actionIndex].isDue()) continue;
    // Stays 0 if start() or advance() throws, which counts as finished below. So a failing action
    // is dropped instead of failing in every frame. A negative result means it goes on.
    double unusedSeconds = 0;
    runAndReportErrors([&] {
      if (!std::exchange(actions[actionIndex].hasStarted, true)) action->start(*this);
      unusedSeconds = action->advance(*this, seconds);
    });
    if (unusedSeconds >= 0) actions[actionIndex].action = nullptr;
  }
  std::erase_if(actions, [](auto& runningAction) { return !runningAction.action; });
  // A copy is run, so the function may replace or unschedule itself without being destroyed during
  // the call. The internal update comes first, and if it removes the node, the other is skipped.
  for (const auto* updateAction : {&actionData_->internalUpdate, &actionData_->update})
    if (const auto updateCopy = *updateAction; updateCopy.isDue() && isRunning_)
      updateCopy.action->advance(*this, seconds);
}

// --- Touches. A listener may replace itself, so a copy of it is called. ---

void Node::setTouchListener(TouchListener listener) {
  touchListener_ = std::make_unique<TouchListener>(std::move(listener));
  isTouchEnabled_ = true;
}

// With a size, the point is converted into the node's coordinates, so a rotated box is tested
// exactly.
bool Node::isTouchInside(Vec2 worldPoint) const {
  if (!size_.empty()) return boxOf(*this).contains(convertToNodeSpace(worldPoint));
  auto box = getCascadeBoundingBox();
  return !box.empty() && box.contains(worldPoint);
}

// Without a function for this event the touch is claimed. That is why a clone of a node with a
// listener starts with touches disabled.
TouchClaim Node::touchBegan(const Touch& touch) {
  auto began = touchListener_ ? touchListener_->began : nullptr;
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
