#include "engine/layout/Layout.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/layout/LayoutNodes.h"
#include "engine/scene/Director.h"
#include "engine/ui/ListView.h"

namespace {

constexpr float kDrawnHeight = 720;

constexpr int kDeepest = 8;  // nested layouts; if there are more, a layout contains itself

// Returns the file of the layout that a line includes, or "" for other lines. There are two forms:
// "Layout Panel_item public/res/ItemCell", or "ItemCell Panel_item" for a file in a search path.
std::string pieceOf(const LayoutLine& line) {
  if (line.kind == "Layout") return replaceExtension(line.picture(0), ".layout");
  const auto file = line.kind + ".layout";
  return isLayoutKind(line.kind) || files().find(file).empty() ? "" : file;
}

class Builder {
 public:
  // If a layout is included, 'includedBy' is the line that includes it. That line sets its size,
  // position, text and tint.
  explicit Builder(std::string_view name, Size room, const LayoutLine* includedBy = nullptr,
                   int depth = 0)
      : name_(name), room_(room), includedBy_(includedBy), depth_(depth) {}

  Ref<Node> build(std::string_view text) {
    for (auto& line : split(text, "\n")) add(line);
    if (!root_) logError("%s: the layout is empty", name_.c_str());
    return root_;
  }

  // The node of an included layout that gets the children of the including line.
  Node* inside = nullptr;

 private:
  void add(std::string_view text) {
    ++number_;
    const size_t indent = std::min(text.find_first_not_of(' '), text.size());
    text = trim(text);
    if (text.empty() || text[0] == '#') return;

    // A line that is indented too far becomes a child of the nearest node above. A second root
    // becomes a child of the first one.
    size_t depth = std::min(indent / 2, path_.size());
    if (depth * 2 != indent || (depth == 0 && root_)) {
      complain("wrong indentation: two spaces per level, and only one root");
      depth = std::clamp<size_t>(depth, root_ ? 1 : 0, path_.size());
    }
    path_.resize(depth);
    LayoutLine line("Node");  // a line with an error can still have children
    attempt([&] { line = LayoutLine(text); });
    if (!root_) {
      insideName_ = line.attribute("inside");
      captionName_ = line.attribute("caption");
      tintedName_ = line.attribute("tinted");
    }
    if (includedBy_) follow(line);
    place(std::move(line));
  }

  // The first line of an included layout may name the nodes that get the size, the text and the
  // tint of the including line ("inside", "caption", "tinted"). By default its root gets them.
  bool isMeant(const std::string& name, const LayoutLine& line) const {
    return name.empty() ? !root_ : name == line.name;
  }
  void follow(LayoutLine& line) const {
    if (isMeant(captionName_, line) && !includedBy_->text.empty()) line.text = includedBy_->text;
    if (const auto tint = includedBy_->attribute("tint");
        !tint.empty() && isMeant(tintedName_, line))
      line.attributes.emplace_back(tintedName_.empty() ? "tint" : "color", tint);
    if (!isMeant(insideName_, line)) return;
    if (includedBy_->size != Size{}) line.size = includedBy_->size;
    if (includedBy_->place) line.place = includedBy_->place;
  }

  void place(LayoutLine line) {
    auto* parent = path_.empty() ? nullptr : path_.back();
    const Size room = parent ? parent->getContentSize() : room_;
    // Negative sizes are relative to the available space.
    if (line.size.width < 0) line.size.width += room.width;
    if (line.size.height < 0) line.size.height += room.height;
    auto node = make<Node>();
    Node* holder = nullptr;  // the node that gets the children of this line
    attempt([&] {
      if (const auto piece = pieceOf(line); !piece.empty())
        node = makePiece(piece, line, room, holder);
      else
        node = makeLayoutNode(line, room);
    });
    if (!holder) holder = node.get();
    if (isMeant(insideName_, line)) inside = holder;
    if (!line.name.empty()) {
      // Only the including line's name is used, so that several windows have different names.
      holder->setName("");
      node->setName(line.name);
    }
    node->setAnchorPoint(parent ? Vec2{0.5f, 0.5f} : Vec2{});
    const LayoutPlace usual{parent ? Vec2{0.5f, 0.5f} : Vec2{}, {}};
    node->setPosition(line.place.value_or(usual).in(room));
    auto* view = dynamic_cast<ScrollView*>(holder);
    auto* list = dynamic_cast<ListView*>(holder);
    path_.push_back(view && !list ? &view->inner() : holder);
    for (auto& [key, value] : line.attributes)
      attempt([&] { setLayoutAttribute(*node, line, key, value); });
    if (auto* rows = dynamic_cast<ListView*>(parent))
      rows->push(node);
    else if (parent)
      parent->addChild(node, node->getLocalZOrder());
    else
      root_ = node;
  }

  Ref<Node> makePiece(const std::string& file, LayoutLine& line, Size room, Node*& holder) {
    const auto text = files().read(file);
    if (!text) throw LayoutError("missing layout: " + file);
    if (depth_ == kDeepest) throw LayoutError("the layout contains itself: " + file);
    Builder piece(file, room, &line, depth_ + 1);
    auto made = piece.build(*text);
    if (!made) return make<Node>();
    holder = piece.inside;
    if (holder != made.get()) line.place.reset();  // the position was for the inner node
    return made;
  }

  template <class Call>
  void attempt(Call call) {
    try {
      call();
    } catch (const LayoutError& error) {
      complain(error.what());
    }
  }

  void complain(const std::string& what) {
    logError("%s:%d: %s", name_.c_str(), number_, what.c_str());
  }

  const std::string name_;
  const Size room_;
  const LayoutLine* const includedBy_;
  const int depth_;
  Ref<Node> root_;
  std::string insideName_, captionName_, tintedName_;
  int number_ = 0;
  std::vector<Node*> path_;  // the possible parents of the next line's node, by depth
};

}  // namespace

Ref<Node> parseLayout(std::string_view text, std::string_view nameForErrors) {
  return Builder(nameForErrors, director().getDesignSize()).build(text);
}

Ref<Node> loadLayout(std::string_view path) {
  const auto name = replaceExtension(path, ".layout");
  const auto text = files().read(name);
  if (text) return parseLayout(*text, name);
  logError("missing layout: %s", name.c_str());
  return nullptr;
}

Ref<Node> loadLayouts(const std::vector<std::string>& paths) {
  auto all = make<Node>();
  for (const std::string& path : paths) all->addChild(loadLayout(path));
  return all;
}

void fitToScreen(Node& node, Fit fit) {
  const float height = director().getDesignSize().height;
  switch (fit) {
    case Fit::Top:
      return node.setPositionY(node.getPositionY() + height - kDrawnHeight);
    case Fit::Middle:
      return node.setPositionY(node.getPositionY() + (height - kDrawnHeight) / 2);
    case Fit::Height:
      return node.setScale(height / kDrawnHeight);
  }
}
