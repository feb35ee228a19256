// The thing that screens are made of: a place in the tree with a position, a look that its children
// share, actions that run on it, and touches that land on it. Everything visible derives from it.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/action/Action.h"
#include "engine/core/Errors.h"
#include "engine/core/Geometry.h"
#include "engine/core/Object.h"
#include "engine/scene/Children.h"
#include "engine/scene/Touch.h"

class Canvas;

class Node : public Object {
 public:
  Node();
  ~Node() override;

  // --- The tree. A parent keeps its children; equal z draws in the order added. ---
  template <class T>
  T& addChild(Ref<T> child, int z = 0, std::string_view name = {}) {
    return static_cast<T&>(insertChild(std::move(child), z, name));
  }
  // Removal cleans up (actions end, onCleanup runs) unless the node is to be used again.
  void removeChild(Node& child, bool cleanup = true);
  virtual void removeAllChildren();
  void removeFromParent(bool cleanup = true);  // safe inside the node's own callbacks
  Node* getParent() const { return parent_; }
  // Back to front. Nodes may come and go while somebody walks over them.
  Children getChildren() const { return children_; }

  // A direct child by name, or a deeper one by a path: "Panel_top/Text_gold".
  virtual Node* findChild(std::string_view path) const;
  Node* getChildByTag(int tag) const;
  // The same for one that must be there and be a T; a missing one throws, naming the path.
  template <class T = Node>
  T& child(std::string_view path) const {
    if (auto* found = dynamic_cast<T*>(findChild(path))) return *found;
    throw missingChild(path);
  }
  bool isRunning() const { return running_; }  // in the scene that is shown
  bool isInside(const Node& ancestor) const;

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
  void setRotation(float degrees);  // clockwise, kept as given
  float getRotation() const { return rotation_; }
  // Mirrors the node and all in it within its own box. Of a Sprite only the picture: a skeleton or
  // a badge that was added to it stands as it did, and is mirrored by a scale of its own.
  void setFlippedX(bool flipped);
  void setFlippedY(bool flipped);
  bool isFlippedX() const { return flippedX_; }
  bool isFlippedY() const { return flippedY_; }
  void setLocalZOrder(int z);  // negative z draws behind the parent's own content
  int getLocalZOrder() const { return z_; }

  // --- Look ---
  void setVisible(bool visible) { visible_ = visible; }
  bool isVisible() const { return visible_; }
  bool isShown() const;          // it and all above it are visible
  void setOpacity(int opacity);  // 0 to 255; children fade along unless the cascade is off
  int getOpacity() const { return color_.a; }
  void setColor(Color color);  // a tint; keeps the opacity
  Color getColor() const { return color_; }
  void setCascadeOpacity(bool on) { cascadeOpacity_ = on; }
  void setCascadeColor(bool on) { cascadeColor_ = on; }
  void setGrey(bool grey) { grey_ = grey; }  // drawn without colour, children included

  // --- Coordinates ---
  const Affine& toParent() const;
  Affine toWorld() const;
  Vec2 convertToWorldSpace(Vec2 point) const { return toWorld().apply(point); }
  Vec2 convertToNodeSpace(Vec2 world) const { return toWorld().inverted().apply(world); }
  Rect getBoundingBox() const;         // in the parent's coordinates
  Rect getCascadeBoundingBox() const;  // around it and its visible descendants, in the world's

  // --- Actions: they rest while the node is not running, and end with it ---
  Ref<Action> runAction(Ref<Action> action, int tag = 0);  // one that runs elsewhere throws
  void stopAction(const Action& action);
  void stopActionByTag(int tag);
  Action* getActionByTag(int tag) const;
  void stopAllActions();
  size_t actionCount() const;
  // For an action that has called into the program and has more to do: whether it still runs, or
  // was stopped, restarted or taken out of the scene with its node meanwhile.
  bool isActing() const;
  Ref<Action> schedule(std::function<void()> call, double interval);  // for ever
  Ref<Action> performWithDelay(std::function<void()> call, double delay);
  void scheduleUpdate(std::function<void(double seconds)> update);  // every frame; one a node
  void unscheduleUpdate();
  // Something that is its own until it goes, such as coins that are held back for its show.
  template <class T>
  void keep(T thing) {
    keepShared(std::make_shared<T>(std::move(thing)));
  }

