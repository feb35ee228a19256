/*
 * Turns the reply of a server into a text for the player. The constructor reads the table once.
 * text() first determines the result code, then tries the texts of the screen, the table, the text
 * in the reply and finally the fallback of the screen. Only texts from the table get their {field}
 * parts filled in.
 */
#include "module/sdk/pb/Tips.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"

namespace {

// The first of these fields that the reply has. It checks the names, since reading a field that the
// type doesn't have would log an error.
Value firstFieldValue(const Value& reply, std::initializer_list<std::string_view> names) {
  // The order of the fields in the reply decides, not the order of the names.
  for (const Field& field : reply.fields())
    if (std::ranges::find(names, field.name) != names.end()) return field.value;
  return {};
}

}  // namespace

// A number is the code itself, so result = 6 gives 6. A reply without such a field counts as
// agreed and gives 0, while isSucc = false gives -1.
int resultCode(const Value& reply) {
  const Value result =
      firstFieldValue(reply, {"result", "resultId", "isSucc", "failId", "failType"});
  if (result.isNumber()) return int(result.toInt());
  return result.isNull() || result.toBool() ? 0 : -1;
}

TipTable::TipTable(std::string_view descriptorFile) {
  const std::string path = replaceExtension(descriptorFile, ".tips");
  std::string replyName;
  for (const std::string& line : split(files().read(path).value_or(""), "\n")) {
    const std::string trimmedLine(trim(line));
    const size_t spaceIndex = trimmedLine.find(' ');
    if (trimmedLine.empty() || trimmedLine[0] == '#') continue;
    // If a code is repeated, emplace() keeps the first text.
    if (line[0] != ' ')
      replyName = trimmedLine;
    else if (spaceIndex == trimmedLine.npos ||
             !textsByReply_[replyName]
                  .emplace(trimmedLine.substr(0, spaceIndex), trimmedLine.substr(spaceIndex + 1))
                  .second)
      logError("%s: this line has no text, or its code is used twice: %s", path.c_str(),
               trimmedLine.c_str());
  }
}

// For a reply that couldn't be decoded, the row "unreadable" is used.
std::string TipTable::tableText(std::string_view replyName, const Value& reply) const {
  const auto rows = textsByReply_.find(replyName);
  if (rows == textsByReply_.end()) return "";
  const std::string code = reply.isNull() ? "unreadable" : std::to_string(resultCode(reply));
  // Rows with a condition go first: for code 6 and kind = 2, the row "6,kind=2" is found before
  // the plain "6".
  for (const auto& [field, value] : reply.fields())
    if (const auto row = rows->second.find(code + "," + std::string(field) + "=" + value.toText());
        row != rows->second.end())
      return row->second;
  auto row = rows->second.find(code);
  // An unreadable reply is null, which gives the code 0, so it doesn't use the "else" row.
  if (row == rows->second.end() && resultCode(reply) != 0) row = rows->second.find("else");
  return row == rows->second.end() ? "" : row->second;
}

std::string TipTable::text(std::string_view replyName, const Value& reply,
                           const Tips& screenTips) const {
  const int code = resultCode(reply);
  if (const auto tip = screenTips.find(code); tip != screenTips.end()) return tip->second;
  std::string text = tableText(replyName, reply);
  if (text.empty() && code != 0) {
    text = firstFieldValue(reply, {"msg", "failMsg", "tip"}).toText();
    if (!text.empty()) return text;
    logWarn("%s was refused without a reason", std::string(replyName).c_str());
    const auto fallback = screenTips.find(kFallbackTextCode);
    return fallback == screenTips.end() ? "" : fallback->second;
  }
  // Replaces {field} by the value of that field. Servers omit fields that are empty.
  for (size_t start = text.find('{'); start != text.npos; start = text.find('{', start)) {
    const size_t end = text.find('}', start);
    if (end == text.npos) break;
    const std::string value = reply[text.substr(start + 1, end - start - 1)].toText();
    // In "Need {n}!" with n = 20, the search goes on at index 7, behind the value, so braces
    // inside a value aren't replaced.
    text.replace(start, end - start + 1, value);
    start += value.size();
  }
  return text;
}
