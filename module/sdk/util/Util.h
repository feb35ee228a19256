// Small things that the program knows of its device, beyond what VQInterface answers.
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/core/Object.h"

class Util : public Object {
 public:
  // Tells this installation from others; 14 digits.
  std::string getClientMarkId() const { return ownId("install_id", "N#############"); }
  // An id that the installation draws for itself and keeps: "#" is a digit, "N" one that is not 0
  // and "X" a hexadecimal one.
  std::string ownId(std::string_view key, std::string pattern) const;

  // Whether the host has an ability by that name; asked once.
  bool supportFunction(const std::string& name);
  std::string getGoldDes() const;  // what players of this platform call gold

  // "host:port" through which requests have to go on an old operator's network, else "".
  std::string wapProxy() const;
  // Archives of updates that nobody came back for in 30 days, and adverts that nobody saw.
  void delUnuseTempZip() const;

 private:
  std::map<std::string, bool> abilities_;
};

Util& util();
