#include "module/sdk/ui/VQHtmlView.h"

#include <regex>

#include "module/public/script/utils/Markup.h"

VQHtmlView::VQHtmlView(Size viewSize, const std::string& html) : VQScrollView(viewSize) {
  static const std::regex space("[\t\n]+"), end("</p>");
  const std::string marked = std::regex_replace(html, space, "");
  const auto text = make<RichText>(viewSize.width);
  addMarkup(*text, std::regex_replace(marked, end, "</p>\n"), {});
  setContentView(text);
}
