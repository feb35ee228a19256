/*
 * Loads a table into a list of records. loadcsv() splits the text into lines, fieldsOf() cuts each
 * line into raw texts, and parseField() converts each text by the type of its column. Since lines
 * are split first, a quoted field can't contain a line break.
 */
#include "module/public/script/utils/Csv.h"

#include <cmath>
#include <optional>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/file/Json.h"

namespace {

// Removes a field in quotation marks from the start of the line, and returns its text. In such a
// field, "" means one quotation mark.
std::optional<std::string> takeQuotedField(std::string_view& line) {
  // From "a ""b""",5 it takes a "b" and leaves ,5 in the line. A missing closing mark, or text
  // between that mark and the next comma, is an error.
  std::string field;
  line.remove_prefix(1);
  while (true) {
    const size_t end = line.find('"');
    if (end == line.npos) return {};
    field += line.substr(0, end);
    line.remove_prefix(end + 1);
    if (!line.starts_with('"')) break;
    field += '"';
    line.remove_prefix(1);
  }
  if (!line.empty() && line[0] != ',') return {};
  return field;
}

// Returns nothing if the quotation marks are wrong.
std::optional<std::vector<std::string>> fieldsOf(std::string_view line) {
  std::vector<std::string> fields;
  while (!line.empty()) {
    if (line[0] == '"') {
      const auto field = takeQuotedField(line);
      if (!field) return {};
      fields.push_back(*field);
    } else {
      fields.emplace_back(line.substr(0, line.find(',')));
      line.remove_prefix(fields.back().size());
    }
    // Removes the comma. If nothing follows it, no empty last field is added; loadcsv() fills that
    // up.
    if (!line.empty()) line.remove_prefix(1);
  }
  return fields;
}

Value parseField(const std::string& text, std::string_view type, const std::string& path) {
  // Rounds halves up: 2.5 gives 3, and -2.5 gives -2.
  if (type == "int") return int64_t(std::floor(toNumber(text) + 0.5));
  if (type == "double") return toNumber(text);
  if (type == "string") return trim(text);
  if (type == "json") return text.empty() ? Value() : parseJson(text, path);
  return text;
}

}  // namespace

Value loadcsv(const std::string& path) {
  // A file that can't be read counts as empty, and so gives an empty list.
  const auto lines = split(replaceAll(files().read(path).value_or(""), "\r", ""), "\n");
  Value records = Value::list();
  if (lines.size() < 4) return records;
  // These two lines are split at every comma, so quotation marks have no effect in them.
  const auto types = split(lines[1], ","), names = split(lines[2], ",");
  for (size_t i = 3; i < lines.size(); ++i) {
    if (lines[i].empty()) continue;
    auto fields = fieldsOf(lines[i]);
    if (!fields) {
      logError("%s:%zu: skipped, since its quotation marks are wrong", path.c_str(), i + 1);
      continue;
    }
    // Missing fields become empty texts, and surplus ones are dropped.
    fields->resize(names.size());
    Value record = Value::record();
    for (size_t column = 0; column < names.size() && column < types.size(); ++column)
      record.set(trim(names[column]), parseField((*fields)[column], trim(types[column]), path));
    records.push(record);
  }
  return records;
}
