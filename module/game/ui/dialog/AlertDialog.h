// A message box for games: a title, a text or several lines, and one or two buttons. A button first
// runs its function and then closes the dialog. However the dialog is closed, onDismissListener is
// called.
//   const auto leave = make<AlertDialog>("提示", "比赛已经结束");
//   leave->setButton1("确认", [] { … });
//   leave->show(scene);
#pragma once

#include "module/public/script/mvc/Parts.h"
#include "module/sdk/ui/VQDialogBase.h"

class AlertDialog : public VQDialogBase, private Parts {
 public:
  AlertDialog(std::string_view title, std::string_view prompt, Params params = {});

  void setPrompt(std::string_view text) { setText("Text_prompt", text); }
  // Shows a list of lines that can be scrolled. Empty lines are left out.
  void setMultiPrompt(const std::vector<std::string>& lines);

  // The first button is blue and on the left, the second one is green.
  void setButton1(std::string_view text, std::function<void()> onClick) {
    setUpButton("Button_1", text, onClick);
  }
  void setButton2(std::string_view text, std::function<void()> onClick) {
    setUpButton("Button_2", text, onClick);
  }
  void setCloseButton(std::function<void()> onClick = {}) {
    setUpButton("Button_close", {}, onClick);
  }

 private:
  void setUpButton(const char* buttonName, std::string_view text, std::function<void()> onClick);
};
