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

// Of nested layouts. If there are more, a layout contains itself.
constexpr int kMaxInclusionDepth = 8;

// Returns the file of the layout that a line includes, or "" for other lines. There are two forms:
// "Layout Panel_item public/res/ItemCell", or "ItemCell Panel_item" for a file in a search path.
std::string includedFile(const LayoutLine& line) {
  if (line.kind == "Layout") return replaceExtension(line.fileName(0), ".layout");
  const auto file = line.kind + ".layout";
  return isLayoutKind(line.kind) || files().find(file).empty() ? "" : file;
}

class Builder {
 public:
  // If a layout is included, 'includingLine' is the line that includes it. That line sets its size,
  // position, text and tint.
  explicit Builder(std::string_view nameForErrors, Size availableSize,
                   const LayoutLine* includingLine = nullptr, int inclusionDepth = 0)
      : nameForErrors_(nameForErrors),
        availableSizeForRoot_(availableSize),
        includingLine_(includingLine),
        inclusionDepth_(inclusionDepth) {}

  Ref<Node> build(std::string_view text) {
    for (auto& line : split(text, "\n")) addLine(line);
    if (!root_) logError("%s: the layout is empty", nameForErrors_.c_str());
    return root_;
  }

  // The node of an included layout that gets the children of the including line.
  Node* contentNode = nullptr;

 private:
  void addLine(std::string_view text) {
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
    runAndLogErrors([&] { line = LayoutLine(text); });
    if (!root_) {
      contentNodeName_ = line.attribute("inside");
      captionNodeName_ = line.attribute("caption");
      tintedNodeName_ = line.attribute("tinted");
    }
    if (includingLine_) applyIncludingLine(line);
    addNode(std::move(line));
  }

  // The first line of an included layout may name the nodes that get the size, the text and the
  // tint of the including line ("inside", "caption", "tinted"). By default its root gets them.
  bool isNamedOrRoot(const std::string& name, const LayoutLine& line) const {
    return name.empty() ? !root_ : name == line.name;
  }
  void applyIncludingLine(LayoutLine& line) const {
    if (isNamedOrRoot(captionNodeName_, line) && !includingLine_->text.empty())
      line.text = includingLine_->text;
    if (const auto tint = includingLine_->attribute("tint");
        !tint.empty() && isNamedOrRoot(tintedNodeName_, line))
      line.attributes.emplace_back(tintedNodeName_.empty() ? "tint" : "color", tint);
    if (!isNamedOrRoot(contentNodeName_, line)) return;
    if (includingLine_->size != Size{}) line.size = includingLine_->size;
    if (includingLine_->position) line.position = includingLine_->position;
  }

  void addNode(LayoutLine line) {
    auto* parent = parents_.empty() ? nullptr : parents_.back();
    const Size availableSize = parent ? parent->getContentSize() : availableSizeForRoot_;
    // Negative sizes are relative to the available space.
    if (line.size.width < 0) line.size.width += availableSize.width;
    if (line.size.height < 0) line.size.height += availableSize.height;
    auto node = make<Node>();
    Node* nodeForChildren = nullptr;  // the node that gets the children of this line
    runAndLogErrors([&] {
      if (const auto file = includedFile(line); !file.empty())
        node = makeIncludedLayout(file, line, availableSize, nodeForChildren);
      else
        node = makeLayoutNode(line, availableSize);
    });
    if (!nodeForChildren) nodeForChildren = node.get();
    if (isNamedOrRoot(contentNodeName_, line)) contentNode = nodeForChildren;
    if (!line.name.empty()) {
      // Only the including line's name is used, so that several windows have different names.
      nodeForChildren->setName("");
      node->setName(line.name);
    }
    node->setAnchorPoint(parent ? Vec2{0.5f, 0.5f} : Vec2{});
    const LayoutPosition defaultPosition{parent ? Vec2{0.5f, 0.5f} : Vec2{}, {}};
    node->setPosition(line.position.value_or(defaultPosition).in(availableSize));
    auto* scrollView = dynamic_cast<ScrollView*>(nodeForChildren);
    auto* listView = dynamic_cast<ListView*>(nodeForChildren);
    parents_.push_back(scrollView && !listView ? &scrollView->innerNode() : nodeForChildren);
    for (auto& [key, value] : line.attributes)
      runAndLogErrors([&] { setLayoutAttribute(*node, line, key, value); });
    if (auto* parentList = dynamic_cast<ListView*>(parent))
      parentList->push(node);
    else if (parent)
      parent->addChild(node, node->getLocalZOrder());
    else
      root_ = node;
  }

  Ref<Node> makeIncludedLayout(const std::string& file, LayoutLine& line, Size availableSize,
                               Node*& nodeForChildren) {
    const auto text = files().read(file);
    if (!text) throw LayoutError("missing layout: " + file);
    if (inclusionDepth_ == kMaxInclusionDepth)
      throw LayoutError("the layout contains itself: " + file);
    Builder builder(file, availableSize, &line, inclusionDepth_ + 1);
    auto node = builder.build(*text);
    if (!node) return make<Node>();
    nodeForChildren = builder.contentNode;
    if (nodeForChildren != node.get())
      line.position.reset();  // the position was for the inner node
    return node;
  }

  template <class Callback>
  void runAndLogErrors(Callback callback) {
    try {
      callback();
    } catch (const LayoutError& error) {
      logLineError(error.what());
    }
  }

  void logLineError(const std::string& message) {
    logError("%s:%d: %s", nameForErrors_.c_str(), lineNumber_, message.c_str());
  }

  const std::string nameForErrors_;
  const Size availableSizeForRoot_;
  const LayoutLine* const includingLine_;
  const int inclusionDepth_;
  Ref<Node> root_;
  std::string contentNodeName_, captionNodeName_, tintedNodeName_;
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
