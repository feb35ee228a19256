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
  std::vector<Node*> matches, rowMatches;

  void collect(const Node& parent, std::string_view path, bool isInRow = false) {
    const size_t slash = path.find('/');
    const auto* list = dynamic_cast<const ListView*>(parent.getParent());
    const bool holdsRows = list && &list->inner() == &parent;
    for (const auto& child : parent.getChildren()) {
      const bool hasName = child->getName() == path.substr(0, slash);
      if (hasName && slash != path.npos) {
        collect(*child, path.substr(slash + 1), isInRow);
        continue;
      }
      if (hasName) (isInRow ? rowMatches : matches).push_back(child.get());
      collect(*child, path, isInRow || holdsRows);
    }
  }
};

std::string pathTo(const Node& node, const Node& root) {
  const Node* namedParent = node.getParent();
  while (namedParent != &root && namedParent->getName().empty())
    namedParent = namedParent->getParent();
  return namedParent == &root ? node.getName() : pathTo(*namedParent, root) + "/" + node.getName();
}

std::string fullName(const Node& node) {
  const Node* const parent = node.getParent();
  const std::string parentName = parent ? fullName(*parent) : "";
  return parentName + (parentName.empty() || node.getName().empty() ? "" : "/") + node.getName();
}

// If the template is an item with its name below the picture: returns a copy without the name,
// which needs less height. Otherwise null.
Ref<Node> copyWithoutName(const Node& item) {
  const Node *name = item.findChild("Text_name"), *icon = item.findChild("Image_icon");
  if (!name || !icon || name->getPositionY() >= icon->getPositionY()) return nullptr;
  const float nameHeight = 2 * name->getPositionY();
  Ref<Node> copy = item.clone();
  const Size size = copy->getContentSize();
  copy->setContentSize({size.width, size.height - nameHeight});
  for (const auto& part : copy->getChildren())
    part->setPositionY(part->getPositionY() - nameHeight);
  copy->child("Text_name").setVisible(false);
  return copy;
}

void onTapWithCue(Node& node, SoundCue cue, std::function<void()> act) {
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
void fitText(Label& label, float maxWidth) {
  const float minScale = isNumber(label.getText()) ? 0 : 0.75f;
  label.setEllipsis(false);
  label.setBox({});
  const float textWidth = std::max(1.f, label.getContentSize().width);
  label.setScaleX(std::clamp(maxWidth / textWidth, minScale, 1.f));
  if (textWidth * minScale <= maxWidth) return;
  label.setBox({maxWidth / minScale, 0});
  label.setEllipsis(true);
}

float hiddenLength(const ListView& list) {
  const Size innerSize = list.getInnerSize(), visibleSize = list.getContentSize();
  return innerSize.width - visibleSize.width + innerSize.height - visibleSize.height;
}

float offsetOf(const ListView& list, const Node& row) {
  const Rect area = row.getBoundingBox();
  return area.x + list.getInnerSize().height - area.top();
}

}  // namespace

std::vector<Node*> Parts::all(std::string_view path) const {
  Search search;
  search.collect(*root_, path);
  return search.matches.empty() ? search.rowMatches : search.matches;
}

// First tries the path as the exact way from the root. So a node can be found even if others have
// the same name.
Node& Parts::find(std::string_view path) const {
  if (Node* exact = root_->findChild(path)) return *exact;
  const auto matches = all(path);
  if (matches.size() == 1) return *matches[0];
  const Node* view = root_;  // for the message; most layouts call their first node "root"
  for (const Node* node = root_; node && view->getName() == "root"; node = node->getParent())
    if (!node->getName().empty()) view = node;
  const std::string messageStart = "\"" + view->getName() + "\" has ", name(path);
  if (matches.empty()) throw ProgramError(messageStart + "no such child: " + name);
  throw ProgramError(messageStart + "more than one " + name + ": " + pathTo(*matches[0], *root_) +
                     " and " + pathTo(*matches[1], *root_));
}

