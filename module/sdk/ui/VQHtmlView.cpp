#include "module/sdk/ui/VQHtmlView.h"

#include <regex>

#include "module/public/script/utils/Markup.h"

VQHtmlView::VQHtmlView(Size viewSize, const std::string& html) : VQScrollView(viewSize) {
  static const std::regex blanks("[\t\n]+"), paragraphEnd("</p>");
  const std::string withoutBlanks = std::regex_replace(html, blanks, "");
  const auto text = make<RichText>(viewSize.width);
  addMarkup(*text, std::regex_replace(withoutBlanks, paragraphEnd, "</p>\n"), {});
  setContentView(text);
}
