/*
 * Finds the nodes of a layout by path, and sets their texts, pictures, taps and tabs or fills them
 * with copies for records. find() tries a path exactly, then searches the tree for a single match,
 * and throws if there is none or more than one. fillList() and fillGrid() clone a template inside
 * refillList(), which keeps the scroll position; fillPanel() arranges its copies with PanelFit
 * instead. The `fill` callbacks get a Row with the copy and the index of its record.
 */
#include "module/public/script/mvc/Parts.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/node/Sprite.h"
#include "engine/ui/Button.h"
#include "engine/ui/CheckBox.h"
#include "engine/ui/ListView.h"
#include "module/public/script/mvc/Copies.h"
#include "module/public/script/mvc/PanelFit.h"

namespace {

// Finds all nodes that match a path. There may be other nodes between those that the path names.
struct Search {
  // Matches inside the rows of a list are kept apart, since the names there repeat with each row.
  std::vector<Node*> matches, matchesInRows;

  // Looks for the first name of the path at any depth. Below a node with that name, it goes on
  // with the rest of the path only. A match of the last name is recorded, and its children are
  // still searched, so nested nodes with the same name are found, too.
  void collect(const Node& parent, std::string_view path, bool isInRow = false) {
    const size_t slash = path.find('/');
    const auto* list = dynamic_cast<const ListView*>(parent.getParent());
    const bool holdsRows = list && &list->innerNode() == &parent;
    for (const auto& child : parent.getChildren()) {
      const bool isNameMatch = child->getName() == path.substr(0, slash);
      if (isNameMatch && slash != path.npos) {
        collect(*child, path.substr(slash + 1), isInRow);
        continue;
      }
      if (isNameMatch) (isInRow ? matchesInRows : matches).push_back(child.get());
      collect(*child, path, isInRow || holdsRows);
    }
  }
};

// The node must be below `root`, or the loop runs past the top of the tree. Nodes without a name
// are left out.
std::string pathTo(const Node& node, const Node& root) {
  const Node* namedParent = node.getParent();
  while (namedParent != &root && namedParent->getName().empty())
    namedParent = namedParent->getParent();
  return namedParent == &root ? node.getName() : pathTo(*namedParent, root) + "/" + node.getName();
}

std::string fullPath(const Node& node) {
  const Node* const parent = node.getParent();
  const std::string parentPath = parent ? fullPath(*parent) : "";
  return parentPath + (parentPath.empty() || node.getName().empty() ? "" : "/") + node.getName();
}

// If the template is an item with its name below the picture: returns a copy without the name,
// which needs less height. Otherwise null.
Ref<Node> copyWithoutName(const Node& item) {
  const Node *nameLabel = item.findChild("Text_name"), *icon = item.findChild("Image_icon");
  if (!nameLabel || !icon || nameLabel->getPositionY() >= icon->getPositionY()) return nullptr;
  // The label is taken to be in the middle of a strip at the bottom of the item. With the label at
  // y = 15, the strip is 30 high: an item of 130 becomes 100 high, and an icon at y = 80 moves to
  // 50, as far from the top edge as before.
  const float nameHeight = 2 * nameLabel->getPositionY();
  Ref<Node> copy = item.clone();
  const Size size = copy->getContentSize();
  copy->setContentSize({size.width, size.height - nameHeight});
  for (const auto& child : copy->getChildren())
    child->setPositionY(child->getPositionY() - nameHeight);
  // Hidden but not removed, so a `fill` that sets the name still finds the label.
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
  // Undoes what an earlier call has set, so that the text is measured at its natural width.
  label.setEllipsis(false);
  label.setTextArea({});
  // An empty text may have no width, by which the next line would divide.
  const float textWidth = std::max(1.f, label.getContentSize().width);
  label.setScaleX(std::clamp(maxWidth / textWidth, minScale, 1.f));
  // Numbers leave here, since their `minScale` is 0, so the division below can't be by zero.
  if (textWidth * minScale <= maxWidth) return;
  // The area is in unscaled units. For a limit of 90, it is 120 wide, which the scale of 0.75
  // squeezes to 90.
  label.setTextArea({maxWidth / minScale, 0});
  label.setEllipsis(true);
}

// A list scrolls on one axis only. On the other one, both sizes are the same.
float maxScrollOffset(const ListView& list) {
  const Size innerSize = list.getInnerSize(), visibleSize = list.getContentSize();
  return innerSize.width - visibleSize.width + innerSize.height - visibleSize.height;
}

// The scroll offset at which this row is the first visible one.
float scrollOffsetOf(const ListView& list, const Node& row) {
  // In a vertical list this is the distance from the top of the content down to the row: with a
  // content height of 1000 and the row's upper edge at 700, it is 300.
  const Rect area = row.getBoundingBox();
  return area.x + list.getInnerSize().height - area.top();
}

}  // namespace

