#include "module/public/script/mvc/Parts.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Button.h"
#include "engine/ui/CheckBox.h"
#include "engine/ui/ListView.h"
#include "module/public/script/mvc/Copies.h"
#include "module/public/script/mvc/PanelFit.h"

namespace {

// Finds all nodes that match a path. There may be other nodes between those that the path names.
struct Search {
  std::vector<Node*> found, inRows;

  void look(const Node& in, std::string_view path, bool inRow = false) {
    const size_t slash = path.find('/');
    const auto* list = dynamic_cast<const ListView*>(in.getParent());
    const bool holdsRows = list && &list->inner() == &in;
    for (const auto& child : in.getChildren()) {
      const bool isCalled = child->getName() == path.substr(0, slash);
      if (isCalled && slash != path.npos) {
        look(*child, path.substr(slash + 1), inRow);
        continue;
      }
      if (isCalled) (inRow ? inRows : found).push_back(child.get());
      look(*child, path, inRow || holdsRows);
    }
  }
};

std::string wayTo(const Node& node, const Node& root) {
  const Node* around = node.getParent();
  while (around != &root && around->getName().empty()) around = around->getParent();
  return around == &root ? node.getName() : wayTo(*around, root) + "/" + node.getName();
}

std::string fullName(const Node& node) {
  const Node* const parent = node.getParent();
  const std::string above = parent ? fullName(*parent) : "";
  return above + (above.empty() || node.getName().empty() ? "" : "/") + node.getName();
}

// If the template is an item with its name below the picture: returns a copy without the name,
// which needs less height. Otherwise null.
Ref<Node> withoutName(const Node& from) {
  const Node *name = from.findChild("Text_name"), *icon = from.findChild("Image_icon");
  if (!name || !icon || name->getPositionY() >= icon->getPositionY()) return nullptr;
  const float line = 2 * name->getPositionY();
  Ref<Node> rest = from.clone();
  const Size size = rest->getContentSize();
  rest->setContentSize({size.width, size.height - line});
  for (const auto& part : rest->getChildren()) part->setPositionY(part->getPositionY() - line);
  rest->child("Text_name").setVisible(false);
  return rest;
}

void onTapWith(Node& node, SoundCue cue, std::function<void()> act) {
  onTap(node, [cue, act = std::move(act)] {
    playCue(cue);
    act();
  });
}

// Also for numbers with a unit, such as 9.8万.
bool isNumber(std::string_view text) {
  for (const std::string_view unit : {"万", "亿"})
    if (text.ends_with(unit)) text.remove_suffix(unit.size());
  return !text.empty() && text.back() >= '0' && text.back() <= '9';
}

// Fits a text into a width: squeezes it down to 75%, and then shortens it with "…". A number is
// only squeezed, since a shortened number would look like a smaller one.
void fit(Label& label, float room) {
  const float narrowest = isNumber(label.getText()) ? 0 : 0.75f;
  label.setEllipsis(false);
  label.setBox({});
  const float width = std::max(1.f, label.getContentSize().width);
  label.setScaleX(std::clamp(room / width, narrowest, 1.f));
  if (width * narrowest <= room) return;
  label.setBox({room / narrowest, 0});
  label.setEllipsis(true);
}

float hiddenLength(const ListView& list) {
  const Size all = list.getInnerSize(), seen = list.getContentSize();
  return all.width - seen.width + all.height - seen.height;
}

float placeOf(const ListView& list, const Node& row) {
  const Rect box = row.getBoundingBox();
  return box.x + list.getInnerSize().height - box.top();
}

}  // namespace

std::vector<Node*> Parts::all(std::string_view path) const {
  Search search;
  search.look(*root_, path);
  return search.found.empty() ? search.inRows : search.found;
}

// First tries the path as the exact way from the root. So a node can be found even if others have
// the same name.
Node& Parts::find(std::string_view path) const {
  if (Node* exact = root_->findChild(path)) return *exact;
  const auto found = all(path);
  if (found.size() == 1) return *found[0];
  const Node* view = root_;  // for the message; most layouts call their first node "root"
  for (const Node* node = root_; node && view->getName() == "root"; node = node->getParent())
    if (!node->getName().empty()) view = node;
  const std::string whole = "\"" + view->getName() + "\" has ", name(path);
  if (found.empty()) throw ProgramError(whole + "no such child: " + name);
  throw ProgramError(whole + "more than one " + name + ": " + wayTo(*found[0], *root_) + " and " +
                     wayTo(*found[1], *root_));
}

void Parts::setText(std::string_view path, const Value& text, float room) const {
  constexpr float kEdges = 24;  // of a button
  with(path, [&](Node& node) {
    auto* const button = dynamic_cast<Button*>(&node);
    Label& label = button ? button->caption() : part<Label>(path);
    label.setText(text.toText());
    const float most = button && room <= 0 ? node.getContentSize().width - kEdges : room;
    if (most > 0) fit(label, most);
  });
}

void Parts::setPicture(std::string_view path, std::string_view picture) const {
  with(path, [&](Node& node) {
    if (auto* button = dynamic_cast<Button*>(&node)) return button->setPictures(picture);
    part<Sprite>(path).setPicture(picture);
  });
}

