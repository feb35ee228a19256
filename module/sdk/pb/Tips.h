// The texts that the player sees for the result codes of replies, mostly for refusals. Each
// protocol module has a table next to its messages, such as PBLogin.tips for PBLogin.proto. Below
// the name of a reply, each line contains a code and a text:
//   real_name
//     1 姓名格式错误
//     6,kind=2 系统繁忙
//     else 系统错误
// Code 0 means success. A row can also require the value of another field, here kind=2. In a text,
// {name} is replaced by that field of the reply. If no row matches a refusal, the text in the reply
// itself is used, if there is one.
#pragma once

#include <climits>
#include <map>
#include <string>
#include <string_view>

#include "engine/core/Value.h"

using Tips = std::map<int, const char*>;    // by code: texts of a screen, which replace the table's
constexpr int kFallbackTextCode = INT_MIN;  // as a code there: for refusals without any text

// Returns 0 if the server agreed, otherwise its code for the refusal, or -1 if it sent none.
int resultCode(const Value& reply);

class TipTable {
 public:
  explicit TipTable(std::string_view descriptorFile);  // the .tips file next to it is optional

  std::string text(std::string_view replyName, const Value& reply,
                   const Tips& screenTips = {}) const;

 private:
  std::string tableText(std::string_view replyName, const Value& reply) const;

  std::map<std::string, std::map<std::string, std::string>, std::less<>> textsByReply_;
};
