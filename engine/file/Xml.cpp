/*
 * Parses XML texts with pugixml and copies what is needed into Values, so that the results don't
 * depend on the parsed document.
 */
#include "engine/file/Xml.h"

#include <pugixml.hpp>

Value xmlAttributes(std::string_view text) {
  pugi::xml_document document;
  document.load_buffer(text.data(), text.size());
  const pugi::xml_node element = document.document_element();
  if (!element) return {};
  Value record = Value::record();
  for (const pugi::xml_attribute& attribute : element.attributes())
    record.set(attribute.name(), attribute.value());
  return record;
}

Value xmlLeaves(std::string_view text) {
  struct Walker : pugi::xml_tree_walker {
    Value leaves = Value::list();
    bool for_each(pugi::xml_node& node) override {
      // The text of an element is a child node too, so only children that are elements count:
      // <a>x</a> is a leaf.
      const bool hasChildElements =
          node.find_child([](auto child) { return child.type() == pugi::node_element; });
      if (node.type() == pugi::node_element && !hasChildElements)
        leaves.push({{"name", node.name()}, {"text", node.text().get()}});
      // Returning false would end the traversal.
      return true;
    }
  } walker;
  pugi::xml_document document;
  document.load_buffer(text.data(), text.size());
  document.traverse(walker);
  return walker.leaves;
}
