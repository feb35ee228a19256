/*
 * Clones a hidden template into a panel once per record, after prepareTemplate() has removed the
 * copies of an earlier call.
 */
#include "module/public/script/mvc/Copies.h"

void fillAtPositions(const Parts& parts, std::string_view panelPath, std::string_view cellPath,
                     const Value& records, const Parts::FillFunction& fill) {
  Node& panel = parts.part(panelPath);
  const Node& templateNode = prepareTemplate(parts, panel, cellPath);
  const auto [width, height] = panel.getContentSize();
  for (size_t i = 0; i < records.size(); ++i)
    fill(Row(addCopy(panel, templateNode, {width / 2, height / 2}), i), records[i]);
}

Node& prepareTemplate(const Parts& parts, Node& panel, std::string_view cellPath) {
  Node* const templateInPanel = panel.findChild(cellPath);
  Node& templateNode = templateInPanel ? *templateInPanel : parts.part(cellPath);
  // A copy of the list of children, since removeChild() changes the panel's own. Earlier copies
  // are recognized by having the template's name, so `fill` must not rename them.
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
  // Moves the centre of the bounding box to `middle`, whatever the anchor point is. With the
  // position at (10, 10), the box's centre at (30, 40) and `middle` at (100, 100), the copy goes
  // to (80, 70). The scale must be set before, since it changes the box.
  copy.setPosition(copy.getPosition() + middle - copy.getBoundingBox().center());
  return copy;
}
