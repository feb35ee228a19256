/*
 * Cuts a text at its tags and adds the pieces to a RichText. A stack of styles decides how each
 * piece looks: an opening tag pushes a style, a closing tag pops one. setMarkup() clears the label
 * first and then takes the same path as addMarkup().
 */
#include "module/public/script/utils/Markup.h"

#include <algorithm>

#include "engine/core/Text.h"

namespace {

// The value of an attribute, also inside of a style: fontcolor="#ff3000", or
// style="color:#ff3000;font-size:24px".
std::string attribute(std::string tag, std::string_view name) {
  // style="color:#ff3000;font-size:24px" becomes color:#ff3000;font-size:24px, which splits at the
  // semicolon into two entries.
  for (const char* mark : {"\"", "'", "style="}) tag = replaceAll(tag, mark, "");
  for (const std::string& entry : split(replaceAll(replaceAll(tag, ": ", ":"), ";", " "), " "))
    if (const auto separator = entry.find_first_of("=:"); lower(entry.substr(0, separator)) == name)
      return entry.substr(separator + 1);
  return "";
}

}  // namespace

static void addPieces(RichText& label, std::string_view text, const RichText::Style& style) {
  std::vector<RichText::Style> openTagStyles{style};
  while (!text.empty()) {
    // Without a complete tag, tagEnd is npos and the whole rest is shown as plain text, even a
    // lone "<".
    const size_t tagStart = std::min(text.find('<'), text.size()),
                 tagEnd = text.find('>', tagStart);
    const bool hasTag = tagEnd != text.npos;
    if (const auto piece = hasTag ? text.substr(0, tagStart) : text; !piece.empty())
      label.addText(piece, openTagStyles.back());
    if (!hasTag) return;
    const std::string tag(text.substr(tagStart + 1, tagEnd - tagStart - 1));
    if (!tag.starts_with("/")) {
      // Starts from the base style, not from that of the enclosing tag, so an inner tag without a
      // colour gets the base colour.
      RichText::Style& innerStyle = openTagStyles.emplace_back(style);
      innerStyle.color =
          markupColor(attribute(tag, "fontcolor") + attribute(tag, "color"), style.color);
      // The size is limited, since the text can contain tags from the name of a player.
      innerStyle.fontSize = std::clamp(float(toNumber(attribute(tag, "font-size"), style.fontSize)),
                                       style.fontSize / 2, style.fontSize * 2);
    } else if (openTagStyles.size() > 1) {
      openTagStyles.pop_back();
    }
    text.remove_prefix(tagEnd + 1);
  }
}

void addMarkup(RichText& label, std::string_view text, const RichText::Style& style) {
  label.addInOneStep([&] { addPieces(label, text, style); });
}

void setMarkup(RichText& label, std::string_view text, const RichText::Style& style) {
  label.clear();
  addMarkup(label, text, style);
}

Color markupColor(const std::string& text, Color fallback) {
  // "#ff3000" has 7 characters and loses the first; "ff3000" stays. Shorter texts, such as "",
  // give the fallback.
  const std::string digits = text.size() > 6 ? text.substr(1, 6) : text;
  return digits.size() == 6 ? Color::parse(digits.c_str()) : fallback;
}
