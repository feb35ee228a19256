// The base class of all screens, popups and panels that have a layout. The constructor names the
// layout file, and onCreate() defines what the controls do:
//   class MailView : public ViewBase {
//    public:
//     MailView() : ViewBase("hall2/res/mail/MailLayer.csb") {}
//     void onCreate() override {
//       click("Button_all", [this] { … });
//       observe(data().mail.changed, [this] { refresh(); });
//     }
//   };
//   REGISTER_VIEW(MailView);
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"
#include "engine/node/Node.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/mvc/ViewRegistry.h"

class AppBase;

class ViewBase : public Node, protected Parts {
 public:
  explicit ViewBase(std::string layoutPath = {});
  ~ViewBase() override;

  // For AppBase: loads the layout and calls onCreate(). Throws if the layout can't be loaded.
  void create(AppBase& app, std::string_view name, Value arguments);

  // Scales the layout down on a screen that is wider than 16:9. Masks and backgrounds still cover
  // all of it. AppBase calls this for views on a scene or on another view.
  void RefreshSize();

  AppBase& getApp() const { return *app_; }
  virtual void removeSelf();  // closes the view; all ways to close it call this
  Signal<> onClose;           // sent after that, but not if the whole scene was replaced

  // Sets what the back key does while the view is in front. By default it closes the view, if the
  // view has a visible close button or mask.
  void setKeyEnable(std::function<void()> backAction);

 protected:
  virtual void onCreate() {}

  const Value& arguments() const { return arguments_; }  // as passed to addView()
  // Every Button_close closes the view. These add another button, or the mask around the window.
  void closeBy(std::string_view buttonPath, std::string_view maskPath = {});
  void closeOnMaskTap(SoundCue cue = SoundCue::None, std::string_view maskPath = "Panel_mask");
  // Calls the listener whenever the signal is sent, until the view is deleted.
  template <class... Args, class Listener>
  void observe(Signal<Args...>& signal, Listener listener) {
    signal.connect(this, std::move(listener));
  }
  void pressOnEnterKey(std::string_view buttonPath);  // the Enter key presses it

 private:
  friend class AppBase;
  struct KeyActions;

  void closeOnTap(Node& tappedNode, SoundCue cue);
  KeyActions& keyActions();
  void handleBackKey();

  std::string layoutPath_;
  Value arguments_;
  AppBase* app_ = nullptr;
  std::unique_ptr<KeyActions> keyActions_;  // null: it handles no keys
};
