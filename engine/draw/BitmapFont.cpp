#include "engine/draw/BitmapFont.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"

namespace {

// One line of the text format: a word, then key=value.
class Row {
 public:
  explicit Row(std::string_view line) : line_(trim(line)) {}
  bool is(std::string_view word) const { return line_.substr(0, line_.find(' ')) == word; }
  std::string_view text(std::string_view key) const {
    for (size_t position = line_.find(key); position != line_.npos;
         position = line_.find(key, position + 1)) {
      auto value = line_.substr(position + key.size());
      if (position == 0 || line_[position - 1] != ' ' || !value.starts_with('=')) continue;
      value.remove_prefix(1);
      if (!value.starts_with('"')) return value.substr(0, value.find(' '));
      return value.substr(1, value.find('"', 1) - 1);
    }
    return {};
  }
  float number(std::string_view key) const { return float(toNumber(text(key))); }

 private:
  std::string_view line_;
};

}  // namespace

std::shared_ptr<const BitmapFont> BitmapFont::load(std::string_view file) {
  auto text = files().read(file);
  if (!text) return nullptr;
  auto font = std::make_shared<BitmapFont>();
  std::map<int, Ref<Picture>> pages;
  for (auto& line : split(*text, "\n")) {
    Row row(line);
    if (row.is("common")) {
      font->lineHeight = row.number("lineHeight");
    } else if (row.is("page")) {
      auto picture = std::string(file.substr(0, file.rfind('/') + 1)).append(row.text("file"));
      if (!pictures().has(picture)) return nullptr;
      pages[int(row.number("id"))] = pictures().get(picture);
    } else if (row.is("char")) {
      font->characters[char32_t(row.number("id"))] = {
          pages[int(row.number("page"))],
          {row.number("x"), row.number("y"), row.number("width"), row.number("height")},
          {row.number("xoffset"), row.number("yoffset")},
          row.number("xadvance")};
    }
  }
  bool isValid = font->lineHeight > 0 && !font->characters.empty();
  for (auto& [id, character] : font->characters) isValid = isValid && character.page;
  if (isValid) return font;
  logError("%.*s isn't a valid bitmap font", int(file.size()), file.data());
  return nullptr;
}

std::shared_ptr<const BitmapFont> BitmapFont::cut(std::string_view name, Size cell,
                                                  char firstCharacter) {
  if (cell.empty() || !pictures().has(name)) return nullptr;
  auto page = pictures().get(name);
  auto font = std::make_shared<BitmapFont>();
  font->lineHeight = cell.height;
  auto nextCharacter = char32_t(uint8_t(firstCharacter));
  for (float y = 0; y + cell.height <= page->region.height; y += cell.height)
    for (float x = 0; x + cell.width <= page->region.width; x += cell.width)
      font->characters[nextCharacter++] = {
          page, {page->region.x + x, page->region.y + y, cell.width, cell.height}, {}, cell.width};
  return font;
}