void Parts::setEnabled(std::string_view path, bool enabled) const {
  with<Control>(path, [&](Control& control) {
    control.setEnabled(enabled);
    control.setBright(enabled);
  });
}

void Parts::click(std::string_view path, SoundCue cue, std::function<void()> act) const {
  with(path, [&](Node& node) { onTapWith(node, cue, std::move(act)); });
}

void Row::click(SoundCue cue, std::function<void()> act) const {
  onTapWith(node, cue, std::move(act));
}

void Parts::toggle(std::string_view path, bool on, std::function<void(bool on)> changed) const {
  with<CheckBox>(path, [&](CheckBox& box) {
    box.setSelected(on);
    box.onChange = [changed = std::move(changed)](bool now) {
      playCue(SoundCue::Click);
      changed(now);
    };
  });
}

void Parts::tabs(std::vector<std::string> buttons, std::function<void(size_t tab)> show,
                 size_t first) const {
  const auto choose = [*this, buttons, show = std::move(show)](size_t chosen) {
    for (size_t i = 0; i < buttons.size(); ++i) setEnabled(buttons[i], i != chosen);
    show(chosen);
  };
  for (size_t i = 0; i < buttons.size(); ++i) click(buttons[i], [choose, i] { choose(i); });
  choose(first);
}

void Parts::refill(std::string_view path, std::string_view row,
                   const std::function<void(ListView& list, const Node& row)>& push) const {
  auto& list = part<ListView>(path);
  if (!list.getTemplate()) {
    if (Node* inside = list.findChild(row)) {
      list.setTemplate(*inside);
    } else {
      part(row).setVisible(false);  // it stays in the layout, since other lists may also use it
      list.setTemplate(*part(row).clone());
    }
  }
  float scrolled = list.getPercent() / 100 * hiddenLength(list), place = 0;
  int tag = -1;  // of the first visible row
  for (const auto& one : list.inner().getChildren())
    if (tag < 0 || placeOf(list, *one) <= scrolled) {
      tag = one->getTag();
      place = placeOf(list, *one);
    }
  list.clear();
  push(list, *list.getTemplate());
  list.jumpToPercent(0);  // this also arranges the rows
  if (scrolled <= 0) return;
  const Node* same = tag < 0 ? nullptr : list.inner().getChildByTag(tag);
  if (same) scrolled += placeOf(list, *same) - place;
  list.jumpToPercent(100 * scrolled / std::max(1.f, hiddenLength(list)));
}

void Parts::fillList(std::string_view path, std::string_view row, const Value& records,
                     const Fill& fill) const {
  refill(path, row, [&](ListView& list, const Node& from) {
    for (size_t i = 0; i < records.size(); ++i) fill(Row(list.push(from.clone()), i), records[i]);
  });
}

void Parts::fillGrid(std::string_view path, std::string_view cell, const Value& records,
                     const Fill& fill) const {
  refill(path, cell, [&](ListView& list, const Node& from) {
    const float width = list.getContentSize().width;
    const Size size = from.getBoundingBox().size();
    const size_t columns = std::max(1.f, width / size.width);
    const float pitch = width / float(columns);
    for (size_t i = 0; i < records.size(); i += columns) {
      auto line = make<Node>();
      line->setContentSize({width, size.height});
      for (size_t column = 0; column < columns && i + column < records.size(); ++column) {
        Node& copy = line->addChild(from.clone());
        const Vec2 middle{pitch * (float(column) + 0.5f), size.height / 2};
        copy.setPosition(copy.getPosition() + middle - copy.getBoundingBox().center());
        fill(Row(copy, i + column), records[i + column]);
      }
      list.push(std::move(line));
    }
  });
}

void Parts::fillPanel(std::string_view path, std::string_view cell, const Value& records,
                      const Fill& fill, float gap) const {
  constexpr float kClose = 6, kNamed = 0.8f, kSmallest = 0.6f, kLargest = 1.3f, kTallItem = 160;
  Node& panel = part(path);
  const Node* from = &templateFor(*this, panel, cell);
  const auto fitted = [&] {
    const Size thing = from->getBoundingBox().size();
    const bool mayGrow = thing.height < kTallItem && from->findChild("Image_icon");
    return PanelFit(panel.getContentSize(), thing, records.size(), gap, mayGrow ? kLargest : 1);
  };
  PanelFit fit = fitted();
  if (fit.scale < 1) {
    gap = std::min(gap, kClose);
    fit = fitted();
  }
  const Ref<Node> unnamed = fit.scale < kNamed ? withoutName(*from) : nullptr;
  if (unnamed) {
    from = unnamed.get();
    fit = fitted();
  }
  if (fit.scale < kSmallest)
    logError("%s is too small for %zu copies of %s: enlarge it in the layout",
             fullName(panel).c_str(), records.size(), from->getName().c_str());
  for (size_t i = 0; i < records.size(); ++i)
    fill(Row(addCopy(panel, *from, fit.middleOf(i), fit.scale), i), records[i]);
}
