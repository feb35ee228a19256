// Presses everything on a screen that can be pressed, one control after the other. Controls behind
// others are skipped. If a press removes controls, each of the others still gets its turn. If a
// press leads to another screen, the tested one is opened again.
//
//   ButtonWalker buttons([&] { open(name); }, [&] { return hall().getView(name); });
//   while (buttons.next()) buttons.press();
#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <vector>

#include "engine/scene/Director.h"
#include "engine/ui/ScrollView.h"
#include "engine/walk/Visible.h"

inline Vec2 middlePixel(const Node& node) {  // in pixels of the frame
  return director().designToFrame().apply(node.convertToWorldSpace(boxOf(node).center()));
}

// Scrolls the lists around a node until the node is in view, as a player does before he presses it.
inline void scrollTo(const Node& node) {
  for (auto* list = ScrollView::findContaining(node); list;
       list = ScrollView::findContaining(*list)) {
    const Vec2 middle = worldBox(node).center(),
               middleInList = list->innerNode().convertToNodeSpace(middle);
    const Size viewSize = list->getContentSize(), contentSize = list->getInnerSize();
    if (worldBox(*list).contains(middle)) continue;
    if (contentSize.height > viewSize.height)
      list->jumpToPercent(100 * (contentSize.height - middleInList.y - viewSize.height / 2) /
                          (contentSize.height - viewSize.height));
    else if (contentSize.width > viewSize.width)
      list->jumpToPercent(100 * (middleInList.x - viewSize.width / 2) /
                          (contentSize.width - viewSize.width));
  }
}

// The names of everything on the whole screen that can be pressed. If they stay the same, a press
// has not led to another screen.
inline std::vector<std::string> tappableNames() {
  std::vector<std::string> names;
  for (const Node* control : tappableNodes(*director().getRunningScene()))
    names.push_back(control->getName());
  return names;
}

class ButtonWalker {
 public:
  ButtonWalker(std::function<void()> openScreen, std::function<Node*()> findScreen)
      : openScreen_(std::move(openScreen)), findScreen_(std::move(findScreen)) {
    reopen();
    remainingCount_ = visibleControls().size();
  }

  bool next() {
    if (remainingCount_ == 0) return false;
    if (tappableNames() != namesAfterOpening_) reopen();
    const auto controls = visibleControls();
    if (controls.empty()) return false;
    const Node& control = *controls[controls.size() - std::min(remainingCount_--, controls.size())];
    name_ = control.getName();
    scrollTo(control);
    pixel_ = middlePixel(control);
    return true;
  }
  const std::string& name() const { return name_; }
  // Can be called several times. Returns false if something else is at this position, or has
  // appeared there since. If a control acts on touch down, it may be gone before touch up: this
  // counts as pressed.
  bool press() const {
    director().touchDown(0, pixel_);
    const auto touchHolders = director().touchHolders(0);
    const bool isHit = touchHolders.empty() || touchHolders.back()->getName() == name_;
    isHit ? director().touchUp(0, pixel_) : director().cancelTouch(0);
    return isHit;
  }

 private:
  std::vector<Node*> visibleControls() const {
    Node* const screen = findScreen_();
    return screen ? tappableNodes(*screen) : std::vector<Node*>{};
  }
  void reopen() {
    openScreen_();
    namesAfterOpening_ = tappableNames();
  }

  const std::function<void()> openScreen_;
  const std::function<Node*()> findScreen_;
  // What can be pressed when the screen has just opened.
  std::vector<std::string> namesAfterOpening_;
  size_t remainingCount_ = 0;  // counted from the last one, as earlier ones may be removed
  std::string name_;
  Vec2 pixel_;
};
