/*
 * Builds fonts in two ways: load() parses a text file whose rows name picture pages and character
 * regions, and cutFromPicture() divides one picture into equal cells. load() uses Row to get
 * values by key and checks the whole font only after the last row. A page row must precede the
 * characters that refer to it, because each character copies its page at once.
 */
#include "engine/draw/BitmapFont.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"

namespace {

// One row of the font file: a word, then key=value.
class Row {
 public:
  explicit Row(std::string_view line) : line_(trim(line)) {}
  // Compares the whole first word, so a row "chars count=95" isn't taken for a "char" row.
  bool startsWith(std::string_view word) const { return line_.substr(0, line_.find(' ')) == word; }
  std::string_view text(std::string_view key) const {
    for (size_t position = line_.find(key); position != line_.npos;
         position = line_.find(key, position + 1)) {
      auto value = line_.substr(position + key.size());
      // A match must be a whole key: in "char id=65 xoffset=2 x=10", the search for "x" skips
      // "xoffset", as no '=' follows the x.
      if (position == 0 || line_[position - 1] != ' ' || !value.starts_with('=')) continue;
      value.remove_prefix(1);
      if (!value.starts_with('"')) return value.substr(0, value.find(' '));
      // Quoted values may contain spaces; the quotes are removed.
      return value.substr(1, value.find('"', 1) - 1);
    }
    return {};
  }
  float number(std::string_view key) const { return float(toNumber(text(key))); }

 private:
  // Only a view: the line must outlive the row and the texts taken from it.
  std::string_view line_;
};

}  // namespace

std::shared_ptr<const BitmapFont> BitmapFont::load(std::string_view fntFile) {
  auto text = files().read(fntFile);
  if (!text) return nullptr;
  auto font = std::make_shared<BitmapFont>();
  std::map<int, Ref<Picture>> pages;
  for (auto& line : split(*text, "\n")) {
    Row row(line);
    if (row.startsWith("common")) {
      font->lineHeight = row.number("lineHeight");
    } else if (row.startsWith("page")) {
      // The page's file is relative to the folder of the font file. Without a slash, rfind() + 1
      // wraps to 0 and the folder is empty.
      auto pictureFile =
          std::string(fntFile.substr(0, fntFile.rfind('/') + 1)).append(row.text("file"));
      if (!pictures().has(pictureFile)) return nullptr;
      pages[int(row.number("id"))] = pictures().get(pictureFile);
    } else if (row.startsWith("char")) {
      font->characters[char32_t(row.number("id"))] = {
          pages[int(row.number("page"))],
          {row.number("x"), row.number("y"), row.number("width"), row.number("height")},
          {row.number("xoffset"), row.number("yoffset")},
          row.number("xadvance")};
    }
  }
  bool isValid = font->lineHeight > 0 && !font->characters.empty();
  // An unknown page number made pages[] add an empty reference above, which is found here.
  for (auto& [id, character] : font->characters) isValid = isValid && character.page;
  if (isValid) return font;
  logError("%.*s isn't a valid bitmap font", int(fntFile.size()), fntFile.data());
  return nullptr;
}

std::shared_ptr<const BitmapFont> BitmapFont::cutFromPicture(std::string_view pictureName,
                                                             Size cellSize, char firstCharacter) {
  if (cellSize.empty() || !pictures().has(pictureName)) return nullptr;
  auto page = pictures().get(pictureName);
  auto font = std::make_shared<BitmapFont>();
  font->lineHeight = cellSize.height;
  // Goes through uint8_t, because a char above 127 may be negative and would become a huge code.
  auto nextCharacter = char32_t(uint8_t(firstCharacter));
  // Takes whole cells only, row by row from the top: a width of 100 with cells of 16 gives 6
  // columns, and 4 pixels stay unused.
  for (float y = 0; y + cellSize.height <= page->region.height; y += cellSize.height)
    for (float x = 0; x + cellSize.width <= page->region.width; x += cellSize.width)
      font->characters[nextCharacter++] = {
          page,
          {page->region.x + x, page->region.y + y, cellSize.width, cellSize.height},
          {},
          cellSize.width};
  return font;
}
