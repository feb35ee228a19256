// The user agreement and the privacy policy, on two pages. What refusing means is up to who asks.
#pragma once

#include "module/public/script/mvc/ViewBase.h"

class AgreementView : public ViewBase {
 public:
  static bool isAccepted();  // the player's last word, also of an earlier start
  static void setAccepted(bool accepted);

 protected:
  AgreementView() : ViewBase("hall2/res/login/LayerXieyi.csb") {}

  void onCreate() override;

 private:
  void fill(const char* list, const std::string& text);
  void showPage(int page);
};
