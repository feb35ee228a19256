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
  Ref<VQView> close_;
};

class VQAlertDialog : public VQDialog {
 public:
  VQAlertDialog(std::string_view title, std::string_view message, Params params = {})
      : VQDialog(std::move(params)) {
    setTitle(title);
    setContent(message);
  }
};
