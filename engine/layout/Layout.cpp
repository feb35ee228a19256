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

class Builder {
 public:
  explicit Builder(std::string_view name) : name_(name) {}

  void add(std::string_view text) {
    ++number_;
    const size_t indent = std::min(text.find_first_not_of(' '), text.size());
    text = trim(text);
    if (text.empty() || text[0] == '#') return;

    // What is indented too far hangs on the nearest node above; a second root on the first.
    size_t depth = std::min(indent / 2, path_.size());
    if (depth * 2 != indent || (depth == 0 && root)) {
      complain("indented wrongly");
      depth = std::clamp<size_t>(depth, root ? 1 : 0, path_.size());
    }
    path_.resize(depth);
    LayoutLine line("Node");  // a line that cannot be read still holds its children
    attempt([&] { line = LayoutLine(text); });
    place(line);
  }

  Ref<Node> root;

 private:
  void place(const LayoutLine& line) {
    auto* parent = path_.empty() ? nullptr : path_.back();
    const Size room = parent ? parent->getContentSize() : director().getDesignSize();
    auto node = make<Node>();
    attempt([&] { node = makeLayoutNode(line, room); });
    node->setName(line.name);
    node->setAnchorPoint(parent ? Vec2{0.5f, 0.5f} : Vec2{});
    node->setPosition(line.place.value_or(parent ? Vec2{room.width, room.height} / 2 : Vec2{}));
    auto* view = dynamic_cast<ScrollView*>(node.get());
    auto* list = dynamic_cast<ListView*>(node.get());
    path_.push_back(view && !list ? &view->inner() : node.get());
    for (auto& [key, value] : line.attributes)
      attempt([&] { setLayoutAttribute(*node, line, key, value); });
    if (auto* rows = dynamic_cast<ListView*>(parent))
      rows->push(node);
    else if (parent)
      parent->addChild(node, node->getLocalZOrder());
    else
      root = node;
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

  std::string name_;
  int number_ = 0;
  std::vector<Node*> path_;  // what holds the next line's node, by depth
};

}  // namespace

Ref<Node> parseLayout(std::string_view text, std::string_view nameForErrors) {
  Builder builder(nameForErrors);
  for (auto& line : split(text, "\n")) builder.add(line);
  if (!builder.root) logError("%s: nothing in it", std::string(nameForErrors).c_str());
  return builder.root;
}

Ref<Node> loadLayout(std::string_view path) {
  const auto name = withEnding(path, ".layout");
  const auto text = files().read(name);
  if (text) return parseLayout(*text, name);
  logError("no such layout: %s", name.c_str());
  return nullptr;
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
