// The messages of one protocol module, with their numbers and names. They are read from a text file
// that the client and the test servers share: a line "package com.vq.proto", then lines with "id
// NAME".
#pragma once

#include <map>
#include <string>
#include <string_view>

class MessageTable {
 public:
  // Reads hall2/res/pb/PBMail.ids for "hall2/res/pb/PBMail.pb". Logs an error if it can't be read.
  explicit MessageTable(std::string_view descriptorFile);

  // For example LOGIN_REQC by 100000002.
  const std::map<int, std::string>& nameById() const { return nameById_; }
  bool has(int id) const { return nameById_.contains(id); }
  std::string fullName(int id) const;     // com.vq.proto.LOGIN_REQC, or ""
  int idOf(std::string_view name) const;  // of LOGIN_REQC, or 0

 private:
  std::string packagePrefix_;
  std::map<int, std::string> nameById_;
  std::map<std::string, int, std::less<>> idByName_;
};
