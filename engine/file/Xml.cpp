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
