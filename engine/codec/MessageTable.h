// The messages of one protocol module by number and name. Read from a text file that client and
// stand-in server share: a line "package com.vq.proto", then one "id NAME" a line.
#pragma once

#include <map>
#include <string>
#include <string_view>

class MessageTable {
 public:
  // Reads hall2/res/pb/PBMail.ids for "hall2/res/pb/PBMail.pb". What cannot be read is a logged
  // error.
  explicit MessageTable(std::string_view descriptorFile);

  const std::map<int, std::string>& names() const { return names_; }  // LOGIN_REQC by 100000002
  bool has(int id) const { return names_.contains(id); }
  std::string fullName(int id) const;     // com.vq.proto.LOGIN_REQC, or ""
  int idOf(std::string_view name) const;  // of LOGIN_REQC, or 0

 private:
  std::string package_;
  std::map<int, std::string> names_;
  std::map<std::string, int, std::less<>> ids_;
};
