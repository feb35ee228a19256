// A dialog of a title, a content and some buttons, one below the other.
#pragma once

#include "module/sdk/ui/VQDialogBase.h"

class VQDialog : public VQDialogBase {
 public:
  explicit VQDialog(Params params = {});

  void setTitle(std::string_view text);
  void setContent(std::string_view text);
  void setContentView(Ref<Node> view);
  // Up to three fit. A button acts first and closes the dialog then.
  void addButton(std::string_view text, std::function<void()> act = {});
  void addCloseButton();  // in the corner; the dismiss listener is not told

 private:
  void fill(VQViewGroup& section, Ref<Node> content);
  void arrange();

  VQViewGroup &body_, &title_, &content_, &buttons_;
};
