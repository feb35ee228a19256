// What the player reads when the server answers so. Each protocol module has its table beside its
// messages, PBLogin.tips for PBLogin.pb: the name of a reply, then "code text" a line.
//   real_name
//     1 姓名格式错误
//     6,kind=2 系统繁忙
//     else 系统错误
// 0 is success, {name} a field of the reply; a row may want a value of another field, too. Where no
// row fits, a refusal is told in the reply's own words, if it has any.
#pragma once

#include <climits>
#include <map>
#include <string>
#include <string_view>

#include "engine/core/Value.h"

using Tips = std::map<int, const char*>;  // by code: what one screen says instead
constexpr int kUnsaid = INT_MIN;          // in there: for a refusal that nobody has words for

// 0 when the server agreed, the code of its refusal, or -1 where it gives none.
int codeOf(const Value& reply);

class TipTable {
 public:
  explicit TipTable(std::string_view descriptorFile);  // a module may do without

  std::string text(std::string_view name, const Value& reply, const Tips& own = {}) const;

 private:
  std::string rowOf(std::string_view name, const Value& reply) const;

  std::map<std::string, std::map<std::string, std::string>, std::less<>> replies_;
};
