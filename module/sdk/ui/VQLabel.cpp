/*
 * Applies the parameters in order: a given viewSize wins, and maxWidth only matters without one
 * and if the text is wider.
 */
#include "module/sdk/ui/VQLabel.h"

VQLabel::VQLabel(const Params& params) : Label(params.text, params.fontSize, params.color) {
  setAnchorPoint({});
  setAlign(params.align, params.valign);
  setEllipsis(params.viewSize.height > 0, params.singleLine ? 1 : SIZE_MAX);
  if (params.viewSize != Size{}) {
    setTextArea(params.viewSize);
  } else if (params.maxWidth > 0 && getContentSize().width > params.maxWidth) {
    setTextArea({params.maxWidth, 0});
  }
}
