// Presses everything on a screen that can be pressed, one control after the other. Controls behind
// others are skipped. If a press removes controls, each of the others still gets its turn. If a
// press leads to another screen, the tested one is opened again.
//
//   ButtonWalker things([&] { open(name); }, [&] { return hall().getView(name); });
//   while (things.next()) things.press();
#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <vector>

#include "engine/scene/Director.h"
#include "engine/ui/ScrollView.h"
#include "engine/walk/Visible.h"

inline Vec2 middleOf(const Node& node) {  // in pixels of the frame
  return director().designToFrame().apply(node.convertToWorldSpace(boxOf(node).center()));
}

// Scrolls the lists around a node until the node is in view, as a player does before he presses it.
inline void scrollTo(const Node& node) {
  for (auto* list = ScrollView::findAround(node); list; list = ScrollView::findAround(*list)) {
    const Vec2 middle = worldBox(node).center(), place = list->inner().convertToNodeSpace(middle);
    const Size view = list->getContentSize(), all = list->getInnerSize();
    if (worldBox(*list).contains(middle)) continue;
    if (all.height > view.height)
      list->jumpToPercent(100 * (all.height - place.y - view.height / 2) /
                          (all.height - view.height));
    else if (all.width > view.width)
      list->jumpToPercent(100 * (place.x - view.width / 2) / (all.width - view.width));
  }
}

// The names of everything on the whole screen that can be pressed. If they stay the same, a press
// has not led to another screen.
inline std::vector<std::string> tappableNames() {
  std::vector<std::string> names;
  for (const Node* thing : tappable(*director().getRunningScene()))
    names.push_back(thing->getName());
  return names;
}

class ButtonWalker {
 public:
  ButtonWalker(std::function<void()> open, std::function<Node*()> screen)
      : open_(std::move(open)), screen_(std::move(screen)) {
    refresh();
    left_ = found().size();
  }

  bool next() {
    if (left_ == 0) return false;
    if (tappableNames() != fresh_) refresh();
    const auto things = found();
    if (things.empty()) return false;
    const Node& thing = *things[things.size() - std::min(left_--, things.size())];
    name_ = thing.getName();
    scrollTo(thing);
    place_ = middleOf(thing);
    return true;
  }
  const std::string& name() const { return name_; }
  // Can be called several times. Returns false if something else is at this position, or has
  // appeared there since. If a control acts on touch down, it may be gone before touch up: this
  // counts as pressed.
  bool press() const {
    director().touchDown(0, place_);
    const auto holders = director().touchHolders(0);
    const bool isThere = holders.empty() || holders.back()->getName() == name_;
    isThere ? director().touchUp(0, place_) : director().cancelTouch(0);
    return isThere;
  }

 private:
  std::vector<Node*> found() const {
    Node* const screen = screen_();
    return screen ? tappable(*screen) : std::vector<Node*>{};
  }
  void refresh() {
    open_();
    fresh_ = tappableNames();
  }

  const std::function<void()> open_;
  const std::function<Node*()> screen_;
  std::vector<std::string> fresh_;  // what can be pressed when the screen has just opened
  size_t left_ = 0;                 // counted from the last one, as earlier ones may be removed
  std::string name_;
  Vec2 place_;
};
