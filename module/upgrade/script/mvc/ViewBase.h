// The base of every screen, popup and panel that has a layout. A view names its layout and says
// what its controls do; what it does not mention needs no code.
//   class MailView : public ViewBase {
//    public:
//     MailView() : ViewBase("hall2/res/mail/MailLayer.csb") {}
//     void onCreate() override {
//       click("Button_close", Cue::Close, [this] { removeSelf(); });
//       observe(data().mail.changed, [this] { refresh(); });
//     }
//   };
//   REGISTER_VIEW(MailView);
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"
#include "engine/scene/Node.h"
#include "module/public/script/utils/Cue.h"
#include "module/upgrade/script/mvc/ViewRegistry.h"

class AppBase;

class ViewBase : public Node {
 public:
  explicit ViewBase(std::string layout = {}) : layout_(std::move(layout)) {}

  // Called once by the application, which then calls onCreate. Throws when the layout does not
  // load.
  void create(AppBase& app, std::string_view name, Value arguments);

  AppBase& getApp() const { return *app_; }
  void removeSelf();

 protected:
  virtual void onCreate() {}

  const Value& arguments() const { return arguments_; }  // what the opener gave
  Node& getResourceNode() const { return *resourceNode_; }
  // A node of the layout by its path. One that is missing throws, naming it.
  template <class T = Node>
  T& part(std::string_view path) const {
    return resourceNode_->child<T>(path);
  }

  // A tap on any node of the layout, with the sound it makes.
  void click(std::string_view path, Cue cue, std::function<void()> act);
  void click(std::string_view path, std::function<void()> act) {
    click(path, Cue::Click, std::move(act));
  }
  template <class... Args, class Listener>
  void observe(Signal<Args...>& signal, Listener listener) {
    signal.connect(this, std::move(listener));
  }
  // The back key does the one and the other in turn; without a second it acts every time.
  void setKeyEnable(std::function<void()> first, std::function<void()> second = {});
  // On a screen flatter than the design the whole layout shrinks with the height, centred.
  void RefreshSize();

 private:
  std::string layout_;
  Value arguments_;
  AppBase* app_ = nullptr;
  Node* resourceNode_ = nullptr;
};
