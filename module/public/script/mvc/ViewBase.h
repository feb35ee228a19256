// The base of every screen, popup and panel that has a layout. A view names its layout and says
// what its controls do; what it does not mention needs no code.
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
#include "engine/scene/Node.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/mvc/ViewRegistry.h"

class AppBase;

class ViewBase : public Node, protected Parts {
 public:
  explicit ViewBase(std::string layout = {});
  ~ViewBase() override;

  // Called once by the application, which then calls onCreate. Throws when the layout does not
  // load.
  void create(AppBase& app, std::string_view name, Value arguments);

  // On a screen flatter than the design the whole layout shrinks with the height, centred; masks
  // and backgrounds still cover all of it. Views on a scene or on another view need not ask.
  void RefreshSize();

  AppBase& getApp() const { return *app_; }
  virtual void removeSelf();  // however it is closed
  Signal<> closed;            // it has gone, and not with its whole scene

  // What the back key does while nothing lies over the view. Unless told otherwise it presses what
  // closes the view, as long as the player could do that, too.
  void setKeyEnable(std::function<void()> back);

 protected:
  virtual void onCreate() {}

  const Value& arguments() const { return arguments_; }  // what the opener gave
  // What else closes the view, beside every Button_close: another button, a tap beside its window.
  void closeBy(std::string_view button, std::string_view mask = {});
  void closeByMask(std::string_view mask = "Panel_mask");
  template <class... Args, class Listener>
  void observe(Signal<Args...>& signal, Listener listener) {
    signal.connect(this, std::move(listener));
  }
  void enterBy(std::string_view button);  // the Enter key presses it

 private:
  friend class AppBase;
  struct Keys;

  void closes(Node& closer, Cue cue);
  Keys& keys();
  void goBack();

  std::string layout_;
  Value arguments_;
  AppBase* app_ = nullptr;
  std::unique_ptr<Keys> keys_;  // null: it hears none
};
