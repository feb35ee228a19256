// The user agreement and the privacy policy, on two pages. Arguments: {tab, isFirst}. At the first
// start the player has to agree, otherwise the program ends. Later it can be opened again to read
// it, or to agree.
#pragma once

#include "module/public/script/mvc/ViewBase.h"

class XieyiView : public ViewBase {
 public:
  XieyiView() : ViewBase("hall2/res/login/LayerXieyi.csb") {}

  static bool isAcceptanceSaved();  // the player's last choice, which is saved
  static void saveAcceptance(bool accepted);

 protected:
  void onCreate() override;

 private:
  void fillList(const char* listName, const std::string& text);
  void showPage(int pageNumber);
};
