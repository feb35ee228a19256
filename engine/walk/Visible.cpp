/*
 * Searches the running scene for nodes that are visible on the screen, and prints them. A search
 * starts with the whole design area. On its way down it goes from front to back, narrows the area
 * at clipping nodes and counts matches until the wanted one. Printing narrows the area in the same
 * way and uses the same test for visibility, so that both agree on which nodes are on the screen.
 * Nothing is kept between calls: each goes through the tree anew.
 */
#include "engine/walk/Visible.h"

#include <cxxabi.h>

#include <cstdlib>
#include <ranges>
#include <typeinfo>

#include "engine/core/Text.h"
#include "engine/scene/Director.h"
#include "engine/ui/ScrollView.h"

namespace {

std::string className(const Node& node) {
  int status = 0;
  // The demangled name is allocated with malloc, hence std::free.
  std::unique_ptr<char, void (*)(void*)> name(
      abi::__cxa_demangle(typeid(node).name(), nullptr, nullptr, &status), std::free);
  if (!name) return "Node";
  std::string_view qualifiedName = name.get();
  // Keeps what follows the last colon: "ui::Button" gives "Button". Without a colon, rfind returns
  // npos, and npos + 1 is 0, so the whole name stays.
  return std::string(qualifiedName.substr(qualifiedName.rfind(':') + 1));
}

// What to search: a path, how many matches are left to find, and whether names of classes match,
// too.
struct Search {
  const std::vector<std::string> path;
  int remainingMatchCount;
  bool matchesClasses;
};

// The last name of a path is the node's own. The names before it belong to its ancestors.
bool isMatch(const Node& node, const Search& search) {
  const auto& path = search.path;
  auto hasNameAndText = [&](const Node& candidate, std::string_view nameAndText) {
    // Without an equals sign, the separator is the size: the whole string is the name, and no text
    // is required. Only the first sign separates, so the text itself may contain others.
    const size_t separator = std::min(nameAndText.find('='), nameAndText.size());
    const auto name = nameAndText.substr(0, separator);
    if (candidate.getName() != name && !(search.matchesClasses && className(candidate) == name))
      return false;
    return separator == nameAndText.size() ||
           showsText(candidate, nameAndText.substr(separator + 1));
  };
  if (!hasNameAndText(node, path.back())) return false;
  auto* ancestor = node.getParent();
  // Looks outwards for the nearest ancestor that fits each name; levels between them may be
  // skipped. For "A/B/C", the node is C, B is searched from its parent upwards, and A above that
  // B. Taking the nearest one leaves the most ancestors for the remaining names, so no other
  // choice has to be tried.
  for (auto& name : path | std::views::reverse | std::views::drop(1)) {
    while (ancestor && !hasNameAndText(*ancestor, name)) ancestor = ancestor->getParent();
    if (!ancestor) return false;
    ancestor = ancestor->getParent();
  }
  return true;
}

Rect screenArea() {
  const Size size = director().getDesignSize();
  return {0, 0, size.width, size.height};
}

// Whether at least half of the box is in the visible area, or the box covers at least half of that
// area.
bool isMostlyVisible(const Rect& box, const Rect& visibleArea) {
  // An empty box has no area to compare: 0 >= 0 would make it visible anywhere.
  if (box.empty()) return visibleArea.contains(box.center());
  auto areaSize = [](const Rect& rect) { return rect.width * rect.height; };
  // If 40 of the 100 columns of a 100x100 box are inside, 4000 is less than 5000, and it doesn't
  // count. A 2000x2000 box around an area of 800x600 counts, because the area is the smaller one:
  // 480000 >= 240000.
  return areaSize(box.intersected(visibleArea)) >=
         std::min(areaSize(box), areaSize(visibleArea)) / 2;
}

Rect visibleAreaOf(const Node& node, const Rect& parentArea) {
  return node.isClipping() ? parentArea.intersected(worldBox(node)) : parentArea;
}

bool isScrolledNode(const Node& node) {
  auto* view = dynamic_cast<const ScrollView*>(node.getParent());
  return view && &view->innerNode() == &node;
}

// The children from front to back. But if nodes are side by side, the first one comes first: the
// rows of a list, and nodes with the same name.
std::vector<Ref<Node>> childrenInSearchOrder(const Node& node) {
  const auto drawingOrder = node.getChildren();
  std::vector<Ref<Node>> children(drawingOrder.begin(), drawingOrder.end());
  if (isScrolledNode(node)) return children;
  std::ranges::reverse(children);
  const auto areSideBySideCopies = [](const Ref<Node>& front, const Ref<Node>& back) {
    return !front->getName().empty() && front->getName() == back->getName() &&
           isItselfVisible(*front) && isItselfVisible(*back) &&
           worldBox(*front).intersected(worldBox(*back)).empty();
  };
  // Turns each run of side-by-side copies back into drawing order. If a, b1, b2 are drawn in this
  // order, the reversed list is b2, b1, a, and the result is b1, b2, a. Only neighbours are
  // compared, so a third copy joins the run even if it overlaps the first.
  for (auto groupStart = children.begin(); groupStart != children.end();) {
    auto groupEnd = groupStart + 1;
    while (groupEnd != children.end() && areSideBySideCopies(*(groupEnd - 1), *groupEnd))
      ++groupEnd;
    std::reverse(groupStart, groupEnd);
    groupStart = groupEnd;
  }
  return children;
}

// Returns the match that reduces the count to 0.
Node* findMatch(Node& node, const Rect& visibleArea, Search& search) {
  if (!isItselfVisible(node)) return nullptr;
  bool isChecked = false;
  // Checks the node once at most: the exchange makes later calls return false. The decrement comes
  // last, so that only a node that matches and is mostly visible is counted.
  auto completesSearch = [&] {
    return !std::exchange(isChecked, true) && isMatch(node, search) &&
           isMostlyVisible(worldBox(node), visibleArea) && --search.remainingMatchCount == 0;
  };
  // Clipping limits the descendants of a node. The node itself is still measured against the area
  // of its parent.
  const auto childArea = visibleAreaOf(node, visibleArea);
  for (auto& child : childrenInSearchOrder(node)) {
    // Children with a negative order are behind their parent, so the parent has its turn before
    // the first of them. Without such children, it is checked after the loop.
    if (child->getLocalZOrder() < 0 && completesSearch()) return &node;
    if (auto* found = findMatch(*child, childArea, search)) return found;
  }
  return completesSearch() ? &node : nullptr;
}

// "Panel#2/Button" is the button in the second panel.
Node* findIn(Node& root, std::string_view path) {
  // Only a slash after the number sign starts a second search, inside the node found first. A
  // slash before it belongs to the path of one search: "Panel/Button#2" is the second button found
  // in any panels.
  const size_t numberSign = std::min(path.find('#'), path.size()),
               slash = path.find('/', numberSign);
  const int matchNumber =
      numberSign == path.size() ? 1 : int(toNumber(path.substr(numberSign + 1), 1));
  // The first pass goes through the whole tree by name. Only if it finds too few matches, a second
  // one accepts classes as well, and counts from the beginning.
  for (const bool matchesClasses : {false, true}) {
    Search search{split(path.substr(0, numberSign), "/"), matchNumber, matchesClasses};
    if (auto* found = findMatch(root, screenArea(), search))
      return slash == path.npos ? found : findIn(*found, path.substr(slash + 1));
  }
  return nullptr;
}

bool fitsPattern(std::string_view text, std::string_view pattern) {
  const size_t star = pattern.find('*');
  if (star == pattern.npos) return text == pattern;
  if (!text.starts_with(pattern.substr(0, star))) return false;
  pattern.remove_prefix(star + 1);
  // Tries each length for the star, from nothing to the rest of the text. For "abcd" and "ab*d",
  // the remaining pattern "d" doesn't fit "cd", but then fits "d".
  for (size_t i = star; i <= text.size(); ++i)
    if (fitsPattern(text.substr(i), pattern)) return true;
  return false;
}

// Leaves out nodes without a name, unless they display something that their parent doesn't.
void appendTree(const Node& node, const Rect& visibleArea, int depth, std::string& lines) {
  if (!isItselfVisible(node)) return;
  const auto* parent = node.getParent();
  const auto text = node.describeSelf();
  const bool isListed =
      !parent || !node.getName().empty() || !(text.empty() || text == parent->describeSelf());
  // The depth grows only with a printed line, so the children of a node that is left out are
  // indented as if they were in its place.
  if (isListed && isMostlyVisible(worldBox(node), visibleArea))
    lines += std::string(size_t(depth++) * 2, ' ') + describeNode(node) + "\n";
  for (auto& child : node.getChildren())
    appendTree(*child, visibleAreaOf(node, visibleArea), depth, lines);
}

}  // namespace

