/*
 * Centres the layout in the dialog, writes the text once and starts a wheel that turns by 360
 * degrees again and again until the dialog goes away.
 */
#include "module/game/ui/dialog/ProgressDialog.h"

#include "engine/layout/Layout.h"
#include "engine/node/Actions.h"
#include "engine/node/Label.h"

ProgressDialog::ProgressDialog(std::string_view text, Params params)
    : VQDialogBase(std::move(params)) {
  Node& panel = addView(loadLayout("game/res/ProgressDialog.csb"));
  panel.setAnchorPoint({0.5f, 0.5f});
  panel.setPosition(getContentSize().width / 2, getContentSize().height / 2);
  panel.child<Label>("Text_prompt").setText(text);
  panel.child("Image_wheel").runAction(repeatForever(rotateBy(1, 360)));
}
