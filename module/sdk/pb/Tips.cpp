#include "module/sdk/pb/Tips.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"

namespace {

// The first of these fields that the reply has. It checks the names, since reading a field that the
// type doesn't have would log an error.
Value firstField(const Value& reply, std::initializer_list<std::string_view> names) {
  for (const Field& field : reply.fields())
    if (std::ranges::find(names, field.name) != names.end()) return field.value;
  return {};
}

}  // namespace

int resultCode(const Value& reply) {
  const Value result = firstField(reply, {"result", "resultId", "isSucc", "failId", "failType"});
  if (result.isNumber()) return int(result.toInt());
  return result.isNull() || result.toBool() ? 0 : -1;
}

TipTable::TipTable(std::string_view descriptorFile) {
  const std::string path = replaceExtension(descriptorFile, ".tips");
  std::string name;
  for (const std::string& line : split(files().read(path).value_or(""), "\n")) {
    const std::string trimmed(trim(line));
    const size_t space = trimmed.find(' ');
    if (trimmed.empty() || trimmed[0] == '#') continue;
    if (line[0] != ' ')
      name = trimmed;
    else if (space == trimmed.npos ||
             !textsByReply_[name]
                  .emplace(trimmed.substr(0, space), trimmed.substr(space + 1))
                  .second)
      logError("%s: this line has no text, or its code is used twice: %s", path.c_str(),
               trimmed.c_str());
  }
}

// For a reply that couldn't be decoded, the row "unreadable" is used.
std::string TipTable::tableText(std::string_view name, const Value& reply) const {
  const auto rows = textsByReply_.find(name);
  if (rows == textsByReply_.end()) return "";
  const std::string code = reply.isNull() ? "unreadable" : std::to_string(resultCode(reply));
  for (const auto& [field, value] : reply.fields())
    if (const auto row = rows->second.find(code + "," + std::string(field) + "=" + value.toText());
        row != rows->second.end())
      return row->second;
  auto row = rows->second.find(code);
  if (row == rows->second.end() && resultCode(reply) != 0) row = rows->second.find("else");
  return row == rows->second.end() ? "" : row->second;
}

std::string TipTable::text(std::string_view name, const Value& reply,
                           const Tips& screenTips) const {
  const int code = resultCode(reply);
  if (const auto tip = screenTips.find(code); tip != screenTips.end()) return tip->second;
  std::string text = tableText(name, reply);
  if (text.empty() && code != 0) {
    text = firstField(reply, {"msg", "failMsg", "tip"}).toText();
    if (!text.empty()) return text;
    logWarn("%s was refused without a reason", std::string(name).c_str());
    const auto fallback = screenTips.find(kNoText);
    return fallback == screenTips.end() ? "" : fallback->second;
  }
  for (const Field& field : reply.fields())
    if (text.find('{') != text.npos)
      text = replaceAll(text, "{" + std::string(field.name) + "}", field.value.toText());
  return text;
}