void Parts::setText(std::string_view path, const Value& text, float maxWidth) const {
  constexpr float kButtonPadding = 24;
  with(path, [&](Node& node) {
    auto* const button = dynamic_cast<Button*>(&node);
    Label& label = button ? button->caption() : part<Label>(path);
    label.setText(text.toText());
    const float widthLimit =
        button && maxWidth <= 0 ? node.getContentSize().width - kButtonPadding : maxWidth;
    if (widthLimit > 0) fitText(label, widthLimit);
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
  with(path, [&](Node& node) { onTapWithCue(node, cue, std::move(act)); });
}

void Row::click(SoundCue cue, std::function<void()> act) const {
  onTapWithCue(node, cue, std::move(act));
}

void Parts::setCheckBox(std::string_view path, bool on,
                        std::function<void(bool on)> changed) const {
  with<CheckBox>(path, [&](CheckBox& box) {
    box.setSelected(on);
    box.onChange = [changed = std::move(changed)](bool isSelected) {
      playCue(SoundCue::Click);
      changed(isSelected);
    };
  });
}

void Parts::setTabs(std::vector<std::string> buttons, std::function<void(size_t tab)> show,
                    size_t firstTab) const {
  const auto choose = [*this, buttons, show = std::move(show)](size_t chosen) {
    for (size_t i = 0; i < buttons.size(); ++i) setEnabled(buttons[i], i != chosen);
    show(chosen);
  };
  for (size_t i = 0; i < buttons.size(); ++i) click(buttons[i], [choose, i] { choose(i); });
  choose(firstTab);
}

void Parts::refill(std::string_view path, std::string_view row,
                   const std::function<void(ListView& list, const Node& row)>& pushRows) const {
  auto& list = part<ListView>(path);
  if (!list.getTemplate()) {
    if (Node* ownTemplate = list.findChild(row)) {
      list.setTemplate(*ownTemplate);
    } else {
      part(row).setVisible(false);  // it stays in the layout, since other lists may also use it
      list.setTemplate(*part(row).clone());
    }
  }
  float scrollOffset = list.getPercent() / 100 * hiddenLength(list), rowOffset = 0;
  int rowTag = -1;  // of the first visible row
  for (const auto& child : list.inner().getChildren())
    if (rowTag < 0 || offsetOf(list, *child) <= scrollOffset) {
      rowTag = child->getTag();
      rowOffset = offsetOf(list, *child);
    }
  list.clear();
  pushRows(list, *list.getTemplate());
  list.jumpToPercent(0);  // this also arranges the rows
  if (scrollOffset <= 0) return;
  const Node* sameRow = rowTag < 0 ? nullptr : list.inner().getChildByTag(rowTag);
  if (sameRow) scrollOffset += offsetOf(list, *sameRow) - rowOffset;
  list.jumpToPercent(100 * scrollOffset / std::max(1.f, hiddenLength(list)));
}

void Parts::fillList(std::string_view path, std::string_view row, const Value& records,
                     const Fill& fill) const {
  refill(path, row, [&](ListView& list, const Node& templateNode) {
    for (size_t i = 0; i < records.size(); ++i)
      fill(Row(list.push(templateNode.clone()), i), records[i]);
  });
}

void Parts::fillGrid(std::string_view path, std::string_view cell, const Value& records,
                     const Fill& fill) const {
  refill(path, cell, [&](ListView& list, const Node& templateNode) {
    const float width = list.getContentSize().width;
    const Size size = templateNode.getBoundingBox().size();
    const size_t columns = std::max(1.f, width / size.width);
    const float columnWidth = width / float(columns);
    for (size_t i = 0; i < records.size(); i += columns) {
      auto line = make<Node>();
      line->setContentSize({width, size.height});
      for (size_t column = 0; column < columns && i + column < records.size(); ++column) {
        Node& copy = line->addChild(templateNode.clone());
        const Vec2 middle{columnWidth * (float(column) + 0.5f), size.height / 2};
        copy.setPosition(copy.getPosition() + middle - copy.getBoundingBox().center());
        fill(Row(copy, i + column), records[i + column]);
      }
      list.push(std::move(line));
    }
  });
}

void Parts::fillPanel(std::string_view path, std::string_view cell, const Value& records,
                      const Fill& fill, float gap) const {
  constexpr float kMinGap = 6, kMinNamedScale = 0.8f, kMinScale = 0.6f, kMaxScale = 1.3f,
                  kTallItemHeight = 160;
  Node& panel = part(path);
  const Node* templateNode = &templateFor(*this, panel, cell);
  const auto newFit = [&] {
    const Size itemSize = templateNode->getBoundingBox().size();
    const bool canGrow = itemSize.height < kTallItemHeight && templateNode->findChild("Image_icon");
    return PanelFit(panel.getContentSize(), itemSize, records.size(), gap, canGrow ? kMaxScale : 1);
  };
  PanelFit fit = newFit();
  if (fit.scale < 1) {
    gap = std::min(gap, kMinGap);
    fit = newFit();
  }
  const Ref<Node> namelessItem =
      fit.scale < kMinNamedScale ? copyWithoutName(*templateNode) : nullptr;
  if (namelessItem) {
    templateNode = namelessItem.get();
    fit = newFit();
  }
  if (fit.scale < kMinScale)
    logError("%s is too small for %zu copies of %s: enlarge it in the layout",
             fullName(panel).c_str(), records.size(), templateNode->getName().c_str());
  for (size_t i = 0; i < records.size(); ++i)
    fill(Row(addCopy(panel, *templateNode, fit.middleOf(i), fit.scale), i), records[i]);
}
