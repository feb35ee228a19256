/*
 * Turns HTML into rich text as wide as the view and makes it the scrolled content.
 */
#include "module/sdk/ui/VQHtmlView.h"

#include <regex>

#include "module/public/script/utils/Markup.h"

VQHtmlView::VQHtmlView(Size viewSize, const std::string& html) : VQScrollView(viewSize) {
  static const std::regex tabsAndLineBreaks("[\t\n]+"), paragraphEnd("</p>");
  const std::string singleLineHtml = std::regex_replace(html, tabsAndLineBreaks, "");
  const auto richText = make<RichText>(viewSize.width);
  // The breaks are added after the stripping, which would otherwise remove them again.
  addMarkup(*richText, std::regex_replace(singleLineHtml, paragraphEnd, "</p>\n"), {});
  setContentView(richText);
}