  // --- Touches ---
  void setTouchEnabled(bool enabled) { touchEnabled_ = enabled; }
  bool isTouchEnabled() const { return touchEnabled_; }
  void setTouchListener(TouchListener listener);  // replaces the one before, and enables touches
  // Whether a touch at that place is the node's: its box, or the box around its visible descendants
  // when it has no size of its own.
  virtual bool isTouchInside(Vec2 world) const;
  // Whether it shows its content inside its own box only; touches outside do not reach it either.
  virtual bool isClipping() const { return false; }
  virtual Claim touchBegan(const Touch& touch);
  virtual void touchMoved(const Touch& touch);
  virtual void touchEnded(const Touch& touch);
  virtual void touchCancelled(const Touch& touch);

  // A copy of this node and all below it: looks, not listeners, actions or parent.
  Ref<Node> clone() const;

  // --- Called by the scene, the parent and the drawing; not by screens ---
  void enter();
  void enterFinished();
  void exit();
  void cleanup();
  void updateTree(double seconds);   // actions and updates of this node and all below it
  void visit(Canvas& canvas);        // draws this node and all below it
  static inline uint64_t frame = 0;  // the one that runs now; 0 between frames
  // What a tree printout says beside name and box: a text, a picture.
  virtual std::string describeSelf() const;

 protected:
  Node(const Node& other);  // the looks; clone() adds the children

  // For derived classes that move by themselves; scheduleUpdate() stays free for the program.
  void keepTime(std::function<void(double seconds)> update);

  // Hooks for derived classes; the base does nothing in them.
  virtual void onEnter() {}
  virtual void onEnterTransitionFinish() {}
  virtual void onExit() {}
  virtual void onCleanup() {}
  // Own content only, in the node's coordinates: (0, 0) is the lower left of its content size.
  virtual void draw(Canvas&) {}
  // Draws this node's content and children.
  virtual void drawTree(Canvas& canvas);
  // Whether that child can be seen at all; a list leaves out the rows that are scrolled away.
  virtual bool showsChild(const Node& /*child*/) const { return true; }
  virtual bool flipsAll() const { return true; }  // or only what it draws itself, there
  virtual Ref<Node> copySelf() const;
  // Runs on the copy once clone() has added the children: a class that keeps hold of some of its
  // children finds them again here.
  virtual void onCloned(const Node& /*original*/) {}
  // The child that stands here where `part` stands in the original.
  template <class T>
  Ref<T> twinOf(const Ref<T>& part, const Node& original) const {
    for (size_t i = 0; i < children_.size(); ++i)
      if (part == original.children_[i].get()) return Ref<T>(static_cast<T*>(children_[i].get()));
    return nullptr;
  }

 private:
  template <class T, class... Args>
  friend Ref<T> make(Args&&... args);  // for copySelf()

  Node& insertChild(Ref<Node> child, int z, std::string_view name);
  void placeByZ(Ref<Node> child);
  ProgramError missingChild(std::string_view path) const;
  void growBox(Rect& box, const Affine& parentToWorld) const;

  struct Motion;  // actions, the frame update and what is kept; most nodes have none
  Motion& motion();
  void listMoving(std::vector<Weak<Node>>& moving);
  void move(double seconds);
  bool runs(const Action& action) const;
  void keepShared(std::shared_ptr<void> thing);

  Node* parent_ = nullptr;
  Children children_;
  std::string name_;
  std::unique_ptr<Motion> motion_;
  std::unique_ptr<TouchListener> touch_;
  Vec2 position_, anchor_, scale_{1, 1};
  Size size_;
  float rotation_ = 0;
  int z_ = 0, tag_ = -1;
  Color color_;
  bool visible_ = true, running_ = false, finished_ = false, cleaned_ = false;
  bool flippedX_ = false, flippedY_ = false;
  bool cascadeOpacity_ = true, cascadeColor_ = true, grey_ = false, touchEnabled_ = false;
  mutable bool moved_ = true;
  mutable Affine toParent_;
};

// A node's own box, in its own coordinates.
inline Rect boxOf(const Node& node) {
  return {0, 0, node.getContentSize().width, node.getContentSize().height};
}
