// Creates the binary descriptor set of a few messages, for tests with their own. One statement a
// line:
//   message Fish {
//     optional int32 id = 1;
//     repeated int32 path = 2; packed
//   }
#pragma once

#include <google/protobuf/descriptor.pb.h>

#include <sstream>
#include <string>

#include "engine/core/Text.h"

inline std::string descriptorSet(const std::string& definitions) {
  using Field = google::protobuf::FieldDescriptorProto;
  google::protobuf::FileDescriptorSet set;
  auto* file = set.add_file();
  file->set_name("test.proto");
  std::istringstream lines(definitions);
  for (std::string line; std::getline(lines, line);) {
    std::istringstream words(line);
    std::string label, type, name, equalsSign, fieldNumber, packed;
    words >> label >> type >> name >> equalsSign >> fieldNumber >> packed;
    // In "message Fish {", the second word is the name.
    if (label == "message") file->add_message_type()->set_name(type);
    if (equalsSign != "=") continue;
    Field* field = file->mutable_message_type()->rbegin()->add_field();
    field->set_name(name);
    field->set_number(std::stoi(fieldNumber));
    field->set_label(label == "repeated" ? Field::LABEL_REPEATED : Field::LABEL_OPTIONAL);
    Field::Type scalarType;
    if (Field::Type_Parse("TYPE_" + upper(type), &scalarType))
      field->set_type(scalarType);
    else
      field->set_type_name(type);
    if (!packed.empty()) field->mutable_options()->set_packed(true);
  }
  return set.SerializeAsString();
}
