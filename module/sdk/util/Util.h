// Information about this installation and its device that VQInterface doesn't provide.
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/core/Object.h"

class Util : public Object {
 public:
  // The id of this installation, with 14 digits.
  std::string getClientMarkId() const { return generatedId("install_id", "N#############"); }
  // A random id that is generated once and then saved. In the pattern, "#" is a digit, "N" a digit
  // other than 0, and "X" a hexadecimal digit.
  std::string generatedId(std::string_view settingKey, std::string pattern) const;

  // Whether the host application has this ability. The answer is cached.
  bool supportFunction(const std::string& name);
  std::string getGoldDes() const;  // the word for gold on this platform

  // The proxy ("host:port") for HTTP requests in old mobile networks (WAP). Otherwise "".
  std::string wapProxy() const;
  // Deletes archives of interrupted updates and pictures of adverts that are older than 30 days.
  void delUnuseTempZip() const;

 private:
  std::map<std::string, bool> abilities_;
};

Util& util();
