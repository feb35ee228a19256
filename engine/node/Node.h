// The base class of everything visible. Nodes form a tree: the position, colour and opacity of a
// node also apply to its children. Nodes can run actions (animations) and handle touches.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Errors.h"
#include "engine/core/Geometry.h"
#include "engine/core/Object.h"
#include "engine/node/Action.h"
#include "engine/node/Children.h"
#include "engine/node/Touch.h"

class Canvas;

class Node : public Object {
 public:
  Node();
  ~Node() override;

  // --- The tree. A parent keeps its children alive. Equal z: drawn in the order added. ---
  template <class T>
  T& addChild(Ref<T> child, int z = 0, std::string_view name = {}) {
    return static_cast<T&>(insertChild(std::move(child), z, name));
  }
  // Removing a node also ends its actions. To add it again later with its actions, pass false.
  void removeChild(Node& child, bool withCleanup = true);
  virtual void removeAllChildren();
  void removeFromParent(bool withCleanup = true);  // also from the node's own callbacks
  Node* getParent() const { return parent_; }
  // In drawing order, back to front. Nodes can be added and removed during a loop over them.
  Children getChildren() const { return children_; }

  // Finds a direct child by name, or a deeper node by a path such as "Panel_top/Text_gold". Null if
  // there is none.
  virtual Node* findChild(std::string_view path) const;
  Node* getChildByTag(int tag) const;
  // Like findChild(), but throws if there is no such node, or if it isn't a T.
  template <class T = Node>
  T& child(std::string_view path) const {
    if (auto* found = dynamic_cast<T*>(findChild(path))) return *found;
    throw missingChildError(path);
  }
  bool isRunning() const { return isRunning_; }  // part of the scene on the screen
  bool isDescendantOf(const Node& ancestor) const;

  void setName(std::string_view name) { name_ = name; }
  const std::string& getName() const { return name_; }
  void setTag(int tag) { tag_ = tag; }
  int getTag() const { return tag_; }

  // --- Place and shape ---
  void setPosition(Vec2 position);
  void setPosition(float x, float y) { setPosition({x, y}); }
  Vec2 getPosition() const { return position_; }
  void setPositionX(float x) { setPosition({x, position_.y}); }
  void setPositionY(float y) { setPosition({position_.x, y}); }
  float getPositionX() const { return position_.x; }
  float getPositionY() const { return position_.y; }
  void setAnchorPoint(Vec2 anchor);  // (0, 0) lower left to (1, 1) upper right of the content
  Vec2 getAnchorPoint() const { return anchor_; }
  virtual void setContentSize(Size size);
  Size getContentSize() const { return size_; }
  void setScale(float scale) { setScale(scale, scale); }
  void setScale(float x, float y);
  void setScaleX(float x) { setScale(x, scale_.y); }
  void setScaleY(float y) { setScale(scale_.x, y); }
  float getScale() const { return scale_.x; }
  float getScaleX() const { return scale_.x; }
  float getScaleY() const { return scale_.y; }
  void setRotation(float degrees);  // clockwise; may be more than 360
  float getRotation() const { return rotation_; }
  // Mirrors the node and its children within its box. A Sprite mirrors only its picture. To mirror
  // a child of a Sprite, such as a skeleton, give the child a negative scale.
  void setFlippedX(bool flipped);
  void setFlippedY(bool flipped);
  bool isFlippedX() const { return isFlippedX_; }
  bool isFlippedY() const { return isFlippedY_; }
  void setLocalZOrder(int z);  // negative z draws behind the parent's own content
  int getLocalZOrder() const { return z_; }

  // --- Look ---
  void setVisible(bool visible) { isVisible_ = visible; }
  bool isVisible() const { return isVisible_; }
  bool isVisibleWithParents() const;  // the node and all its ancestors are visible
  void setOpacity(int opacity);       // 0 to 255; also for the children, see setCascadeOpacity()
  int getOpacity() const { return color_.a; }
  void setColor(Color color);  // a tint; doesn't change the opacity
  Color getColor() const { return color_; }
  // Whether its opacity and its colour also apply to the children. By default they do.
  void setCascadeOpacity(bool isOn) { cascadesOpacity_ = isOn; }
  void setCascadeColor(bool isOn) { cascadesColor_ = isOn; }
  void setGrey(bool isGrey) { isGrey_ = isGrey; }  // draws it and its children without colours

  // --- Coordinates. World coordinates are those of the scene. ---
  const Affine& transformToParent() const;
  Affine transformToWorld() const;
  Vec2 convertToWorldSpace(Vec2 point) const { return transformToWorld().apply(point); }
  Vec2 convertToNodeSpace(Vec2 worldPoint) const {
    return transformToWorld().inverted().apply(worldPoint);
  }
  Rect getBoundingBox() const;         // in the parent's coordinates
  Rect getCascadeBoundingBox() const;  // including its visible descendants, in world coordinates