std::vector<Node*> Parts::findAll(std::string_view path) const {
  Search search;
  search.collect(*root_, path);
  // Rows count only if nothing outside of them matches, so a node of the layout isn't ambiguous
  // just because a list has filled in rows with the same name.
  return search.matches.empty() ? search.matchesInRows : search.matches;
}

// First tries the path as the complete path from the root. So a node can be found even if others
// have the same name.
Node& Parts::find(std::string_view path) const {
  if (Node* exactMatch = root_->findChild(path)) return *exactMatch;
  const auto matches = findAll(path);
  if (matches.size() == 1) return *matches[0];
  const Node* namedNode = root_;  // for the message; most layouts call their first node "root"
  // Climbs past nodes without a name or called "root" until one says which layout it is.
  for (const Node* node = root_; node && namedNode->getName() == "root"; node = node->getParent())
    if (!node->getName().empty()) namedNode = node;
  const std::string messageStart = "\"" + namedNode->getName() + "\" has ", searchedPath(path);
  if (matches.empty()) throw ProgramError(messageStart + "no such child: " + searchedPath);
  throw ProgramError(messageStart + "more than one " + searchedPath + ": " +
                     pathTo(*matches[0], *root_) + " and " + pathTo(*matches[1], *root_));
}

void Parts::setText(std::string_view path, const Value& text, float maxWidth) const {
  constexpr float kButtonPadding = 24;
  withPart(path, [&](Node& node) {
    auto* const button = dynamic_cast<Button*>(&node);
    Label& label = button ? button->caption() : part<Label>(path);
    label.setText(text.toText());
    // A button's caption is limited by the button even if the caller gives no width: 200 wide
    // leaves 176. Other labels without a limit are not fitted.
    const float widthLimit =
        button && maxWidth <= 0 ? node.getContentSize().width - kButtonPadding : maxWidth;
    if (widthLimit > 0) fitText(label, widthLimit);
  });
}

void Parts::setPicture(std::string_view path, std::string_view picture) const {
  withPart(path, [&](Node& node) {
    if (auto* button = dynamic_cast<Button*>(&node)) return button->setPictures(picture);
    part<Sprite>(path).setPicture(picture);
  });
}

void Parts::setEnabled(std::string_view path, bool enabled) const {
  withPart<Control>(path, [&](Control& control) {
    control.setEnabled(enabled);
    control.setBright(enabled);
  });
}

void Parts::click(std::string_view path, SoundCue cue, std::function<void()> act) const {
  withPart(path, [&](Node& node) { onTapWithCue(node, cue, std::move(act)); });
}

void Row::click(SoundCue cue, std::function<void()> act) const {
  onTapWithCue(node, cue, std::move(act));
}

void Parts::setCheckBox(std::string_view path, bool isOn,
                        std::function<void(bool isOn)> onChange) const {
  withPart<CheckBox>(path, [&](CheckBox& box) {
    // Set before the new handler is in place, so that showing the initial state can't call it.
    box.setSelected(isOn);
    box.onChange = [onChange = std::move(onChange)](bool isSelected) {
      playCue(SoundCue::Click);
      onChange(isSelected);
    };
  });
}

// The button of the chosen tab is disabled, so tapping it again doesn't show the tab twice. The
// handlers keep their own copies of the Parts and the paths, since they run long after this call.
void Parts::setTabs(std::vector<std::string> buttonPaths, std::function<void(size_t tab)> showTab,
                    size_t firstTabIndex) const {
  const auto chooseTab = [*this, buttonPaths, showTab = std::move(showTab)](size_t chosenTab) {
    for (size_t i = 0; i < buttonPaths.size(); ++i) setEnabled(buttonPaths[i], i != chosenTab);
    showTab(chosenTab);
  };
  for (size_t i = 0; i < buttonPaths.size(); ++i)
    click(buttonPaths[i], [chooseTab, i] { chooseTab(i); });
  // Calls `showTab` before setTabs() returns, so whatever it uses must be ready by then.
  chooseTab(firstTabIndex);
}

