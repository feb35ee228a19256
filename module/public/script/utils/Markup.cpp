#include "module/public/script/utils/Markup.h"

#include <algorithm>

#include "engine/core/Text.h"

namespace {

// The value of an attribute, also inside of a style: fontcolor="#ff3000", or
// style="color:#ff3000;font-size:24px".
std::string attribute(std::string tag, std::string_view name) {
  for (const char* mark : {"\"", "'", "style="}) tag = replaceAll(tag, mark, "");
  for (const std::string& word : split(replaceAll(replaceAll(tag, ": ", ":"), ";", " "), " "))
    if (const auto end = word.find_first_of("=:"); lower(word.substr(0, end)) == name)
      return word.substr(end + 1);
  return "";
}

}  // namespace

static void addRuns(RichText& label, std::string_view text, const RichText::Style& style) {
  std::vector<RichText::Style> open{style};  // tags
  while (!text.empty()) {
    const size_t begin = std::min(text.find('<'), text.size()), end = text.find('>', begin);
    const bool isTag = end != text.npos;
    if (const auto run = isTag ? text.substr(0, begin) : text; !run.empty())
      label.addText(run, open.back());
    if (!isTag) return;
    const std::string tag(text.substr(begin + 1, end - begin - 1));
    if (!tag.starts_with("/")) {
      RichText::Style& inner = open.emplace_back(style);
      inner.color = markupColor(attribute(tag, "fontcolor") + attribute(tag, "color"), style.color);
      // The size is limited, since the text can contain tags from the name of a player.
      inner.fontSize = std::clamp(float(toNumber(attribute(tag, "font-size"), style.fontSize)),
                                  style.fontSize / 2, style.fontSize * 2);
    } else if (open.size() > 1) {
      open.pop_back();
    }
    text.remove_prefix(end + 1);
  }
}

void addMarkup(RichText& label, std::string_view text, const RichText::Style& style) {
  label.fill([&] { addRuns(label, text, style); });
}

void setMarkup(RichText& label, std::string_view text, const RichText::Style& style) {
  label.clear();
  addMarkup(label, text, style);
}

Color markupColor(const std::string& text, Color otherwise) {
  const std::string digits = text.size() > 6 ? text.substr(1, 6) : text;
  return digits.size() == 6 ? Color::parse(digits.c_str()) : otherwise;
}
