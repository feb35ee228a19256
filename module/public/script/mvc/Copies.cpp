#include "module/public/script/mvc/Copies.h"

void fillPlaced(const Parts& parts, std::string_view path, std::string_view cell,
                const Value& records, const Parts::Fill& fill) {
  Node& panel = parts.part(path);
  const Node& templateNode = templateFor(parts, panel, cell);
  const auto [width, height] = panel.getContentSize();
  for (size_t i = 0; i < records.size(); ++i)
    fill(Row(addCopy(panel, templateNode, {width / 2, height / 2}), i), records[i]);
}

Node& templateFor(const Parts& parts, Node& panel, std::string_view cell) {
  Node* const ownTemplate = panel.findChild(cell);
  Node& templateNode = ownTemplate ? *ownTemplate : parts.part(cell);
  const Children oldChildren = panel.getChildren();
  for (const auto& child : oldChildren)
    if (child != &templateNode && child->getName() == templateNode.getName())
      panel.removeChild(*child);
  templateNode.setVisible(false);
  return templateNode;
}

Node& addCopy(Node& panel, const Node& templateNode, Vec2 middle, float scale) {
  Node& copy = panel.addChild(templateNode.clone());
  copy.setVisible(true);
  copy.setScale(copy.getScaleX() * scale, copy.getScaleY() * scale);
  copy.setPosition(copy.getPosition() + middle - copy.getBoundingBox().center());
  return copy;
}