// Replaces all rows, but keeps what the player sees in place. It notes the first visible row by
// its tag, lets `pushRows` add the new rows, and scrolls so that the row with the same tag is
// where it was. This needs tags that are not negative and stay with their record; otherwise the
// old offset is kept.
void Parts::refillList(std::string_view listPath, std::string_view rowPath,
                       const std::function<void(ListView& list, const Node& row)>& pushRows) const {
  auto& list = part<ListView>(listPath);
  // The list keeps its template, so later calls don't look for `rowPath` again.
  if (!list.getTemplate()) {
    if (Node* ownTemplate = list.findChild(rowPath)) {
      list.setTemplate(*ownTemplate);
    } else {
      part(rowPath).setVisible(false);  // it stays in the layout, since other lists may also use it
      list.setTemplate(*part(rowPath).clone());
    }
  }
  // With a content of 1000 in a visible height of 400, the list can scroll by 600, so 50 percent
  // are an offset of 300. It must be measured before clear() drops the rows.
  float scrollOffset = list.getPercent() / 100 * maxScrollOffset(list), topRowOffset = 0;
  int topRowTag = -1;  // of the first visible row
  // The rows come in order, so the last one that starts at or before the offset wins. If none
  // does, it is the first row.
  for (const auto& child : list.innerNode().getChildren())
    if (topRowTag < 0 || scrollOffsetOf(list, *child) <= scrollOffset) {
      topRowTag = child->getTag();
      topRowOffset = scrollOffsetOf(list, *child);
    }
  list.clear();
  pushRows(list, *list.getTemplate());
  list.jumpToPercent(0);  // this also arranges the rows
  // A list that was at its start stays there, so new rows at the top are seen.
  if (scrollOffset <= 0) return;
  const Node* sameRow = topRowTag < 0 ? nullptr : list.innerNode().getChildByTag(topRowTag);
  // If the row began at 250 with the offset at 300, and new rows above it push it to 350, the
  // offset becomes 400. The row is then cut off by the same 50 as before.
  if (sameRow) scrollOffset += scrollOffsetOf(list, *sameRow) - topRowOffset;
  // If all rows fit, there is nothing to scroll, and the maximum avoids a division by zero.
  list.jumpToPercent(100 * scrollOffset / std::max(1.f, maxScrollOffset(list)));
}

void Parts::fillList(std::string_view listPath, std::string_view rowPath, const Value& records,
                     const FillFunction& fill) const {
  refillList(listPath, rowPath, [&](ListView& list, const Node& templateNode) {
    // A row is already in the list when `fill` gets it.
    for (size_t i = 0; i < records.size(); ++i)
      fill(Row(list.push(templateNode.clone()), i), records[i]);
  });
}

void Parts::fillGrid(std::string_view listPath, std::string_view cellPath, const Value& records,
                     const FillFunction& fill) const {
  refillList(listPath, cellPath, [&](ListView& list, const Node& templateNode) {
    const float width = list.getContentSize().width;
    const Size size = templateNode.getBoundingBox().size();
    // Rounded down, but at least one column. Cells of 120 in a width of 500 give four columns, and
    // each is then 125 wide, so the remaining space is spread evenly.
    const size_t columnCount = std::max(1.f, width / size.width);
    const float columnWidth = width / float(columnCount);
    for (size_t i = 0; i < records.size(); i += columnCount) {
      auto line = make<Node>();
      line->setContentSize({width, size.height});
      // The last line may have fewer cells. They keep the columns of the other lines and are not
      // centred.
      for (size_t column = 0; column < columnCount && i + column < records.size(); ++column) {
        Node& copy = line->addChild(templateNode.clone());
        const Vec2 middle{columnWidth * (float(column) + 0.5f), size.height / 2};
        // Centres the cell in its column by its bounding box, so the template's anchor point
        // doesn't matter.
        copy.setPosition(copy.getPosition() + middle - copy.getBoundingBox().center());
        fill(Row(copy, i + column), records[i + column]);
      }
      list.push(std::move(line));
    }
  });
}

// Makes room in steps, each taken only if the one before wasn't enough: the wanted gap, then a gap
// of at most 6, then items without their names. If the copies are still too small, this is logged,
// but they are shown all the same.
void Parts::fillPanel(std::string_view panelPath, std::string_view cellPath, const Value& records,
                      const FillFunction& fill, float gap) const {
  constexpr float kMinGap = 6, kMinScaleWithNames = 0.8f, kMinScale = 0.6f, kMaxScale = 1.3f,
                  kTallItemHeight = 160;
  Node& panel = part(panelPath);
  const Node* templateNode = &prepareTemplate(*this, panel, cellPath);
  // Captures by reference, so each call uses the current `gap` and `templateNode`.
  const auto calculateFit = [&] {
    const Size itemSize = templateNode->getBoundingBox().size();
    const bool canGrow = itemSize.height < kTallItemHeight && templateNode->findChild("Image_icon");
    return PanelFit(panel.getContentSize(), itemSize, records.size(), gap, canGrow ? kMaxScale : 1);
  };
  PanelFit fit = calculateFit();
  if (fit.scale < 1) {
    gap = std::min(gap, kMinGap);
    fit = calculateFit();
  }
  // `templateNode` may point to this copy until the last clone is made, so the reference must live
  // until the end of the function. It is null if the names fit or the template has no name below a
  // picture.
  const Ref<Node> namelessItem =
      fit.scale < kMinScaleWithNames ? copyWithoutName(*templateNode) : nullptr;
  if (namelessItem) {
    templateNode = namelessItem.get();
    fit = calculateFit();
  }
  if (fit.scale < kMinScale)
    logError("%s is too small for %zu copies of %s: enlarge it in the layout",
             fullPath(panel).c_str(), records.size(), templateNode->getName().c_str());
  for (size_t i = 0; i < records.size(); ++i)
    fill(Row(addCopy(panel, *templateNode, fit.middleOf(i), fit.scale), i), records[i]);
}
