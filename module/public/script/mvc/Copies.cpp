#include "module/public/script/mvc/Copies.h"

void fillPlaced(const Parts& parts, std::string_view path, std::string_view cell,
                const Value& records, const Parts::Fill& fill) {
  Node& panel = parts.part(path);
  const Node& from = templateFor(parts, panel, cell);
  const auto [width, height] = panel.getContentSize();
  for (size_t i = 0; i < records.size(); ++i)
    fill(Row(addCopy(panel, from, {width / 2, height / 2}), i), records[i]);
}

Node& templateFor(const Parts& parts, Node& panel, std::string_view cell) {
  Node* const inside = panel.findChild(cell);
  Node& from = inside ? *inside : parts.part(cell);
  const Children before = panel.getChildren();
  for (const auto& old : before)
    if (old != &from && old->getName() == from.getName()) panel.removeChild(*old);
  from.setVisible(false);
  return from;
}

Node& addCopy(Node& panel, const Node& from, Vec2 middle, float scale) {
  Node& copy = panel.addChild(from.clone());
  copy.setVisible(true);
  copy.setScale(copy.getScaleX() * scale, copy.getScaleY() * scale);
  copy.setPosition(copy.getPosition() + middle - copy.getBoundingBox().center());
  return copy;
}