  // --- Actions. They pause while the node isn't part of the scene on the screen. ---
  Ref<Action> runAction(Ref<Action> action, int tag = 0);  // throws if it runs on another node
  void stopAction(const Action& action);
  void stopActionByTag(int tag);
  Action* getActionByTag(int tag) const;
  void stopAllActions();
  size_t actionCount() const;
  // For an action that has just run a callback. If false, it must not continue: the callback has
  // stopped or restarted it, or removed the node.
  bool isCurrentActionRunning() const;
  // Calls it again and again.
  Ref<Action> schedule(std::function<void()> callback, double intervalSeconds);
  Ref<Action> performWithDelay(std::function<void()> callback, double delay);
  void scheduleUpdate(std::function<void(double seconds)> update);  // replaces the previous one
  void unscheduleUpdate();
  // Keeps an object until the node is removed, for example what holds back coins
  // that the node will show.
  template <class T>
  void keepUntilRemoved(T object) {
    keepShared(std::make_shared<T>(std::move(object)));
  }

  // --- Touches ---
  void setTouchEnabled(bool enabled) { isTouchEnabled_ = enabled; }
  bool isTouchEnabled() const { return isTouchEnabled_; }
  void setTouchListener(TouchListener listener);  // replaces the previous one, and enables touches
  // Whether a touch hits the node's box. Without a size, the box of its visible descendants counts.
  virtual bool isTouchInside(Vec2 worldPoint) const;
  // Whether the node and its children are cut off at its box, and get no touches outside of it.
  virtual bool isClipping() const { return false; }
  virtual TouchClaim touchBegan(const Touch& touch);
  virtual void touchMoved(const Touch& touch);
  virtual void touchEnded(const Touch& touch);
  virtual void touchCancelled(const Touch& touch);

  // Copies the node and its descendants, but not their listeners and actions.
  Ref<Node> clone() const;

  // --- For the engine only ---
  void enter();
  void finishEnter();
  void exit();
  void cleanup();
  void updateTree(double seconds);         // runs the actions and updates of it and its descendants
  void visit(Canvas& canvas);              // draws it and its descendants
  static inline uint64_t frameNumber = 0;  // number of the current frame; 0 between frames
  // For printing the tree: what the node shows, such as its text or the name of its picture.
  virtual std::string describeSelf() const;

 protected:
  Node(const Node& other);  // for clone(), which adds the children

  // Like scheduleUpdate(), but for widgets of the engine. A node can use both.
  void scheduleInternalUpdate(std::function<void(double seconds)> update);

  // Hooks for derived classes. Here they do nothing.
  virtual void onEnter() {}
  virtual void onEnterTransitionFinish() {}
  virtual void onExit() {}
  virtual void onCleanup() {}
  // Draws the node without its children. (0, 0) is the lower left corner of its box.
  virtual void draw(Canvas&) {}
  // Draws the node and its children. visit() has already set the position, the colour and the clip.
  virtual void drawTree(Canvas& canvas);
  // Whether to draw that child. A list leaves out the rows that are scrolled out of view.
  virtual bool showsChild(const Node& /*child*/) const { return true; }
  virtual bool flipsChildren() const { return true; }  // false: draw() mirrors only its own content
  virtual Ref<Node> copySelf() const;
  // Called on the copy when it has its children. A class with pointers to some of its children sets
  // them here, with copyOfChild().
  virtual void onCloned(const Node& /*original*/) {}
  // Returns the copy of a child of the original.
  template <class T>
  Ref<T> copyOfChild(const Ref<T>& child, const Node& original) const {
    for (size_t i = 0; i < children_.size(); ++i)
      if (child == original.children_[i].get()) return Ref<T>(static_cast<T*>(children_[i].get()));
    return nullptr;
  }

 private:
  template <class T, class... Args>
  friend Ref<T> make(Args&&... args);  // for copySelf()

  Node& insertChild(Ref<Node> child, int z, std::string_view name);
  void insertByZ(Ref<Node> child);
  ProgramError missingChildError(std::string_view path) const;
  void extendBoundingBox(Rect& box, const Affine& parentToWorld) const;

  struct ActionData;  // actions, updates and kept objects; most nodes have none
  ActionData& getOrCreateActionData();
  void collectActiveNodes(std::vector<Weak<Node>>& activeNodes);
  void runActions(double seconds);
  bool isRunningAction(const Action& action) const;
  void keepShared(std::shared_ptr<void> object);

  Node* parent_ = nullptr;
  Children children_;
  std::string name_;
  std::unique_ptr<ActionData> actionData_;
  std::unique_ptr<TouchListener> touchListener_;
  Vec2 position_, anchor_, scale_{1, 1};
  Size size_;
  float rotation_ = 0;
  int z_ = 0, tag_ = -1;
  Color color_;
  bool isVisible_ = true, isRunning_ = false, isEnterFinished_ = false, isCleanedUp_ = false;
  bool isFlippedX_ = false, isFlippedY_ = false;
  bool cascadesOpacity_ = true, cascadesColor_ = true, isGrey_ = false, isTouchEnabled_ = false;
  mutable bool isTransformOutdated_ = true;
  mutable Affine transformToParent_;
};

// A node's own box, in its own coordinates.
inline Rect boxOf(const Node& node) {
  return {0, 0, node.getContentSize().width, node.getContentSize().height};
}
