#include "module/public/script/utils/Markup.h"

#include "engine/core/Text.h"

namespace {

std::string attribute(std::string_view tag, std::string_view name) {
  for (const std::string& word : split(tag, " "))
    if (lower(word).starts_with(std::string(name) + "="))
      return replaceAll(replaceAll(word.substr(name.size() + 1), "\"", ""), "'", "");
  return "";
}

}  // namespace

static void addRuns(RichText& label, std::string_view text, const RichText::Style& style) {
  std::vector<Color> colors{style.color};  // of the tags that are open
  while (!text.empty()) {
    const size_t begin = std::min(text.find('<'), text.size()), end = text.find('>', begin);
    const bool isTag = end != text.npos;
    if (const auto run = isTag ? text.substr(0, begin) : text; !run.empty()) {
      RichText::Style own = style;
      own.color = colors.back();
      label.addText(run, own);
    }
    if (!isTag) return;
    const std::string_view tag = text.substr(begin + 1, end - begin - 1);
    if (!tag.starts_with("/"))
      colors.push_back(
          markupColor(attribute(tag, "fontcolor") + attribute(tag, "color"), style.color));
    else if (colors.size() > 1)
      colors.pop_back();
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
