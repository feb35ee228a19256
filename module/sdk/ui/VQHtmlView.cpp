#include "module/sdk/ui/VQHtmlView.h"

#include "engine/core/Text.h"
#include "engine/ui/RichText.h"

namespace {

using Style = RichText::Style;

// The value of a property within a style attribute.
std::string_view property(std::string_view tag, std::string_view name) {
  const size_t at = tag.find(name);
  if (at == tag.npos) return {};
  tag.remove_prefix(at + name.size());
  return tag.substr(0, tag.find_first_of(";\"'"));
}

Style styled(Style style, std::string_view tag) {
  style.fontSize = float(toNumber(property(tag, "font-size:"), style.fontSize));
  if (const auto color = property(tag, "color:"); !color.empty())
    style.color = Color::parse(std::string(color).c_str());
  return style;
}

}  // namespace

VQHtmlView::VQHtmlView(Size viewSize, std::string_view html) : VQScrollView(viewSize) {
  const auto text = make<RichText>(viewSize.width);
  std::vector<Style> styles{{}};
  for (const auto& piece : split(html, "<")) {
    const size_t end = piece.find('>');
    const std::string_view tag = std::string_view(piece).substr(0, end == piece.npos ? 0 : end);
    if (tag.starts_with("font")) styles.push_back(styled(styles.back(), tag));
    if (tag == "/font" && styles.size() > 1) styles.pop_back();
    if (tag == "/p" || tag.starts_with("br")) text->addText("\n", styles.back());
    const auto words = trim(std::string_view(piece).substr(end == piece.npos ? 0 : end + 1));
    if (!words.empty()) text->addText(words, styles.back());
  }
  setContentView(text);
}
