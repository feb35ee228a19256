#include "engine/layout/Layout.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/layout/LayoutNodes.h"
#include "engine/scene/Director.h"
#include "engine/ui/ListView.h"

namespace {

constexpr float kLayoutHeight = 720;

constexpr int kMaxDepth = 8;  // nested layouts; if there are more, a layout contains itself

// Returns the file of the layout that a line includes, or "" for other lines. There are two forms:
// "Layout Panel_item public/res/ItemCell", or "ItemCell Panel_item" for a file in a search path.
std::string includedFile(const LayoutLine& line) {
  if (line.kind == "Layout") return replaceExtension(line.picture(0), ".layout");
  const auto file = line.kind + ".layout";
  return isLayoutKind(line.kind) || files().find(file).empty() ? "" : file;
}

class Builder {
 public:
  // If a layout is included, 'includedBy' is the line that includes it. That line sets its size,
  // position, text and tint.
  explicit Builder(std::string_view name, Size space, const LayoutLine* includedBy = nullptr,
                   int depth = 0)
      : name_(name), space_(space), includedBy_(includedBy), depth_(depth) {}

  Ref<Node> build(std::string_view text) {
    for (auto& line : split(text, "\n")) add(line);
    if (!root_) logError("%s: the layout is empty", name_.c_str());
    return root_;
  }

  // The node of an included layout that gets the children of the including line.
  Node* contentNode = nullptr;

 private:
  void add(std::string_view text) {
    ++lineNumber_;
    const size_t indent = std::min(text.find_first_not_of(' '), text.size());
    text = trim(text);
    if (text.empty() || text[0] == '#') return;

    // A line that is indented too far becomes a child of the nearest node above. A second root
    // becomes a child of the first one.
    size_t depth = std::min(indent / 2, parents_.size());
    if (depth * 2 != indent || (depth == 0 && root_)) {
      logLineError("wrong indentation: two spaces per level, and only one root");
      depth = std::clamp<size_t>(depth, root_ ? 1 : 0, parents_.size());
    }
    parents_.resize(depth);
    LayoutLine line("Node");  // a line with an error can still have children
    attempt([&] { line = LayoutLine(text); });
    if (!root_) {
      contentName_ = line.attribute("inside");
      captionName_ = line.attribute("caption");
      tintedName_ = line.attribute("tinted");
    }
    if (includedBy_) applyIncludingLine(line);
    addNode(std::move(line));
  }

  // The first line of an included layout may name the nodes that get the size, the text and the
  // tint of the including line ("inside", "caption", "tinted"). By default its root gets them.
  bool isTarget(const std::string& name, const LayoutLine& line) const {
    return name.empty() ? !root_ : name == line.name;
  }
  void applyIncludingLine(LayoutLine& line) const {
    if (isTarget(captionName_, line) && !includedBy_->text.empty()) line.text = includedBy_->text;
    if (const auto tint = includedBy_->attribute("tint");
        !tint.empty() && isTarget(tintedName_, line))
      line.attributes.emplace_back(tintedName_.empty() ? "tint" : "color", tint);
    if (!isTarget(contentName_, line)) return;
    if (includedBy_->size != Size{}) line.size = includedBy_->size;
    if (includedBy_->position) line.position = includedBy_->position;
  }

  void addNode(LayoutLine line) {
    auto* parent = parents_.empty() ? nullptr : parents_.back();
    const Size space = parent ? parent->getContentSize() : space_;
    // Negative sizes are relative to the available space.
    if (line.size.width < 0) line.size.width += space.width;
    if (line.size.height < 0) line.size.height += space.height;
    auto node = make<Node>();
    Node* holder = nullptr;  // the node that gets the children of this line
    attempt([&] {
      if (const auto file = includedFile(line); !file.empty())
        node = makeIncluded(file, line, space, holder);
      else
        node = makeLayoutNode(line, space);
    });
    if (!holder) holder = node.get();
    if (isTarget(contentName_, line)) contentNode = holder;
    if (!line.name.empty()) {
      // Only the including line's name is used, so that several windows have different names.
      holder->setName("");
      node->setName(line.name);
    }
    node->setAnchorPoint(parent ? Vec2{0.5f, 0.5f} : Vec2{});
    const LayoutPosition defaultPosition{parent ? Vec2{0.5f, 0.5f} : Vec2{}, {}};
    node->setPosition(line.position.value_or(defaultPosition).in(space));
    auto* view = dynamic_cast<ScrollView*>(holder);
    auto* list = dynamic_cast<ListView*>(holder);
    parents_.push_back(view && !list ? &view->inner() : holder);
    for (auto& [key, value] : line.attributes)
      attempt([&] { setLayoutAttribute(*node, line, key, value); });
    if (auto* parentList = dynamic_cast<ListView*>(parent))
      parentList->push(node);
    else if (parent)
      parent->addChild(node, node->getLocalZOrder());
    else
      root_ = node;
  }

  Ref<Node> makeIncluded(const std::string& file, LayoutLine& line, Size space, Node*& holder) {
    const auto text = files().read(file);
    if (!text) throw LayoutError("missing layout: " + file);
    if (depth_ == kMaxDepth) throw LayoutError("the layout contains itself: " + file);
    Builder builder(file, space, &line, depth_ + 1);
    auto node = builder.build(*text);
    if (!node) return make<Node>();
    holder = builder.contentNode;
    if (holder != node.get()) line.position.reset();  // the position was for the inner node
    return node;
  }

  template <class Callback>
  void attempt(Callback callback) {
    try {
      callback();
    } catch (const LayoutError& error) {
      logLineError(error.what());
    }
  }

  void logLineError(const std::string& what) {
    logError("%s:%d: %s", name_.c_str(), lineNumber_, what.c_str());
  }

  const std::string name_;
  const Size space_;
  const LayoutLine* const includedBy_;
  const int depth_;
  Ref<Node> root_;
  std::string contentName_, captionName_, tintedName_;
  int lineNumber_ = 0;
  std::vector<Node*> parents_;  // the possible parents of the next line's node, by depth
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
  auto container = make<Node>();
  for (const std::string& path : paths) container->addChild(loadLayout(path));
  return container;
}

void fitToScreen(Node& node, Fit fit) {
  const float height = director().getDesignSize().height;
  switch (fit) {
    case Fit::Top:
      return node.setPositionY(node.getPositionY() + height - kLayoutHeight);
    case Fit::Middle:
      return node.setPositionY(node.getPositionY() + (height - kLayoutHeight) / 2);
    case Fit::Height:
      return node.setScale(height / kLayoutHeight);
  }
}
