// The user agreement and the privacy policy, on two pages: {tab, isFirst}. The first start waits
// for it, and whoever refuses leaves the program. Later he may still agree, or look it up.
#pragma once

#include "module/public/script/mvc/ViewBase.h"

class XieyiView : public ViewBase {
 public:
  XieyiView() : ViewBase("hall2/res/login/LayerXieyi.csb") {}

  static bool isAccepted();  // the player's last word, also of an earlier start
  static void setAccepted(bool accepted);

 protected:
  void onCreate() override;

 private:
  void fill(const char* list, const std::string& text);
  void showPage(int page);
};