bool isItselfVisible(const Node& node) {
  return node.isVisible() && node.getScaleX() != 0 && node.getScaleY() != 0;
}

Node* findVisible(std::string_view path) {
  auto* scene = director().getRunningScene();
  return scene ? findIn(*scene, path) : nullptr;
}

Rect worldBox(const Node& node) {
  if (node.getContentSize().empty()) return node.getCascadeBoundingBox();
  return node.transformToWorld().apply(boxOf(node));
}

std::vector<Node*> tappableNodes(Node& node) {
  std::vector<Node*> nodes;
  // A hidden node ends the descent, so its descendants are left out even if they are visible
  // themselves.
  if (!isItselfVisible(node)) return nodes;
  if (node.isTouchEnabled()) nodes.push_back(&node);
  for (const auto& child : node.getChildren())
    for (Node* descendant : tappableNodes(*child)) nodes.push_back(descendant);
  return nodes;
}

bool showsText(const Node& node, std::string_view pattern) {
  if (!isItselfVisible(node)) return false;
  return fitsPattern(node.describeSelf(), pattern) ||
         std::ranges::any_of(node.getChildren(),
                             [&](auto& child) { return showsText(*child, pattern); });
}

std::string describeNode(const Node& node) {
  const Rect box = worldBox(node);
  std::string line = node.getName().empty() ? "-" : node.getName();
  line += " " + className(node);
  if (auto text = node.describeSelf(); !text.empty())
    line += " \"" + replaceAll(text, "\n", "\\n") + "\"";
  return line +
         textf(" @%.0f,%.0f %.0fx%.0f", box.center().x, box.center().y, box.width, box.height);
}

std::string visibleTree() {
  std::string lines;
  if (auto* scene = director().getRunningScene()) appendTree(*scene, screenArea(), 0, lines);
  return lines;
}
